#pragma once
#include <optional>

#include "game/common/Game.h"
#include "game/run/navbarandclouds/NavBarButtonType.h"

namespace game {

// A tab of the navigation bar, as the bar uses it. The last call of a frame is applied at the end of the frame.
class NavBarTab : public Component {
 public:
  NavBarButtonType buttonType = NavBarButtonType::Map;

  void SetSelectedVisual() { selected_ = true; }
  void ResetAnimationTween() { selected_ = false; }

 protected:
  std::optional<bool> selected_;  // the requested look
};

}  // namespace game
