// The light on the map. Colours are squared for lighting, and rooted for the screen.
#include "below.glsl"
uniform sampler2D ground;

const vec3 shade = vec3(0.30, 0.36, 0.62), sunColor = vec3(1.12, 1.08, 1.0);

// The sun's ray through a place: its point in the ground's picture, and its distance from the ball's centre, in radii
// of the ball. The distance is large for places above the ball.
vec4 SunRay(vec3 place) {
  vec2 ray = RayThrough(place), way = ray - ballShadow, along = normalize(light.xz + vec2(0.00001));
  vec2 past = vec2(dot(way, along) * light.y, way.y * along.x - way.x * along.y);
  return vec4(OnGround(ray), past / max(ball.w, 0.0001) + 100.0 * step(ball.y, place.y));
}

// How much sun reaches a place. Shadows on the land itself are more exact than the heights of objects.
float Sunlit(vec4 ray, float height) {
  vec4 there = texture(ground, ray.xy);
  float onTop = clamp(2.0 - abs(height - 0.01) * (1.0 / 0.03), 0.0, 1.0);
  float hidden = clamp((there.g * groundHeight + groundLow - height - 0.08) * (1.0 / 0.24), 0.0, 1.0);
  return 1.0 - 0.72 * max(mix(hidden, there.r, onTop), Below(0.72, 1.32, dot(ray.zw, ray.zw)));
}

// The brightness of a surface that receives this much light.
float Bright(float wrapped) { return wrapped * wrapped * (3.0 - 2.0 * wrapped); }

// Light reaches around soft shapes. Surfaces that face away from the sun are in their own shadow.
float Wrapped(vec3 n) {
  float facing = dot(n, light);
  return clamp(facing * 0.62 + 0.38, 0.0, 1.0) * mix(0.28, 1.0, smoothstep(-0.15, 0.2, facing));
}

// Additional light from the sky, above and below.
vec3 FromSky(vec3 base, vec3 n, vec3 view) {
  float rim = 1.0 - max(dot(n, view), 0.0);
  rim *= rim;
  return base * vec3(0.12, 0.152, 0.16) * max(-n.y, 0.0) + vec3(0.028, 0.067, 0.22) * rim * rim * (n.y * 0.5 + 0.5);
}
