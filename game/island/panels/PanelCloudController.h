#pragma once
#include "game/parts/islandcommands/GSUIPanel.h"

namespace game {

// "PanelCloud": clouds that cover the screen on the way to a rival's island and back. Closes itself.
class PanelCloudController : public GSUIPanelController {
 public:
  void StartAnimation();

 private:
  void OnEnabled() override { StartAnimation(); }
};

}  // namespace game
