#include "game/run/pickups/PickUpPlace.h"

#include <algorithm>
#include <cmath>

#include "base/Random.h"
#include "engine/physics/Casts.h"
#include "engine/physics/Collider.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/levels/LevelData.h"
#include "game/levels/rings/Tags.h"
#include "game/run/pickups/PickupMissedTrigger.h"
#include "game/run/tower/Base.h"

namespace game {

// Returns where the ball meets the pick-up. The object of the pick-up itself stands on the axis of the tower.
static Vec3 PlaceOf(const Transform& pickUp) {
  constexpr float fromAxis = 8.6f;
  return pickUp.Position() - pickUp.Forward() * fromAxis;
}

// True if the ball can reach the pick-up from the ring below, or with a jump from beside it.
static bool IsInReach(const Transform& pickUp) {
  constexpr float jump = 30, step = 15;  // degrees
  constexpr float below = 10;            // range in which a ring or a gap is searched
  const Vec3 center = pickUp.Position(), way = PlaceOf(pickUp) - center;
  for (float turn = -jump; turn <= jump; turn += step) {
    const Hit ground = CastRay(center + Rotation::Yaw(turn) * way, -Vec3::Up, below, Layer::Platform);
    if (!ground || ground.collider->Object().Tag() != tags::Fail) return true;
  }
  return false;
}

// True if a letter and a key over the same ring overlap.
static bool IsInAnother(const Transform& pickUp) {
  constexpr float apart = 6;
  return std::ranges::any_of(All<PickupMissedTrigger>(), [&](const Ref<PickupMissedTrigger>& other) {
    return &other->Place() != &pickUp && (PlaceOf(other->Place()) - PlaceOf(pickUp)).Length() < apart;
  });
}

// Turns the pick-up to the nearest suitable place behind the tower, if there is one.
static void TurnToGoodPlace(Transform& pickUp, float angle) {
  constexpr float step = 15, behind = 90;
  for (float turn = 0; turn <= 180; turn += step) {
    for (const float place : {angle + turn, angle - turn}) {
      if (std::abs(AngleBetween(place)) < behind) continue;
      pickUp.SetRotation(Rotation::Yaw(place));
      if (IsInReach(pickUp) && !IsInAnother(pickUp)) return;
    }
  }
  pickUp.SetRotation(Rotation::Yaw(angle));
}

Ref<GameObject> PutOverRing(const Template& pickUp, int ring) {
  constexpr float above = 5;
  const Ref<Base> tower = Base::Instance();
  if (!pickUp || !tower || ring < 0 || ring >= Base::PlatformCount()) return nullptr;
  const Ref<GameObject> below = tower->platforms[static_cast<std::size_t>(ring)];
  if (!below) return nullptr;
  float angle = static_cast<float>(Random::Shared().Between(90, 180));
  if (Random::Shared().Between(-5, 5) < 0) angle = -angle;
  GameObject& object = pickUp.Copy(tower->Place());
  object.Place().SetPosition(below->Place().Position() + Vec3::Up * above);
  TurnToGoodPlace(object.Place(), angle);
  return object;
}

}  // namespace game
