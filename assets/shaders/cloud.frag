#include "frame.glsl"
#include "vignette.glsl"
#include "below.glsl"
in vec2 at;
out vec4 result;

void main() {
  vec2 on = at * 1.03;
  float far = length(on), soft = fwidth(far);
  float cover = Below(1.0 - soft, 1.0, far);
  if (cover <= 0.0) discard;
  vec3 n = right * on.x + up * on.y + cross(up, right) * sqrt(max(1.0 - far * far, 0.0));
  float wrapped = clamp(dot(n, light) * 0.5 + 0.5, 0.0, 1.0);
  vec3 color = min(sqrt(mix(vec3(0.60, 0.72, 0.95), vec3(1.02), smoothstep(0.1, 0.8, wrapped))), vec3(1.0));
  result = vec4(Vignette(color, gl_FragCoord.xy / screen), 1.0) * cover;
}
