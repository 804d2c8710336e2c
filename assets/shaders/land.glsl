// The light over the map. Colours are squared to be lit and rooted for the screen.
uniform sampler2D ground;

const vec3 shade = vec3(0.30, 0.36, 0.62), sunColor = vec3(1.12, 1.08, 1.0);

// What the ball hides of the sun.
float BallShadow(vec2 ray, float height) {
  vec2 way = ray - ballShadow;
  float along = dot(way, light.xz), low = ball.w * 0.85, high = ball.w * 1.15;
  return (1.0 - smoothstep(low * low, high * high + 0.001, dot(way, way) - along * along)) * step(height, ball.y);
}

// How much of the sun reaches a place.
float Sunlit(vec2 ray, float height) {
  vec4 there = texture(ground, OnGround(ray));
  float onTop = 1.0 - smoothstep(0.03, 0.06, abs(height - 0.01));
  float hidden = smoothstep(0.08, 0.32, there.g * groundHeight + groundLow - height);
  return 1.0 - 0.72 * max(mix(hidden, there.r, onTop), BallShadow(ray, height));
}

// The light wraps round soft shapes; what faces away from the sun lies in its own shadow.
float Wrapped(vec3 n) {
  float facing = dot(n, light);
  return clamp(facing * 0.62 + 0.38, 0.0, 1.0) * mix(0.28, 1.0, smoothstep(-0.15, 0.2, facing));
}

vec3 Lit(vec3 color, float wrapped) {
  return color * color * mix(shade, sunColor, wrapped * wrapped * (3.0 - 2.0 * wrapped));
}

// What comes on top from the sky, above and below.
vec3 FromSky(vec3 color, vec3 n, vec3 view) {
  float rim = 1.0 - max(dot(n, view), 0.0);
  rim *= rim;
  return color * color * vec3(0.12, 0.152, 0.16) * max(-n.y, 0.0) +
         vec3(0.028, 0.067, 0.22) * rim * rim * (n.y * 0.5 + 0.5);
}
