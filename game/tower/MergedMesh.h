#pragma once
#include <string>
#include <vector>

#include "game/Game.h"

namespace game {

// One mesh out of those of several renderers, as they stand in the world.
Mesh& MergeMeshes(const std::string& name, const std::vector<Ref<Renderer>>& renderers);

}  // namespace game
