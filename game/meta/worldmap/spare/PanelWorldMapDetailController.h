#pragma once
#include "game/master/ui/GSUIPanel.h"

namespace game {

// "PanelWorldMapDetail": lies over the map of the world and the fill screen. The scene places all its content.
class PanelWorldMapDetailController : public GSUIPanelController {};

}  // namespace game
