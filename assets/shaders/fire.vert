// The glow around the burning ball: a square in front of everything that it lights.
#include "frame.glsl"
out vec2 at;  // its edges are 1 away from the ball

void main() {
  const float reach = 12.0;
  at = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
  vec3 middle = ball.xyz + normalize(eye - ball.xyz) * reach;
  gl_Position = toClip * vec4(middle + (right * at.x + up * at.y) * reach, 1.0);
}
