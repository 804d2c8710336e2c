#pragma once
#include "game/parts/islandcommands/GSUIPanel.h"

namespace game {

// "PanelWorldMapDetail": WorldMapController opens this panel over the map of the world and the fill screen. The panel's
// template must build all its content.
class PanelWorldMapDetailController : public GSUIPanelController {};

}  // namespace game
