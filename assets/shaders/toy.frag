#include "frame.glsl"
#include "ground.glsl"
#include "land.glsl"
#include "shine.glsl"
in vec3 shaded;
in vec4 sunny, ray, facing;
in vec2 reached;
out vec4 result;

void main() {
  float glint = sunny.a * Shine(max(facing.w * inversesqrt(dot(facing.xyz, facing.xyz)), 0.0));
  vec3 color = Seen(shaded, sunny, glint, ray, reached);
  color = mix(color, vec3(1.0), clamp((max(color.r, max(color.g, color.b)) - 1.0) * 0.35, 0.0, 0.6));
  result = vec4(color, 1.0);
}
