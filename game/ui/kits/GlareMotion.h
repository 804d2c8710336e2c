#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {

// Lets its object slide over a widget again and again.
class GlareMotion : public Component {
 public:
  bool _autoPlay = true;
  Vec2 _fromAnchoredPosition, _toAnchoredPosition;
  float _passDuration = 1, _passDelay = 1;
  int _loops = Tween::Forever;
  Ease _ease = Ease::Linear;

  void Glare();

 private:
  void OnStart() override;
};

}  // namespace game
