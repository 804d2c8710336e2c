#pragma once
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// Swings to its size each time it is shown. Also while the game is paused.
class TuftPanel : public Component {
 public:
  static constexpr float AnimDuration = 0.5f;  // seconds for all swings together
  static constexpr float StartScale = 0.8f, MaxAnimScale = 1.02f, SmallAnimScale = 0.93f;
  static constexpr float Decay = 0.2f;  // size of a swing, relative to the previous one in the same direction
  static constexpr int BounceNumber = 5;

  void TweenToScale();

 private:
  void OnEnabled() override { TweenToScale(); }
  void OnDestroyed() override { sizeTweenChain_.Finish(); }  // leaves the object at its final size
  Playback sizeTweenChain_;
};

}  // namespace game
