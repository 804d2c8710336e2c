#pragma once
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// Slides its object over a widget again and again.
class GlareMotion : public Component {
 public:
  bool autoPlay = false;  // begins in OnStart; otherwise call Glare()
  Vec2 fromAnchoredPosition, toAnchoredPosition;
  float passDuration = 1, passDelay = 1;
  int loops = Tween::Forever;
  Ease ease = Ease::Linear;

  void Glare();

 private:
  void OnStart() override;
};

}  // namespace game
