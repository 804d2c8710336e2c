#include "frame.glsl"
#include "ground.glsl"
#include "land.glsl"
#include "shine.glsl"
in vec3 shaded, sunny;
in vec4 ray, facing;
in vec2 reached;
in float gloss;
out vec4 result;

void main() {
  float sunlit = Sunlit(ray, reached.x);
  float glint = gloss * Shine(max(facing.w * inversesqrt(dot(facing.xyz, facing.xyz)), 0.0));
  vec3 color = sqrt(shaded + sunny * Bright(reached.y * sunlit) + glint * sunlit);
  color = mix(color, vec3(1.0), clamp((max(color.r, max(color.g, color.b)) - 1.0) * 0.35, 0.0, 0.6));
  result = vec4(color, 1.0);
}
