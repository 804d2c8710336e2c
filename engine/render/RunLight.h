#pragma once
#include "base/Maths.h"

namespace engine {

// What the light of the tower depends on. The run passes it to Graphics in each frame. Without it there is no fog, and
// the ball casts no shadow. In fever, which begins after several rings in a row or with a pick-up, the ball burns and
// breaks rings.
struct RunLight {
  base::Vec3 ball = {};  // centre of the ball, which casts a shadow; in fever its fire lights the tower
  float ballRadius = 0;  // 0: no ball
  float height = 0;      // of the top ring in view; rings below sink into the clouds. Change it smoothly.
  float fever = 0;       // 0 to 1
  bool clouds = true;
  float ownSky = 0;  // share of its own colours that the sky keeps in fever
};

}  // namespace engine
