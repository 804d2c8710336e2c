#include "frame.glsl"
#include "vignette.glsl"
#include "ground.glsl"
#include "below.glsl"
in vec2 under, glint;
in float wave, corner;
flat in vec3 deep;
out vec4 result;

uniform sampler2D ground;

void main() {
  vec4 there = texture(ground, under);
  float way = (1.0 - there.a) * shoreReach;  // to the shore
  vec3 color = mix(deep, vec3(0.47, 0.93, 0.88), Below(0.0, 1.5, way + wave));
  float foam = max(Below(0.125, 0.195, way + wave * 0.6), Below(0.02, 0.09, abs(way - 0.42 - wave * 1.4)) * 0.55);
  vec2 cell = floor(glint), inside = glint - cell - 0.5;
  uint number = uint(int(cell.x) * 374761393 + int(cell.y) * 668265263);
  bool isThere = (number ^ (number >> 13u)) * 1274126177u > 3435973836u && way > 0.9;  // in every fifth cell
  float bow = abs(inside.y + 0.10 - 0.9 * inside.x * inside.x);
  foam = max(foam, isThere ? 0.5 * Below(0.03, 0.06, bow) * Below(0.26, 0.34, abs(inside.x)) : 0.0);
  color = mix(color, vec3(1.0), foam * 0.9) * (1.0 - there.b * vec3(0.245, 0.225, 0.146));
  result = vec4(color * (1.0 - corner * darker), 1.0);
}
