#pragma once
#include "game/common/Game.h"

namespace game {

// A flag that follows the edge of the colour along a country's coast and shows the progress. Add this component to the
// object that shows the country.
class WorldV3CountryFillIndicatorView : public Component {
 public:
  // ---- set in the scene ----
  Ref<Rect> target;  // the flag
  Ref<Label> text;
  Ref<Transform> scaleParent;  // bounces with each percent
  float leftmost = 0;          // X on the canvas; the flag stays right of it, since a race may cover the left edge

  void SetEnabled(bool isEnabled);
  void PlayAppearAnimation();
  void SetPosition(Vec2 targetPosition);
  void SetPositionLerped(Vec2 targetPosition, float lerp);  // X at once, Y by the fraction `lerp` of the way
  void SetText(const std::string& shown);
  void PlayTickAnimation();
};

}  // namespace game
