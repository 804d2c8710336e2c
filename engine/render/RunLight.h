#pragma once
#include "base/Maths.h"

namespace engine {

// What the light of the tower depends on. The run gives it to Graphics in each frame; without it there is no fog, and
// no ball throws a shadow.
struct RunLight {
  base::Vec3 ball = {};  // its centre: it throws a shadow, and in fever its fire lights the tower
  float ballRadius = 0;  // 0: there is none
  float height = 0;  // of the ring that the camera shows on top. What lies below sinks into the clouds: let it glide
  float fever = 0;   // 0 to 1
  bool clouds = true;
  float ownSky = 0;  // how much of its own colours the sky keeps in fever
};

}  // namespace engine
