#include "surface.glsl"
#include "light.glsl"

void main() {
  vec3 n = normalize(normal);
  float open = 1.0 - 0.7 * BallNear(n);
  Show(Light(lit.rgb * tint.rgb, n, open, 1.0), 0.0);
}
