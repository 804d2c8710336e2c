#include "below.glsl"
in vec2 at;
in vec4 color;
out vec4 result;

void main() {  // a bright core that fades toward the end
  float width = mix(1.0, 0.25, pow(max(at.y, 0.0), 0.8));
  float edge = Below(width * 0.55, width, abs(at.x)), core = Below(0.0, width * 0.6, abs(at.x));
  float alpha = edge * pow(max(1.0 - at.y, 0.0), 1.4) * smoothstep(0.0, 0.07, at.y) * color.a;
  vec3 mixed = mix(color.rgb, mix(color.rgb, vec3(1.0), 0.75), core * (1.0 - at.y * 0.5));
  result = vec4(mixed, 0.75) * alpha;
}
