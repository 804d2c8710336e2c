#pragma once
#include "game/master/ui/GSUIPanel.h"

namespace game {

// "PanelCloud": covers the screen with clouds while the mode changes, then closes itself.
class PanelCloudController : public GSUIPanelController {
 public:
  void StartAnimation();

 private:
  void OnEnabled() override { StartAnimation(); }
};

}  // namespace game
