#pragma once
#include "engine/tween/Tween.h"
#include "game/run/finish/LevelFinishFeelController.h"

namespace game {
class BonusEndPlatformView;

// Lets the ball land on the platform where the level ends. Without this component, the ball rises through everything
// above it.
class FinalLanding : public LevelFinishFeelFeature {
 public:
  float height = 0;  // of the resting ball's middle above that of the platform

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Reset() { hops_.Stop(); }
  void Land(Ref<BonusEndPlatformView> platform, Vec3 position);
  Playback hops_;
};

}  // namespace game
