// The shadows of rings on what is below them.
// One row per ring, once round the tower: 1 where it is solid, 0 where light passes. Green: the next value of the row.
uniform sampler2D solid;

const float trunkRadius = 4.95, ringRadius = 13.4, ringThickness = 3.0;

struct Ring {
  float row;  // negative: no ring
  float gap;  // distance up to the ring
};

// The lowest ring with its top above this height. Rows are sorted from the highest ring down.
Ring LowestOver(float y) {
  vec4 rows = vec4(0.0), gaps = vec4(1000.0);
  for (int i = 0; i < 4; ++i) {
    vec4 over = step(vec4(y), ringHeights[i]);
    rows += over;
    gaps = min(gaps, mix(vec4(1000.0), ringHeights[i] - y, over));
  }
  return Ring(dot(rows, vec4(1.0)) - 1.0, min(min(gaps.x, gaps.y), min(gaps.z, gaps.w)));
}

// The highest ring with its top below this height. `over` is the result of LowestOver.
Ring HighestUnder(Ring over, float y) {
  vec4 gaps = vec4(1000.0);
  for (int i = 0; i < 4; ++i) gaps = min(gaps, mix(y - ringHeights[i], vec4(1000.0), step(vec4(y), ringHeights[i])));
  return Ring(over.row + 1.0, min(min(gaps.x, gaps.y), min(gaps.z, gaps.w)));
}

// The nearest ring with its underside above this height, and the distance to it.
Ring RingAbove(float y) {
  Ring above = LowestOver(y + ringThickness + 0.05);
  above.gap += 0.05;
  return above;
}

// Calculates the place in the row as in RingShadows::Finish, without trigonometry.
float IsSolid(Ring ring, vec2 at) {
  float turn = 1.0 - at.x / (abs(at.x) + abs(at.y)), place = (at.y > 0.0 ? 4.0 - turn : turn) * 32.0 + 127.5;
  vec2 near = texture(solid, vec2(floor(place) + 0.5, ring.row + 0.5) / vec2(128.0, 16.0)).rg;
  return mix(near.x, near.y, fract(place));
}

// How much sun passes the ring. Follows the light from this place up to the ring.
float SunPast(Ring ring) {
  if (ring.row < 0.0) return 1.0;
  float way = ring.gap / light.y, soft = 0.25 + way * 0.05;
  vec2 hit = place.xz + light.xz * way;
  float radius = length(hit), blocked = radius < trunkRadius ? 1.0 : IsSolid(ring, hit);
  return 1.0 - 0.66 * blocked * Below(ringRadius - soft, ringRadius + soft, radius) *
                   smoothstep(0.0, 0.4, ring.gap) * exp(-way * 0.012);
}

// The shadow straight below the ball, which helps players to aim. It falls only on the first surface.
float BallShadow(Ring above, float roof) {
  float gap = ball.y - ball.w - place.y;
  if (ball.w <= 0.0 || gap < -ball.w) return 0.0;
  float radius = ball.w * (0.92 + gap * 0.02), soft = 0.55 + gap * 0.13;
  float covered = above.row >= 0.0 && ball.y > place.y + above.gap ? roof : 0.0;
  return Below(radius - soft, radius + soft, length(place.xz - ball.xz)) * clamp(1.0 - gap * 0.028, 0.3, 1.0) *
         (1.0 - fever) * (1.0 - covered);
}
