#include "surface.glsl"
#include "light.glsl"
#include "tower.glsl"

float FromRingBelow() {
  float gap = 1000.0;
  for (int i = 0; i < int(ringCount); ++i) {
    float up = place.y - ringHeights[i >> 2][i & 3];
    if (up > -0.05) gap = min(gap, up);
  }
  return max(gap, 0.0);
}

void main() {
  vec3 n = normalize(normal), color = lit.rgb * tint.rgb;
  color *= mix(vec3(1.0), vec3(0.94, 0.70, 0.70), fever);  // so that the flame stands out

  // Slanted stripes show that it turns, and how fast one falls.
  float turn = atan(-place.z, place.x) / 6.2831853 * 6.0 - place.y * 0.04;
  float width = fwidth(turn);
  if (width > 0.5) width = 0.02;  // where the angle jumps
  color *= 1.0 - 0.055 * smoothstep(-width, width, 0.25 - abs(fract(turn) - 0.5));

  Ring above = RingAbove(place.y);
  float open = mix(0.55, 1.0, 1.0 - exp(-above.gap * 0.33)) * mix(0.62, 1.0, smoothstep(0.0, 2.7, FromRingBelow()));
  open *= 1.0 - 0.7 * BallNear(n);
  Show(Light(color, n, open, SunPast(above)), clouds * smoothstep(9.0, 19.0, place.y - height));
}
