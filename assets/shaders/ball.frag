#include "surface.glsl"

float RoundBox(vec2 at, vec2 size, float corner) {
  vec2 outside = abs(at) - size + corner;
  return length(max(outside, 0.0)) + min(max(outside.x, outside.y), 0.0) - corner;
}

vec3 Skin(vec3 at) {  // a band round its middle
  float edge = abs(at.y) - 0.16, width = max(fwidth(edge), 0.002);
  return mix(highlight.rgb, lit.rgb, smoothstep(-width, width, edge));
}

// A dash and a dot in the upper left, as on everything that shines.
vec3 Glint(vec3 color, vec3 reflected) {
  vec3 back = cross(vec3(0.0, 1.0, 0.0), right);  // level, toward the camera
  vec3 towards = normalize(right * -0.42 + vec3(0.0, 0.74, 0.0) + back * 0.52);
  vec3 x = normalize(cross(towards, vec3(0.0, 1.0, 0.0))), y = cross(x, towards);
  float z = dot(reflected, towards);
  if (z <= 0.0) return color;
  vec2 at = vec2(dot(reflected, x), dot(reflected, y)) / z;
  at.y += at.x * at.x * 0.35;
  float edge = min(RoundBox(at - vec2(0.02, 0.0), vec2(0.36, 0.15), 0.15), length(at - vec2(0.66, -0.02)) - 0.13);
  return mix(color, vec3(1.0), 0.92 * Below(-0.05, 0.05, edge)) + 0.12 * Below(0.0, 0.9, length(at));
}

vec3 Burning(vec3 n, float facing) {  // a bright core and a red rim
  vec3 fire = mix(vec3(0.90, 0.05, 0.02), vec3(1.0, 0.28, 0.02), smoothstep(0.05, 0.5, facing));
  return mix(fire, vec3(1.0, 0.76, 0.12), smoothstep(0.45, 1.0, facing + 0.25 * n.y - 0.12 * dot(n, right)));
}

void main() {
  vec3 n = normalize(normal), view = normalize(eye - place);
  vec3 skin = Skin(normalize(local)) * tint.rgb;
  skin *= skin * settings.z;
  float wrapped = clamp(dot(n, light) * 0.55 + 0.45, 0.0, 1.0);
  wrapped = wrapped * wrapped * (3.0 - 2.0 * wrapped);
  vec3 shade = clamp(shaded.rgb * shaded.rgb / max(lit.rgb * lit.rgb, vec3(0.002)), 0.0, 1.5);
  vec3 color = mix(skin * 0.93 * mix(shade, vec3(1.0), 0.25), skin * 0.93 * sun * 1.08, wrapped);
  vec3 below = ringColor * ringColor;
  color += skin * below * 0.75 * pow(max(-n.y, 0.0), 1.2);

  vec3 reflected = reflect(-view, n);
  float facing = clamp(dot(n, view), 0.0, 1.0);
  vec3 around = mix(below * 0.8, skyTop * skyTop * 0.4 + 0.6, smoothstep(-0.25, 0.35, reflected.y));
  color = mix(color, around, pow(1.0 - facing, 3.5) * 0.55);
  color = mix(color, Burning(n, facing) * (0.86 + 0.14 * wrapped), fever * 0.93);
  Show(Glint(color, reflected), 0.0);
}
