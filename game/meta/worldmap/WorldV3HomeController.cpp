#include "game/meta/worldmap/WorldV3HomeController.h"

#include "base/Log.h"

namespace game {

void WorldV3HomeController::SetHomeVisibility(bool visible) { isVisible = visible; }
void WorldV3HomeController::UpdateHome() { NotBuilt("the home screen of the world map"); }

}  // namespace game
