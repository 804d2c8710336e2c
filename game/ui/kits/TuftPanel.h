#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {

// Swings to its size whenever it is shown, also while the game is paused.
class TuftPanel : public Component {
 public:
  static constexpr float AnimDuration = 0.5f;  // seconds of all swings together
  static constexpr float StartScale = 0.8f, MaxAnimScale = 1.02f, SmallAnimScale = 0.93f;
  static constexpr float Decay = 0.2f;  // of each swing, beside the one before
  static constexpr int BounceNumber = 5;

  void TweenToScale();

 private:
  void OnEnabled() override { TweenToScale(); }
  void OnDestroyed() override { sizeTweenChain_.Finish(); }  // what it has swung stays
  Playback sizeTweenChain_;
};

}  // namespace game
