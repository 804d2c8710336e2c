#pragma once
#include "game/master/ui/GSUIPanel.h"

namespace game {

// "PanelWorldMapDetail": lies over the map of the world and the screen after a level. All that it shows is placed by
// the author.
class PanelWorldMapDetailController : public GSUIPanelController {};

}  // namespace game
