// Things on the ground as the sun sees them: flat on the ground, with their height.
#include "frame.glsl"
#include "ground.glsl"
layout(location = 0) in vec3 vertexPosition;
layout(location = 2) in vec2 vertexUv;
uniform mat3 axes;
uniform vec3 origin;
out float rise;
out float near;  // the shore

void main() {
  vec3 at = origin + axes * vertexPosition;
  rise = at.y;
  near = vertexUv.x;
  gl_Position = vec4(OnGround(RayThrough(at)) * 2.0 - 1.0, 0.0, 1.0);
}
