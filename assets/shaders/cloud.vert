// Clouds are balls that always show the same side: quads that the fragment shader makes round.
#include "frame.glsl"
#include "objects.glsl"
out vec2 at;  // on the ball; its edge has the distance 1 from the centre

void main() {
  at = vertexUv;
  vec3 middle = origin + mat3(axisX, axisY, axisZ) * vertexPosition;
  float radius = vertexColor.r * length(axisX) * 1.03;
  gl_Position = toClip * vec4(middle + (right * at.x + up * at.y) * radius, 1.0);
}
