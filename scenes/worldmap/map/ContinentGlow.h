#pragma once
#include "engine/render/Mesh.h"
#include "game/meta/worldmap/rules/WorldV3StateModel.h"

namespace scenes {

// Makes the glow round a continent: bright along its coasts and outer borders, and fading outwards. The alpha of the
// vertices is the brightness.
engine::Mesh& MakeContinentGlow(const game::WorldV3ContinentModel& continent);

}  // namespace scenes
