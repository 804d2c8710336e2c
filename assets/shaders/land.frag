#include "frame.glsl"
#include "ground.glsl"
#include "land.glsl"
in vec4 paint, added, at;
in vec3 corner;
flat in vec3 inlay;
out vec4 result;

void main() {
  float soft = fwidth(paint.a), sunlit = Sunlit(at.xy, at.z);
  vec3 color = mix(paint.rgb, inlay, 0.2 * smoothstep(-soft, soft, paint.a - 0.62));
  result = vec4(sqrt(Lit(color, at.w * sunlit) + added.rgb + added.a * sunlit) * corner, 1.0);
}
