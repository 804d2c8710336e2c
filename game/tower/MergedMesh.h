#pragma once
#include <string>
#include <vector>

#include "game/Game.h"

namespace game {

// Not what turns to the camera, shows a picture of its own or, as balls and clouds, is drawn about its object's middle.
bool CanMerge(const Renderer& look);

// One mesh out of those of several renderers, as they stand in the world. It leaves out what cannot be merged.
Mesh& MergeMeshes(const std::string& name, const std::vector<Ref<Renderer>>& renderers);

}  // namespace game
