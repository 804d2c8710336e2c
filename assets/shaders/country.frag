#include "frame.glsl"
#include "map.glsl"
#include "below.glsl"
in vec4 tint;
in vec3 at;
in float height01;
flat in vec4 from, to, settings;  // settings: the filled share, unused, how far it is lifted, flash
out vec4 result;

// Rows of soft dots, each slightly lower than the last.
float Dots(float wide) {
  vec2 cell = (at.xy - from.xy) / (wide * vec2(0.125, 0.105));
  return Below(0.075, 0.11, length(fract(cell + vec2(0.0, floor(cell.x) * 0.37)) - 0.5));
}

// Fills the country with the player's colour from the left, with a wavy edge.
vec3 Filled(vec3 pale) {
  float wide = max(to.x - from.x, 0.01), along = clamp((at.x - from.x) / wide, 0.0, 1.0);
  float wave = min(1.0 / wide, 0.012);
  float front = along + wave * (1.2 * sin(at.y * 0.4 + seconds * 1.5) + 0.6 * sin(at.y)) - settings.x * 1.06 + 0.03;
  vec3 full = mix(vec3(1.0, 0.80, 0.22), vec3(1.0, 0.62, 0.10), clamp(along / max(settings.x, 0.01), 0.0, 1.0));
  float soft = 1.5 * Pixel() / wide, isFull = Below(-soft, soft, front);
  if (at.z < -0.5) {
    return mix(mix(vec3(0.55, 0.43, 0.80), vec3(0.72, 0.61, 0.93), height01),
               mix(vec3(0.70, 0.28, 0.05), vec3(0.88, 0.44, 0.07), height01), isFull);
  }
  float dots = Dots(wide);
  pale = mix(pale * vec3(0.90, 0.86, 0.97), pale, smoothstep(0.84, 0.98, at.z));
  vec3 color = mix(mix(pale, vec3(0.89, 0.82, 0.98), 0.6 * dots), mix(full, vec3(1.0, 0.90, 0.45), 0.5 * dots), isFull);
  return mix(color, vec3(1.0, 0.97, 0.80), Below(1.1 * wave, 1.4 * wave, abs(front)) * step(0.001, settings.x) * step(settings.x, 0.995));
}

void main() {
  vec3 color = settings.z > 0.0 ? Filled(tint.rgb) : tint.rgb;
  if (at.z < -0.5) {
    if (settings.z <= 0.0) color *= vec3(0.62, 0.57, 0.76) * (0.84 + 0.16 * height01);
  } else {
    float edge = 1.0 - smoothstep(0.0, 0.8, at.z);
    color = mix(color, mix(color, vec3(1.0), 0.24), smoothstep(0.84, 0.98, at.z));
    color = mix(color, vec3(1.0), 0.55 * edge * max(tint.a, 0.0));
    color *= 1.0 - 0.26 * edge * max(-tint.a, 0.0);
    color *= 1.0 - 0.22 * (1.0 - smoothstep(0.08, 0.2, at.z));
    if (settings.z > 0.0) color = mix(vec3(1.0), color, smoothstep(0.40, 0.52, at.z));
  }
  result = vec4(mix(color, vec3(1.0), settings.w), 1.0);
}
