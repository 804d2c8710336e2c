#include "game/meta/rewards/collections/PickupMissedTrigger.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/physics/Casts.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/config/FeatureManager.h"
#include "game/levels/LevelData.h"
#include "game/meta/rewards/chests/ChestRoomABManager.h"
#include "game/meta/rewards/collections/LetterCollectionManager.h"
#include "game/tower/Base.h"
#include "game/tower/Tags.h"
#include "game/tower/ball/mc.h"

namespace game {

void PickupMissedTrigger::OnFrame() {
  constexpr float missed = 12;  // below the pick-up: the ball has left its ring, and bounces on none from which it came
  const Ref<mc> ball = mc::Instance();
  if (!ball || ball->Place().Position().y > Place().Position().y - missed) return;
  SetEnabled(false);
  if (currentPickupType == PickupType::ChestRoomKey) {
    if (const Ref<ChestRoomABManager> keys = ChestRoomABManager::Instance()) keys->SpawnKey();
  } else if (FeatureManager::Config().LetterCollection) {
    if (const Ref<LetterCollectionManager> letters = LetterCollectionManager::Instance()) letters->SpawnLetter();
  }
}

void Float(const Ref<Transform>& model) {
  if (!model) return;
  const Vec3 place = model->LocalPosition();
  model->MoveTo(place + Vec3::Up * 0.7f, 0.8f).Ease(Ease::InOutSine).BackAndForth(Tween::Forever).Play(model);
}

void FaceCamera(const Ref<Transform>& model) {
  const Ref<Camera> camera = Camera::Main();
  if (!camera || !model) return;
  const Vec3 forward = camera->Place().Forward();
  model->SetRotation(Rotation::Looking(Vec3{forward.x, forward.y / 2, forward.z}));
}

// On the way of the ball, at the height of the pick-up.
static Vec3 PlaceOf(const Transform& pickUp) {
  constexpr float fromAxis = 8.6f;
  return pickUp.Position() - pickUp.Forward() * fromAxis;
}

// The ball can fetch it from what lies below, or from beside that with a jump.
static bool IsInReach(const Transform& pickUp) {
  constexpr float jump = 30, step = 15;  // degrees
  constexpr float below = 10;            // there is a ring, or a gap
  const Vec3 center = pickUp.Position(), way = PlaceOf(pickUp) - center;
  for (float turn = -jump; turn <= jump; turn += step) {
    const Hit ground = CastRay(center + Rotation::Yaw(turn) * way, -Vec3::Up, below, Layer::Platform);
    if (!ground || ground.collider->Object().Tag() != tags::Fail) return true;
  }
  return false;
}

// A letter and a key over the same ring.
static bool IsInAnother(const Transform& pickUp) {
  constexpr float apart = 6;
  return std::ranges::any_of(All<PickupMissedTrigger>(), [&](const Ref<PickupMissedTrigger>& other) {
    return &other->Place() != &pickUp && (PlaceOf(other->Place()) - PlaceOf(pickUp)).Length() < apart;
  });
}

// Turns it to the nearest good place on the far side of the tower, if there is one.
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
