#include "frame.glsl"
#include "vignette.glsl"
#include "ground.glsl"
#include "land.glsl"
#include "shine.glsl"
in vec3 place, normal;
in vec4 paint;
in vec2 ray;
out vec4 result;

void main() {
  vec3 n = normalize(normal), view = normalize(eye - place);
  float sunlit = Sunlit(ray, place.y);
  vec3 sum = Lit(paint.rgb, Wrapped(n) * sunlit) + FromSky(paint.rgb, n, view);
  sum += paint.a * sunlit * Shine(max(dot(n, normalize(light + view)), 0.0));
  vec3 color = sqrt(sum);
  color = mix(color, vec3(1.0), clamp((max(color.r, max(color.g, color.b)) - 1.0) * 0.35, 0.0, 0.6));
  result = vec4(Vignette(color, gl_FragCoord.xy / screen), 1.0);
}
