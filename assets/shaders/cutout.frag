#include "surface.glsl"

uniform sampler2D cutout;

// The coverage of this pixel by a square with round corners, `inset` from the picture's edge.
float Inside(float inset) {
  float corner = 0.28 - inset;
  vec2 d = abs(uv - 0.5) - 0.5 + inset + corner;
  float distance = length(max(d, 0.0)) - corner;
  return clamp(0.5 - distance / max(fwidth(distance), 0.0001), 0.0, 1.0);
}

void main() {  // original colours, without light and fog
  float frame = settings.x;
  result = texture(cutout, (uv - 0.5) / (1.0 - 2.0 * frame) + 0.5) * vec4(lit.rgb, 1.0);
  if (frame > 0.0) {
    result += vec4(highlight.rgb, 1.0) * (1.0 - result.a);
    result = mix(vec4(shaded.rgb, 1.0), result, Inside(frame)) * Inside(0.0);
  }
  result *= lit.a * settings.y;
}
