// The light on all solid objects. Colours are squared for lighting, and rooted for the screen.
#include "shine.glsl"
flat in vec3 shade;  // the share of a colour that remains in shadow

// The ball shades surfaces close to it.
float BallNear(vec3 n) {
  vec3 way = ball.xyz - place;
  float gap = length(way);
  return clamp(dot(n, way) / gap * ball.w * ball.w / (gap * gap), 0.0, 1.0);
}

vec3 Glow(vec3 base, vec3 n) {  // light of the burning ball
  vec3 way = ball.xyz - place;
  float gap = length(way);
  vec3 taken = mix(base, vec3(dot(base, vec3(0.3, 0.5, 0.2))), 0.45);
  return vec3(1.0, 0.48, 0.14) * 2.3 * fever * taken * (0.35 + 0.65 * max(dot(n, way / gap), 0.0)) /
         (1.0 + gap * gap * 0.027);
}

// `open`: how much of the sky reaches the surface; `sunlit`: how much of the sun.
vec3 LightOn(vec3 color, vec3 shade, float shiny, vec3 n, float open, float sunlit) {
  vec3 base = color * color, view = normalize(eye - place);
  float wrapped = clamp(dot(n, light) * 0.62 + 0.38, 0.0, 1.0) * sunlit;
  vec3 sum = mix(base * shade, base * sun, wrapped * wrapped * (3.0 - 2.0 * wrapped));
  sum += base * 0.16 * max(-n.y, 0.0) * skyBottom;
  sum *= mix(shade * 0.55 + 0.1, vec3(1.0), open);
  float rim = 1.0 - max(dot(n, view), 0.0);
  rim *= rim;
  sum += rim * rim * 0.22 * skyTop * skyTop * (n.y * 0.5 + 0.5) * open;
  float facing = max(dot(n, normalize(light + view)), 0.0);
  float wide = facing / (shiny - shiny * facing + facing + 0.001);  // its square replaces a slower pow
  sum += sunlit * (shiny > 1.0 ? 0.3 * wide * wide : shiny * Shine(facing));
  return sum + Glow(base, n);
}

vec3 Light(vec3 color, vec3 n, float open, float sunlit) {
  return LightOn(color, shade, settings.x, n, open, sunlit);
}
