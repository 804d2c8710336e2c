#include "frame.glsl"
in vec2 at;
flat in float opacity;
out vec4 result;

float Random(vec2 p) { return fract(sin(dot(p, vec2(127.1, 311.7))) * 43758.5453); }
float Noise(vec2 p) {
  vec2 cell = floor(p), part = fract(p);
  part = part * part * (3.0 - 2.0 * part);
  return mix(mix(Random(cell), Random(cell + vec2(1.0, 0.0)), part.x),
             mix(Random(cell + vec2(0.0, 1.0)), Random(cell + vec2(1.0, 1.0)), part.x), part.y);
}

void main() {
  float rise = clamp(at.y / 4.9, 0.0, 1.0);
  float x = at.x + (Noise(vec2(at.y * 0.9 - burning * 4.0, 3.0)) - 0.5) * 1.3 * rise;
  float width = at.y < 0.0 ? sqrt(max(1.45 * 1.45 - at.y * at.y, 0.0)) : 1.45 * pow(1.0 - rise, 0.75);
  float tongues = Noise(vec2(x * 1.9, at.y * 0.62 - burning * 5.0)) * 0.7 +
                  Noise(vec2(x * 3.8 + 7.0, at.y * 1.3 - burning * 8.0)) * 0.3;
  float inside = 1.0 - abs(x) / max(width, 0.001) - (tongues - 0.35) * (0.2 + 2.0 * rise);
  float soft = fwidth(inside) + 0.02;
  vec3 color = vec3(1.0, 0.20, 0.10);
  color = mix(color, vec3(1.0, 0.47, 0.05), smoothstep(0.10 - soft, 0.10 + soft, inside));
  color = mix(color, vec3(1.0, 0.75, 0.16), smoothstep(0.30 - soft, 0.30 + soft, inside));
  color = mix(color, vec3(1.0, 0.95, 0.62), smoothstep(0.55 - soft, 0.55 + soft, inside - rise * 0.3));
  float alpha = smoothstep(-soft, soft, inside) * (1.0 - smoothstep(0.75, 1.0, rise)) * smoothstep(-1.45, -1.41, at.y);
  result = vec4(color, 1.0) * alpha * opacity;
}
