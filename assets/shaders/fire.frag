#include "frame.glsl"
in vec2 at;
out vec4 result;

void main() {
  float near = max(1.0 - dot(at, at), 0.0);
  result = vec4(vec3(1.0, 0.48, 0.12) * (0.25 * fever * near * near * (0.8 + 0.2 * near)), 0.0);
}
