// Objects on the ground as seen from the sun: projected onto the ground, with their height.
#include "frame.glsl"
#include "ground.glsl"
layout(location = 0) in vec4 corner;  // in the world; w: nearness of the shore
out float rise;
out float near;  // nearness of the shore

void main() {
  rise = corner.y;
  near = corner.w;
  gl_Position = vec4(OnGround(RayThrough(corner.xyz)) * 2.0 - 1.0, 0.0, 1.0);
}
