#include "surface.glsl"

void main() {  // neither light nor fog
  float alpha = lit.a * tint.a * settings.y;
  result = vec4(lit.rgb * tint.rgb * alpha, alpha);
}
