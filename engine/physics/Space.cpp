#include "engine/physics/Space.h"

#include "engine/physics/Body.h"
#include "engine/physics/Shapes.h"

namespace engine {
namespace {
struct State {
  std::vector<Space::Item> items;  // in the order in which they woke up
  std::vector<const Space::Item*> parts;
  std::vector<Body*> bodies;
  bool bodiesChanged = false;
};
State& Now() {
  static State& state = *new State;  // outlives static objects
  return state;
}
}  // namespace

void Space::Add(Collider& collider) {
  Now().items.push_back(
      {.collider = &collider, .round = dynamic_cast<RoundCollider*>(&collider), .place = &collider.Place()});
}
void Space::Remove(Collider& collider) {
  std::erase_if(Now().items, [&](const Item& item) { return item.collider == &collider; });
}
void Space::ShapeChanged(Collider& collider) {
  for (Item& item : Now().items) {
    if (item.collider == &collider) item.version = 0;
  }
}

void Space::Add(Body& body) {
  Now().bodies.push_back(&body);
  Now().bodiesChanged = true;
}
void Space::Remove(Body& body) {
  std::erase(Now().bodies, &body);
  Now().bodiesChanged = true;
}

const std::vector<Space::Item>& Space::Items() { return Now().items; }
const std::vector<const Space::Item*>& Space::Parts() { return Now().parts; }
const std::vector<Body*>& Space::Bodies() { return Now().bodies; }

void Space::Refresh() {
  Now().parts.clear();
  for (Item& item : Now().items) {
    if (item.version != item.place->Version()) {
      Refresh(item);
    } else if (Now().bodiesChanged) {
      item.body = item.collider->MovedBy().Get();
    }
    if (item.body && item.round) Now().parts.push_back(&item);
  }
  Now().bodiesChanged = false;
}

void Space::Refresh(Item& item) {
  Collider& collider = *item.collider;
  const bool known = item.version != 0;
  item.version = item.place->Version();
  item.body = collider.MovedBy().Get();
  if (known && !item.moved) {
    collider.before_ = collider.pose_;
    item.low = item.bounds.low.y;
    item.high = item.bounds.high.y;
  }
  collider.pose_ = item.place->ToWorld();
  item.bounds = collider.BoundsAt(collider.pose_);
  item.moved = known;
  item.low = std::min(item.low, item.bounds.low.y);
  item.high = std::max(item.high, item.bounds.high.y);
}

void Space::AddFacets(const Item& item, const Bounds& region, std::vector<Facet>& facets) {
  item.collider->AddFacets(item.collider->pose_, region, facets);
}

void Space::EndStep() {
  for (Item& item : Now().items) item.moved = false;
}

}  // namespace engine
