// Things on the ground as the sun sees them: flat on the ground, with their height.
#include "frame.glsl"
#include "ground.glsl"
layout(location = 0) in vec4 corner;  // in the world; and how near the shore is
out float rise;
out float near;  // the shore

void main() {
  rise = corner.y;
  near = corner.w;
  gl_Position = vec4(OnGround(RayThrough(corner.xyz)) * 2.0 - 1.0, 0.0, 1.0);
}
