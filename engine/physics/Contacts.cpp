#include "engine/physics/Contacts.h"

#include <tuple>

#include "engine/physics/Body.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/World.h"

namespace engine {
using base::Ref;
using base::Vec3;

namespace {
constexpr float goneAfter = 0.02f;  // a contact ends at this distance, in units

struct Pair {
  Ref<RoundCollider> mine;
  Ref<Collider> other;
  bool trigger = false;
  Vec3 point;
  Vec3 normal;
  float rank = 0;  // contacts that begin in one step are reported from the lowest rank up
  int number = 0;
  bool told = false;
  bool over = false;
};

struct State {
  State() {
    pairs.reserve(100);
    ended.reserve(100);
    facets.reserve(1000);
  }
  std::vector<Pair> pairs;  // contacts not yet reported come last
  std::vector<Pair> ended;
  std::vector<Facet> facets;
};
State& Now() {
  static State& state = *new State;  // outlives every static object
  return state;
}

bool IsKnown(const Collider& one, const Collider& another) {
  for (const Pair& pair : Now().pairs) {
    const Collider *mine = pair.mine.Get(), *other = pair.other.Get();
    if (!pair.over && ((mine == &one && other == &another) || (mine == &another && other == &one))) return true;
  }
  return false;
}

void Add(Pair pair) {
  pair.number = static_cast<int>(Now().pairs.size());
  Now().pairs.push_back(pair);
}

template <class Call>
void TellObjects(Collider& collider, Call call) {
  const Ref<GameObject> own = collider.Object();
  const Ref<Body> body = collider.MovedBy();
  const Ref<GameObject> moved = body ? Ref<GameObject>(body->Object()) : nullptr;
  call(*own);
  if (moved && !(moved == own)) call(*moved);
}

// Tells the touched object first, then the object of the body.
void TellContact(const Pair& pair, void (*tell)(GameObject&, const Contact&)) {
  const auto tellSide = [&](Ref<Collider> side, Ref<Collider> other, Vec3 normal) {
    if (!side) return;
    Collider& collider = *side;
    TellObjects(collider, [&](GameObject& object) { tell(object, {collider, other, pair.point, normal}); });
  };
  tellSide(pair.other, pair.mine, -pair.normal);
  tellSide(pair.mine, pair.other, pair.normal);
}
void TellTrigger(const Pair& pair) {
  const auto tell = [](Ref<Collider> to, Ref<Collider> about) {
    if (!to || !about) return;
    TellObjects(*to, [&](GameObject& object) {
      if (about) World::EnterTrigger(object, *about);
    });
  };
  tell(pair.other, pair.mine);
  tell(pair.mine, pair.other);
}
}  // namespace

void Contacts::Touch(RoundCollider& mine, Vec3 center, Collider& other, const Gap& gap) {
  if (IsKnown(mine, other)) return;
  const Vec3 away = gap.point - center;
  const bool under = away.y < 0 && std::hypot(away.x, away.z) < Skin;
  Add({.mine = mine, .other = other, .point = gap.point, .normal = gap.normal, .rank = under ? 0 : away.Length()});
}

void Contacts::Enter(RoundCollider& mine, Collider& other) {
  if (!IsKnown(mine, other)) Add({.mine = mine, .other = other, .trigger = true, .point = {}, .normal = {}});
}

void Contacts::End(const Collider& collider) {
  for (Pair& pair : Now().pairs) {
    if (pair.mine.Get() == &collider || pair.other.Get() == &collider) pair.over = true;
  }
}
void Contacts::End(const Body& body, Kinds kinds) {
  const auto moves = [&](const Ref<Collider>& collider) { return collider && collider->MovedBy().Get() == &body; };
  for (Pair& pair : Now().pairs) {
    if (kinds == Kinds::Touches && pair.trigger) continue;
    if (moves(pair.mine) || moves(pair.other)) pair.over = true;
  }
}

bool Contacts::StillTouch(const RoundCollider& mine, const Collider& other) {
  const bool trigger = mine.IsTrigger() || other.IsTrigger();
  const Capsule shape = mine.ShapeAt(mine.Place().ToWorld());
  std::vector<Facet>& facets = Now().facets;
  facets.clear();
  const Bounds everywhere{{-Bounds::Far, -Bounds::Far, -Bounds::Far}, {Bounds::Far, Bounds::Far, Bounds::Far}};
  other.AddFacets(other.Place().ToWorld(), trigger ? everywhere : shape.Around().Grown(goneAfter), facets);
  for (const Facet& facet : facets) {
    if (Between(shape, facet).distance <= goneAfter && (trigger || IsInFront(shape, facet))) return true;
  }
  return trigger && IsInside(shape.Center(), facets);
}

void Contacts::Tell() {
  std::vector<Pair>&pairs = Now().pairs, &ended = Now().ended;
  for (Pair& pair : pairs) {
    if (pair.told && !pair.over) pair.over = !pair.mine || !pair.other || !StillTouch(*pair.mine, *pair.other);
    if (pair.told && pair.over && !pair.trigger) ended.push_back(pair);
  }
  std::erase_if(pairs, [](const Pair& pair) { return pair.over; });
  for (const Pair& pair : ended) TellContact(pair, World::EndContact);
  ended.clear();

  const auto begun = std::find_if(pairs.begin(), pairs.end(), [](const Pair& pair) { return !pair.told; });
  std::sort(begun, pairs.end(), [](const Pair& a, const Pair& b) {
    return std::tuple(!a.trigger, a.rank, a.number) < std::tuple(!b.trigger, b.rank, b.number);
  });
  for (auto pair = begun; pair != pairs.end(); ++pair) {
    if (pair->over) continue;  // a callback has disabled or destroyed one of them
    pair->told = true;
    if (pair->trigger) {
      TellTrigger(*pair);
    } else {
      TellContact(*pair, World::BeginContact);
    }
  }
}

}  // namespace engine
