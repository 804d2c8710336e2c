#pragma once
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// Bounces its object like the ball, again and again. For loading screens.
class BouncingBallSpriteTween : public Component {
 public:
  Ease bounceUpEase = Ease::OutQuad;
  float bounceUpTime = 1, bounceHeight = 300;
  Vec3 bounceUpScale = {0.9f, 1.1f, 1}, sustainScale = {1, 1, 1}, fallScale = {0.94f, 1.06f, 1};
  float slowToApexTime = 0.2f, backToFallScaleTime = 0.2f;

  void StartBouncing();
  void StartTween() { mySequence_.SetSpeed(1); }

  // ---- for callers outside this game ----
  void PauseTween() { mySequence_.SetSpeed(0); }

 private:
  void OnStart() override { StartBouncing(); }
  Playback mySequence_;
};

}  // namespace game
