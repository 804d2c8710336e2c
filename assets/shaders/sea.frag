#include "frame.glsl"
#include "map.glsl"
#include "below.glsl"
in vec3 at;
out vec4 result;

void main() {
  float wave = sin(at.x * 0.20 + at.y * 0.12 + seconds) * 4.0 + sin(at.y * 0.27 - at.x * 0.15 + seconds * 0.7) * 4.0;
  float way = at.z * 62.0, thick = 62.0 * Pixel() / Shallows();
  vec3 deep = mix(vec3(0.16, 0.50, 0.93), vec3(0.13, 0.66, 0.94), gl_FragCoord.y / screen.y);
  vec3 color = mix(vec3(0.42, 0.90, 0.93), deep, smoothstep(4.0, 54.0, way + wave * Below(30.0, 60.0, way)));
  color = mix(color, vec3(1.0), 0.8 * Below(-1.5, 1.5, abs(way - 30.0 - wave) / thick - 2.0));
  vec2 cell = at.xy / vec2(18.0, 7.4);
  cell.x += floor(cell.y) * 0.37;
  vec2 number = floor(cell), inside = cell - number - 0.5;
  float chance = fract(sin(dot(number, vec2(12.9, 78.2))) * 43758.5), far = Below(0.16, 0.30, Pixel());
  float line = Below(0.03, 0.05, abs(inside.y - 0.12 * cos(inside.x * 9.0))) * Below(0.26, 0.30, abs(inside.x));
  color = mix(color, vec3(1.0), 0.22 * line * step(0.84, chance) * step(0.999, at.z) * far);
  result = vec4(color, 1.0);
}
