#include "scenes/worldmap/panels/WorldMapPanels.h"

namespace scenes {

void AddWorldMapPanels(engine::Rect&, game::WorldV3MapController&) {}

}  // namespace scenes
