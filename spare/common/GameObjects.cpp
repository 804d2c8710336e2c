/*
 * Measures, relabels and lists the objects below a given one. An ObjectSequence stores only how to
 * take a snapshot and which tests to apply. Each loop calls begin, which takes a fresh snapshot,
 * and the iterator then steps over objects that are gone or fail a test.
 */
#include "spare/common/GameObjects.h"

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/render/Trail.h"

namespace game {

static void AddBounds(const Renderer& renderer, Bounds& all) {
  const Ref<Mesh> mesh = renderer.ShownMesh();
  // Without vertices there is no extent, so only the position counts.
  if (!mesh || mesh->vertices.empty()) return all.Add(renderer.Place().Position());
  const auto& [low, high] = mesh->Ends();
  // All eight corners are converted, because under a rotation any of them can become the outermost
  // in the world.
  for (const float x : {low.x, high.x}) {
    for (const float y : {low.y, high.y}) {
      for (const float z : {low.z, high.z}) all.Add(renderer.Place().ToWorld(Vec3{x, y, z}));
    }
  }
}
static void AddBounds(const Trail& trail, Bounds& all) {
  all.Add(trail.Place().Position());
  // Widens each point along the diagonal on both sides. With width 2, the point (0, 0, 0) adds
  // (-1, -1, -1) and (1, 1, 1), which covers the width in any direction.
  const float aside = trail.Width() / 2;
  for (const Vec3 point : trail.Points()) {
    for (const float by : {-aside, aside}) all.Add(point + Vec3{by, by, by});
  }
}

std::optional<Bounds> CalculateBounds(const GameObject& object) {
  const std::vector<Ref<Renderer>> renderers = object.FindAllBelow<Renderer>();
  const std::vector<Ref<Trail>> trails = object.FindAllBelow<Trail>();
  if (renderers.empty() && trails.empty()) return {};
  Bounds all;
  for (const Ref<Renderer>& renderer : renderers) AddBounds(*renderer, all);
  for (const Ref<Trail>& trail : trails) AddBounds(*trail, all);
  return all;
}

void SetLayerRecursive(GameObject& object, Layer layer) {
  object.SetLayer(layer);
  for (const Transform* child : object.Place().Children()) SetLayerRecursive(child->Object(), layer);
}
void SetLayerAndTagRecursive(GameObject& object, Layer layer, const std::string& tag) {
  object.SetLayer(layer);
  object.SetTag(tag);
  for (const Transform* child : object.Place().Children()) SetLayerAndTagRecursive(child->Object(), layer, tag);
}

ObjectSequence ObjectSequence::Where(std::function<bool(const GameObject&)> test) const {
  // Works on a copy, so the original sequence keeps its own tests.
  ObjectSequence fewer = *this;
  fewer.tests_.push_back(std::move(test));
  return fewer;
}
ObjectSequence::Iterator ObjectSequence::begin() const {
  Iterator first;
  first.objects_ = take_();
  first.tests_ = tests_;
  first.SkipOthers();
  return first;
}
ObjectSequence::Iterator& ObjectSequence::Iterator::operator++() {
  ++next_;
  SkipOthers();
  return *this;
}
void ObjectSequence::Iterator::SkipOthers() {
  const auto isWanted = [this](const Ref<GameObject>& object) {
    // The null check must come first, since the tests take a reference to the object.
    return object && std::ranges::all_of(tests_, [&](const auto& test) { return test(*object); });
  };
  while (next_ < objects_.size() && !isWanted(objects_[next_])) ++next_;
}

static void Collect(GameObject& object, bool includeInactive, ObjectSequence::Snapshot& all) {
  // An inactive object also cuts off everything below it.
  if (!includeInactive && !object.IsActiveInScene()) return;
  all.push_back(object);
  for (const Transform* child : object.Place().Children()) Collect(child->Object(), includeInactive, all);
}

ObjectSequence GetAllChildren(GameObject& object, bool includeInactive, bool includeSelf) {
  // Holds a Ref, because the sequence may be looped over after the top object was destroyed; it is
  // then empty.
  return ObjectSequence([top = Ref<GameObject>(object), includeInactive, includeSelf] {
    ObjectSequence::Snapshot all;
    if (top) Collect(*top, includeInactive, all);
    // Collect puts the top object first. The list is empty if that object is gone or was left out
    // as inactive.
    if (!includeSelf && !all.empty()) all.erase(all.begin());
    return all;
  });
}

}  // namespace game
