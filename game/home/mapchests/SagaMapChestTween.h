#pragma once
#include <optional>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// Lets a coin chest hop and rock until it is opened.
class SagaMapChestTween : public Component {
 public:
  float startDelay = 0;  // seconds after it was enabled
  float scaleValue = 0.1f, moveValue = 0.5f;
  float time = 1;  // seconds for a whole hop
  Ref<Particles> openCoinFx;
  float openCoinFxDelay = 0.58f;  // call PlayOpenCoinFx this many seconds after the opening has begun

  void SetIdlePlaying(bool playing);  // starts or stops the hops
  void PlayChestIdleTween();
  void ResetToStartValues();
  float OpenCoinFxDelay() const { return openCoinFxDelay; }

  // ---- for callers outside this game ----
  void PlayOpenCoinFx();

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

  std::optional<Pose> basePose_;  // unset before it was first active
  Playback start_, hop_;
};

}  // namespace game
