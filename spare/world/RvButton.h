#pragma once
#include "game/common/Game.h"

namespace game {

// The visible parts of a button that offers something for a video.
class RvButton : public Component {
 public:
  // ---- set in the scene ----
  Ref<Button> button;
  Ref<Label> text;
  Ref<Picture> rvIconImage, currencyIcon;
  Ref<GameObject> rvDisabledOverlay, rvSpinner;

  void SetText(const std::string& shown);
};

}  // namespace game
