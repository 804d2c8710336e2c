#pragma once
#include "engine/render/Mesh.h"

namespace scenes {

// Sights beside the path: a windmill, a lighthouse, a balloon and a mushroom. They face -Z.
struct MapSight {
  static constexpr int count = 4;
  static engine::Mesh& Made(int sight);
};

}  // namespace scenes
