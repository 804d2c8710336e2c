#include "surface.glsl"

uniform highp sampler2DArray stickers;

vec4 Picture(vec2 at) { return texture(stickers, vec3(at, settings.x)); }

// Blurs the picture vertically, like that of a spinning reel.
vec4 Blurred() {
  vec4 sum = vec4(0.0);
  for (float i = -4.0; i <= 4.0; ++i) sum += Picture(uv + vec2(0.0, i * 0.035 * settings.z));
  return sum / 9.0;
}

void main() {  // the lower layers show the thickness of the paper
  vec4 picture = settings.z > 0.0 ? Blurred() : Picture(uv);
  float alpha = picture.a;
  if (settings.z == 0.0) alpha = clamp((alpha - 0.5) / max(fwidth(alpha), 0.001) + 0.5, 0.0, 1.0);
  if (alpha < 0.02 || (settings.z > 0.0 && tint.r < 0.5)) discard;  // last: texture reads need the neighbours
  vec3 color = mix(shaded.rgb, picture.rgb / max(picture.a, 0.01) * lit.rgb, tint.r);
  Show(color * color, 0.0);
  result *= alpha;
}
