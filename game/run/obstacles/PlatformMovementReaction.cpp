#include "game/run/obstacles/PlatformMovementReaction.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/audio/Sound.h"
#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/helpers/Expected.h"
#include "game/levels/rings/GamePlatformView.h"
#include "game/run/ball/mc.h"
#include "game/run/obstacles/TurnBy.h"
#include "game/run/tower/Base.h"

namespace game {

void PlatformMovementReaction::OnStart() {
  if (const Ref<Sound> sound = Get<Sound>()) audioPitch_ = sound->Pitch();
  const Ref<Base> tower = Base::Instance();
  for (const Ref<Transform>& object : objectToLeave) {
    if (object && tower) object->SetParent(tower->Place(), Transform::Keep::World);
  }
}

void PlatformMovementReaction::Triggered(Direction direction) {
  if (!std::exchange(ready_, false)) return;
  CallAfter(this, Seconds(duration), [this] { ready_ = true; });
  if (const Ref<Sound> sound = Get<Sound>()) {
    sound->SetPitch(std::min(audioPitch_ + 0.15f * static_cast<float>(count_), 2.0f));
    sound->Play();
  }
  const int turn = Random::Shared().Between(165, 195) * static_cast<int>(direction);
  TurnBy(Place(), Vec3::Up, static_cast<float>(turn), duration).Delay(0.1f).Play(this);
  Place().MoveTo({0, distance, 0}, duration).Relative().Play(this);
  if (++count_ < steps) return;
  CallAfter(this, Seconds(0.1), [this] {
    const Ref<GamePlatformView> ring = Get<GamePlatformView>();
    if (ring && ring->isBroken) return;  // the ball has already passed the ring and keeps its combo
    if (const Ref<mc> ball = Expected<mc>()) ball->BreakLayer(Object(), 0);
  });
}

void MovingObstacleTrigger::OnStart() {
  for (const Ref<Renderer>& look : Object().FindAllBelow<Renderer>()) look->OwnMaterial();
}

void MovingObstacleTrigger::OnTriggerEnter(Collider& other) {
  const Ref<PlatformMovementReaction> ring = FindAbove<PlatformMovementReaction>();
  if (ring && other.FindAbove<mc>()) ring->Triggered(direction);
}

}  // namespace game
