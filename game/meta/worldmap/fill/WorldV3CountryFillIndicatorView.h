#pragma once
#include "game/Game.h"

namespace game {

// The flag that moves along a country's coast with the end of the colour, and says how full it is. On the country's
// area.
class WorldV3CountryFillIndicatorView : public Component {
 public:
  // ---- placed by the author ----
  Ref<Rect> target;  // the flag
  Ref<Label> text;
  Ref<Transform> scaleParent;  // jumps with each tick
  float leftmost = 0;          // where the screen is free, from its left edge; whoever stands there says so

  void SetEnabled(bool isEnabled);
  void PlayAppearAnimation();
  void SetPosition(Vec2 targetPosition);
  void SetPositionLerped(Vec2 targetPosition, float lerp);  // aside at once, up and down by this part of the way
  void SetText(const std::string& shown);
  void PlayTickAnimation();
};

}  // namespace game
