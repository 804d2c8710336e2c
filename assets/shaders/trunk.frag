#include "surface.glsl"
#include "light.glsl"
#include "tower.glsl"

// Rings above and below shade the trunk beside them, where they are solid.
float OpenBetweenRings(Ring roof) {
  Ring ground = HighestUnder(roof, place.y);
  float under = 0.45 * exp(-max(roof.gap - ringThickness, 0.0) * 0.33), over = 0.38 * Below(0.0, 2.7, ground.gap);
  return (1.0 - under * IsSolid(roof, place.xz)) * (1.0 - over * IsSolid(ground, place.xz));
}

void main() {
  vec3 n = normalize(normal), color = lit.rgb * tint.rgb;
  color *= mix(vec3(1.0), vec3(0.94, 0.70, 0.70), fever);  // so that the flame stands out

  // Slanted stripes show the rotation and the speed of a fall. A hollow trunk has none.
  float turn = atan(-place.z, place.x) / 6.2831853 * 6.0 - place.y * 0.04;
  float width = fwidth(turn);
  if (width > 0.5) width = 0.02;  // where the angle jumps
  color *= 1.0 - 0.055 * (1.0 - settings.z) * smoothstep(-width, width, 0.25 - abs(fract(turn) - 0.5));

  Ring roof = LowestOver(place.y), above = LowestOver(place.y + ringThickness);
  float open = OpenBetweenRings(roof) * (1.0 - 0.7 * BallNear(n));
  // The upper end blends into the sky, where the score is shown.
  float melted = clouds * smoothstep(0.72, 0.94, gl_FragCoord.y / screen.y);
  Show(Light(color, n, open, SunPast(above)), melted);
}
