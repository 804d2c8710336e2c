#include "frame.glsl"
#include "vignette.glsl"
#include "ground.glsl"
#include "below.glsl"
in vec3 place;
in vec2 under;
flat in vec4 first, second, settings;
out vec4 result;

uniform sampler2D ground;

void main() {
  vec4 there = texture(ground, under);
  float way = (1.0 - there.a) * shoreReach;  // to the shore
  float waves = sin(place.x * 1.7 - place.z * 0.9 + seconds) * 0.05 +
                sin(-place.z * 2.3 - place.x * 1.1 + seconds * 1.3) * 0.05;
  vec3 color = mix(first.rgb, second.rgb, settings.x);
  color = mix(vec3(0.47, 0.93, 0.88), color, smoothstep(0.0, 1.5, way + waves));
  float foam = Below(0.125, 0.195, way + waves * 0.6);
  foam = max(foam, Below(0.02, 0.09, abs(way - 0.42 - waves * 1.4)) * 0.55);
  color = mix(color, vec3(1.0), foam * 0.9);
  // Short lines of light on the open sea.
  vec2 at = place.xz * vec2(0.55, -1.3);
  at.x += sin(at.y * 1.3 + seconds) * 0.25;
  vec2 cell = floor(at), inside = fract(at) - 0.5;
  float chance = fract(sin(dot(cell, vec2(12.9, 78.2))) * 43758.5);
  float line = Below(0.03, 0.06, abs(inside.y + 0.10 * cos(inside.x * 5.0))) * Below(0.26, 0.34, abs(inside.x));
  color = mix(color, vec3(1.0), 0.45 * line * step(0.8, chance) * step(0.9, way));
  vec3 shade = vec3(0.15, 0.18, 0.31) + 0.42;
  color *= sqrt(mix(vec3(1.0), shade, there.b));
  result = vec4(Vignette(color, gl_FragCoord.xy / screen), 1.0);
}
