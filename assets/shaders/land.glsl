// The light over the map. Colours are squared to be lit and rooted for the screen.
uniform sampler2D ground;

const vec3 shade = vec3(0.30, 0.36, 0.62), sunColor = vec3(1.12, 1.08, 1.0);

// A ray of the sun through a place: where it lies on the picture of the ground, and how it misses the ball's centre, in
// radii of the ball.
vec4 SunRay(vec3 place) {
  vec2 ray = RayThrough(place), way = ray - ballShadow, along = normalize(light.xz + vec2(0.00001));
  vec2 past = vec2(dot(way, along) * light.y, way.y * along.x - way.x * along.y);
  return vec4(OnGround(ray), past / max(ball.w, 0.0001));
}

// How much of the sun reaches a place.
float Sunlit(vec4 ray, float height) {
  vec4 there = texture(ground, ray.xy);
  float onTop = 1.0 - smoothstep(0.03, 0.06, abs(height - 0.01));
  float hidden = smoothstep(0.08, 0.32, there.g * groundHeight + groundLow - height);
  float byBall = (1.0 - smoothstep(0.72, 1.32, dot(ray.zw, ray.zw))) * step(height, ball.y);
  return 1.0 - 0.72 * max(mix(hidden, there.r, onTop), byBall);
}

// The colour of a pixel, from what corners hand on, see sunny.glsl; `glint` shines in the sun.
vec3 Seen(vec3 shaded, vec4 sunny, float glint, vec4 ray, vec2 reached) {
  float sunlit = Sunlit(ray, reached.x), wrapped = reached.y * sunlit;
  return sqrt(shaded + sunny.rgb * (wrapped * wrapped * (3.0 - 2.0 * wrapped)) + glint * sunlit);
}

// The light wraps round soft shapes; what faces away from the sun lies in its own shadow.
float Wrapped(vec3 n) {
  float facing = dot(n, light);
  return clamp(facing * 0.62 + 0.38, 0.0, 1.0) * mix(0.28, 1.0, smoothstep(-0.15, 0.2, facing));
}

// What comes on top from the sky, above and below.
vec3 FromSky(vec3 base, vec3 n, vec3 view) {
  float rim = 1.0 - max(dot(n, view), 0.0);
  rim *= rim;
  return base * vec3(0.12, 0.152, 0.16) * max(-n.y, 0.0) + vec3(0.028, 0.067, 0.22) * rim * rim * (n.y * 0.5 + 0.5);
}
