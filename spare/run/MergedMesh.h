#pragma once
#include <string>
#include <vector>

#include "game/common/Game.h"

namespace game {

// False for renderers that turn to the camera, show a picture of their own, or are drawn around the centre of their
// object, such as balls and clouds.
bool CanMerge(const Renderer& look);

// Merges the meshes of several renderers at their positions in the world. Leaves out renderers that cannot be merged.
// The caller must destroy the returned mesh.
Mesh& MergeMeshes(const std::string& name, const std::vector<Ref<Renderer>>& renderers);

}  // namespace game
