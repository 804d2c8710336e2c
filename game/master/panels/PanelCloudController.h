#pragma once
#include "game/master/ui/GSUIPanel.h"

namespace game {

// "PanelCloud": sweeps over the screen while the mode changes behind it, and closes itself.
class PanelCloudController : public GSUIPanelController {
 public:
  void StartAnimation();

 private:
  void OnEnabled() override { StartAnimation(); }
};

}  // namespace game
