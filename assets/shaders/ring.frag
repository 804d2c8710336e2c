#include "surface.glsl"
#include "light.glsl"
#include "tower.glsl"

flat in vec4 end;  // direction of the piece's end; its inner and outer radius

// The distance from the inlay, which has round corners and keeps away from every edge.
float FromInlay(vec2 at) {
  float radius = length(at), angle = lit.a;
  float first = at.y, last = dot(at, end.xy);
  float ends = angle > 6.28 ? -100.0 : angle > 3.1416 ? min(first, last) : max(first, last);
  vec2 outside = vec2(max(end.z - radius, radius - end.w), ends) + 2.0;
  return length(max(outside, 0.0)) + min(max(outside.x, outside.y), 0.0) - 0.9;
}

// How much the inlay flashes where the ball lands.
float Struck() {
  vec3 way = abs(place - hit);
  return min(pressed * 2.5, 1.0) * Below(1.0, 8.0, length(way.xz)) * Below(1.0, 2.0, way.y);
}

void main() {
  vec3 n = normalize(normal), color = lit.rgb * tint.rgb;
  float radius = length(place.xz);

  float outside = FromInlay(local.xz), width = max(fwidth(outside), 0.001);
  if (abs(local.y) < 0.06) {
    float inside = Below(-width, width, outside);
    vec3 paler = max(highlight.rgb * tint.rgb, mix(color, vec3(1.0), 0.2));  // dark highlights: bonus levels
    vec3 inlay = settings.z > 0.5 ? color * 0.8 : paler;
    inlay = mix(inlay, vec3(1.0), 0.25 * settings.w + 0.45 * Struck());
    color = mix(color, inlay, inside) * (1.0 - (0.12 + 0.2 * fever) * Below(0.0, 0.16, abs(outside)) * (1.0 - inside));
  }
  if (fatal * settings.z > 0.0) color = mix(color, vec3(1.0), fatal * Below(5.0, 12.0, distance(place, hit)));

  Ring above = Ring(shaded.a, highlight.a - ringThickness - place.y);  // equal for the whole piece
  float roof = above.row < 0.0 ? 0.0 : IsSolid(above, place.xz);
  float open = mix(0.5, 1.0, smoothstep(trunkRadius - 0.2, trunkRadius + 2.3, radius));
  open *= 1.0 - 0.15 * roof * Below(ringRadius - 6.0, ringRadius + 1.0, radius);
  open *= 1.0 - 0.7 * BallNear(n);
  float sunlit = SunPast(above);
  if (n.y > 0.3) {
    float shadow = BallShadow(above, roof);
    sunlit *= 1.0 - 0.72 * shadow;
    open *= 1.0 - 0.12 * shadow;
  }
  // Below another ring, colours get deeper, not greyer.
  vec3 root = sqrt(color), deeper = root * sqrt(sqrt(root)) * vec3(0.82, 0.85, 0.92);
  color *= mix(vec3(1.0), deeper, roof * Below(ringRadius - 6.0, ringRadius + 1.0, radius));
  vec3 sum = Light(color, n, open, sunlit);
  // Near the fire, pale rings would lose their edges.
  float pale = max(min(sum.r, min(sum.g, sum.b)), 0.6);
  Show(sum * mix(1.0, (1.0 - 0.4 * exp((0.6 - pale) * 0.9)) / pale, fever), 0.0);
}
