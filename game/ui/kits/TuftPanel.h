#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {

// Swings to its size whenever it is shown.
class TuftPanel : public Component {
 public:
  void TweenToScale();

 private:
  void OnEnabled() override { TweenToScale(); }
  void OnDisabled() override { sizeTweenChain_.Finish(); }
  Playback sizeTweenChain_;
};

}  // namespace game
