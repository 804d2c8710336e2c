#pragma once
#include <vector>

#include "game/common/Game.h"

namespace game {
struct PlatformShape;

// The segments that levels use. Their meshes are created before the first level.
struct PlatformMeshRegistry {
  struct MeshData {
    const PlatformShape* shape = nullptr;
    float angle = 0;  // width in degrees
  };
  std::vector<MeshData> PlatformMeshes;
};

}  // namespace game
