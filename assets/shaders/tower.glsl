// The shadows that rings throw on what is below them.
uniform sampler2D solid;  // a row for each ring, once round the tower: 1 where it has a piece, 0 where light falls through

const float trunkRadius = 4.95, ringRadius = 13.4, ringThickness = 3.0;

struct Ring {
  float row;  // negative: there is none
  float gap;  // from here to its underside
};

// The nearest of four more rings, when it is nearer than the one known. Gaps up to 0.05 do not count.
Ring Nearest(vec4 gaps, int four, Ring known) {
  gaps = mix(gaps, vec4(2000.0), step(gaps, vec4(0.05)));
  float gap = min(min(gaps.x, gaps.y), min(gaps.z, gaps.w));
  float inFour = 3.0 - min(dot(step(gaps.xyz, vec3(gap)), vec3(3.0, 2.0, 1.0)), 3.0);
  return gap < known.gap ? Ring(float(four) * 4.0 + inFour, gap) : known;
}

Ring RingAbove(float y) {
  Ring above = Ring(-1.0, 1000.0);
  for (int i = 0; i * 4 < int(ringCount); ++i) above = Nearest(ringHeights[i] - (ringThickness + y), i, above);
  return above;
}

float IsSolid(Ring ring, vec2 at) {
  return texture(solid, vec2(atan(-at.y, at.x) / 6.2831853, (ring.row + 0.5) / 16.0)).r;
}

// How much sun comes past the ring: follows the light up to it.
float SunPast(Ring ring) {
  if (ring.row < 0.0) return 1.0;
  float way = ring.gap / light.y, soft = 0.25 + way * 0.05;
  vec2 hit = place.xz + light.xz * way;
  float radius = length(hit), blocked = radius < trunkRadius ? 1.0 : IsSolid(ring, hit);
  return 1.0 - 0.66 * blocked * Below(ringRadius - soft, ringRadius + soft, radius) *
                   smoothstep(0.0, 0.4, ring.gap) * exp(-way * 0.012);
}

// The shadow straight under the ball, which players aim with; only on the first surface below it.
float BallShadow(Ring above, float roof) {
  float gap = ball.y - ball.w - place.y;
  if (ball.w <= 0.0 || gap < -ball.w) return 0.0;
  float radius = ball.w * (0.92 + gap * 0.02), soft = 0.55 + gap * 0.13;
  float covered = above.row >= 0.0 && ball.y > place.y + above.gap ? roof : 0.0;
  return Below(radius - soft, radius + soft, length(place.xz - ball.xz)) * clamp(1.0 - gap * 0.028, 0.3, 1.0) *
         (1.0 - fever) * (1.0 - covered);
}
