#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {

// A coin chest that cannot wait to be opened: it hops and rocks.
class SagaMapChestTween : public Component {
 public:
  float startDelay = 0;  // seconds after it was enabled
  float scaleValue = 0.1f, moveValue = 0.5f;
  float time = 1;  // of a turn there or back
  Ref<Particles> openCoinFx;

  void SetIdlePlaying(bool playing);
  float OpenCoinFxDelay() const { return 0.58f; }  // after the opening has begun
  void PlayOpenCoinFx();

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void PlayChestIdleTween();
  void ResetToStartValues();

  Pose basePose_;
  Playback start_;
};

}  // namespace game
