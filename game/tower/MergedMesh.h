#pragma once
#include <string>
#include <vector>

#include "game/Game.h"

namespace game {

// False for renderers that turn to the camera, show a picture of their own, or are drawn about their object's centre,
// as balls and clouds are.
bool CanMerge(const Renderer& look);

// Merges the meshes of several renderers, at their places in the world. Leaves out those that cannot be merged.
Mesh& MergeMeshes(const std::string& name, const std::vector<Ref<Renderer>>& renderers);

}  // namespace game
