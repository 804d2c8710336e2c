#include "frame.glsl"
#include "vignette.glsl"
#include "ground.glsl"
in vec3 place, normal;
in vec4 paint;
in float edge;
in vec2 under;
flat in vec4 settings;
out vec4 result;

uniform sampler2D ground;

const vec3 shade = vec3(0.30, 0.36, 0.62), sunColor = vec3(1.12, 1.08, 1.0), above = vec3(0.36, 0.55, 1.0),
           below = vec3(0.75, 0.95, 1.0);

float Sunlit() {
  vec4 there = texture(ground, under);
  float onTop = 1.0 - smoothstep(0.03, 0.06, abs(place.y - 0.01));
  float hidden = smoothstep(0.10, 0.60, there.g * groundHeight + groundLow - place.y);
  return 1.0 - 0.72 * mix(hidden, there.r, onTop);
}

void main() {
  vec3 n = normalize(normal), view = normalize(eye - place), color = paint.rgb;
  float soft = fwidth(edge);
  color = mix(color, vec3(1.0, 1.0, 0.55), 0.2 * smoothstep(-soft, soft, edge - 0.62));
  vec3 base = color * color;
  float sunlit = Sunlit();
  float wrapped = clamp(dot(n, light) * 0.62 + 0.38, 0.0, 1.0) * sunlit;
  vec3 sum = mix(base * shade, base * sunColor, wrapped * wrapped * (3.0 - 2.0 * wrapped));
  sum += base * 0.16 * max(-n.y, 0.0) * below;
  float rim = 1.0 - max(dot(n, view), 0.0);
  rim *= rim;
  sum += rim * rim * 0.22 * above * above * (n.y * 0.5 + 0.5);
  float shine = max(dot(n, normalize(light + view)), 0.0);
  sum += paint.a * sunlit * (0.55 * smoothstep(0.25, 0.75, pow(shine, 90.0)) + 0.10 * pow(shine, 12.0));
  color = sqrt(sum);
  color = mix(color, vec3(1.0), clamp((max(color.r, max(color.g, color.b)) - 1.0) * 0.35, 0.0, 0.6));
  result = vec4(Vignette(color, gl_FragCoord.xy / screen), 1.0);
}
