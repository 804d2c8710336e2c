#pragma once
#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// Lets a chest jump twice and burst open, each time it is enabled.
class SagaMapChestOpenningTween : public Component {
 public:
  Ref<Transform> hinge;  // of the lid
  Ref<Transform> RayContainer, Rays1, Rays2;
  Ref<Particles> smokeFX, coinFX;
  float timeFactor = 1;
  float yMovementAmplitude = 0.2f;
  bool hapticOnOpenning = true;
  bool skipAnimation = false;  // true: opens without the jumps
  Event<> onOpenAnimCompleted;

 private:
  void OnEnabled() override;
  void TurnRays();
  void OpenLid();

  Playback opening_;
  Vec3 rest_;  // position before the jumps
};

}  // namespace game
