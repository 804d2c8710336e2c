#pragma once
#include "engine/render/Mesh.h"

namespace scenes {

// Islands of three and two levels in turn: 0 to 2, 3 and 4, 5 to 7, and so on. Their meshes begin at the first level of
// five. All are made at the first call, and come again for later levels.
struct MapIsland {
  static constexpr int kinds = 4;  // of the ground; the way comes again after them
  static constexpr int plantings = 2;
  static engine::Mesh& Made(int island);  // counted from 0
  static float Begin(int island);         // where it stands along the path
  static int At(float z);                 // the one at a place on the path, or the last one before it
};

}  // namespace scenes
