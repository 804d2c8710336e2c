#include "frame.glsl"
#include "map.glsl"
in vec4 tint;
in vec3 at;
in float height01;
flat in vec4 from, to, settings;  // settings: how much is filled, -, lifted, flash
out vec4 result;

// The player's colour comes in from the left, with a wavy front.
vec3 Filled(vec3 pale) {
  float wide = max(to.x - from.x, 0.01), along = (at.x - from.x) / wide;
  float front = along + 0.012 * sin(at.y * 0.4 + seconds * 1.5) + 0.007 * sin(at.y) - settings.x * 1.04 + 0.02;
  vec3 full = mix(vec3(1.0, 0.80, 0.22), vec3(1.0, 0.62, 0.10), clamp(along / max(settings.x, 0.01), 0.0, 1.0));
  float soft = 1.5 * Pixel() / wide;
  vec3 color = mix(pale, full, smoothstep(soft, -soft, front));
  return mix(color, vec3(1.0, 0.97, 0.80), smoothstep(0.016, 0.012, abs(front)) * step(0.001, settings.x));
}

void main() {
  vec3 color = settings.z > 0.0 ? Filled(tint.rgb) : tint.rgb;
  if (at.z < -0.5) {
    color = settings.z > 0.0 ? mix(vec3(0.70, 0.28, 0.05), vec3(0.88, 0.44, 0.07), height01)
                             : color * vec3(0.62, 0.57, 0.76) * (0.84 + 0.16 * height01);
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
