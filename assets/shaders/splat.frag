#include "surface.glsl"
#include "light.glsl"
#include "tower.glsl"

uniform highp sampler2DArray splats;  // distance fields; 0.5 is the edge

float Field(vec2 at) { return texture(splats, vec3(at, settings.x)).r; }
float Thickness(vec2 at) { return smoothstep(0.46, 0.62, Field(at)); }

// 0 in the gaps of the ring, where the paint ends.
float OnPiece() {
  for (int i = 0; i < int(ringCount); ++i) {
    if (abs(ringHeights[i >> 2][i & 3] - place.y) > 1.0) continue;
    return smoothstep(0.60, 0.75, IsSolid(Ring(float(i), 0.0), place.xz));
  }
  return 1.0;
}

void main() {  // paint is a thin film with a round edge
  float field = Field(uv), width = max(fwidth(field) * 0.8, 0.001), radius = length(place.xz);
  float inner = max(settings.z, 5.0), outer = settings.w > 0.0 ? settings.w : ringRadius;  // edges of the piece
  float alpha = smoothstep(0.5 - width, 0.5 + width, field);
  alpha *= Below(outer - 0.54, outer - 0.46, radius) * smoothstep(inner + 0.46, inner + 0.54, radius);
  alpha *= OnPiece();
  const float aside = 0.012;
  vec2 slope = vec2(Thickness(uv + vec2(aside, 0.0)) - Thickness(uv - vec2(aside, 0.0)),
                    Thickness(uv + vec2(0.0, aside)) - Thickness(uv - vec2(0.0, aside)));
  if (alpha < 0.01) discard;  // not earlier: texture reads need the neighbouring pixels
  vec3 n = normalize(vec3(-slope.x * 0.9, 1.0, -slope.y * 0.9));
  Ring above = RingAbove(place.y);
  float shadow = BallShadow(above, above.row < 0.0 ? 0.0 : IsSolid(above, place.xz));
  vec3 color = LightOn(lit.rgb, vec3(0.237, 0.209, 0.536), 0.8, n, 1.0 - 0.25 * BallNear(n),
                       (1.0 - 0.45 * shadow) * SunPast(above));
  vec3 away = cross(right, vec3(0.0, 1.0, 0.0));
  float wet = dot(reflect(normalize(place - eye), n), normalize(right * -0.25 + vec3(0.0, 0.62, 0.0) + away * 0.74));
  color = mix(color, vec3(1.0), 0.85 * smoothstep(0.90, 0.96, wet) * Below(0.96, 0.995, n.y));
  Show(color, 0.0);
  result *= alpha;
}
