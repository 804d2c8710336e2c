#pragma once
#include "engine/render/Mesh.h"

namespace scenes {

// What there is to see beside the path: a windmill, a lighthouse, a balloon, a mushroom. They look toward -Z.
struct MapSight {
  static constexpr int count = 4;
  static engine::Mesh& Made(int sight);
};

}  // namespace scenes
