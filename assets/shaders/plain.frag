#include "surface.glsl"

void main() {  // without light and fog
  float alpha = lit.a * tint.a * settings.y;
  result = vec4(lit.rgb * tint.rgb * alpha, alpha);
}
