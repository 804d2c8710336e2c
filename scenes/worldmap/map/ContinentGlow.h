#pragma once
#include "engine/render/Mesh.h"
#include "game/meta/worldmap/rules/WorldV3StateModel.h"

namespace scenes {

// Makes the light round a continent: bright along its coasts and outer borders, and fading away from them. The alpha of
// the vertices says how bright it is.
engine::Mesh& MakeContinentGlow(const game::WorldV3ContinentModel& continent);

}  // namespace scenes
