#pragma once
#include <optional>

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
  float openCoinFxDelay = 0.58f;  // seconds after the opening has begun

  void SetIdlePlaying(bool playing);  // one that hops goes on
  void PlayChestIdleTween();
  void ResetToStartValues();
  float OpenCoinFxDelay() const { return openCoinFxDelay; }
  void PlayOpenCoinFx();

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

  std::optional<Pose> basePose_;  // none before it was ever awake
  Playback start_, hop_;
};

}  // namespace game
