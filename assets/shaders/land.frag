#include "frame.glsl"
#include "ground.glsl"
#include "land.glsl"
in vec3 shaded;
in vec4 sunny, at;
out vec4 result;

void main() {
  float sunlit = Sunlit(at.xy, at.z), wrapped = at.w * sunlit;
  wrapped *= wrapped * (3.0 - 2.0 * wrapped);
  result = vec4(sqrt(shaded + sunny.rgb * wrapped + sunny.a * sunlit), 1.0);
}
