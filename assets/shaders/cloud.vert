// Clouds are balls that always show the same face: quads that the fragment shader rounds off.
#include "frame.glsl"
#include "objects.glsl"
out vec2 at;  // on the ball: its edge is 1 away from the middle

void main() {
  at = vertexUv;
  vec3 middle = origin + mat3(axisX, axisY, axisZ) * vertexPosition;
  float radius = vertexColor.r * length(axisX) * 1.03;
  gl_Position = toClip * vec4(middle + (right * at.x + up * at.y) * radius, 1.0);
}
