// The world before the sky. ROUGH: it comes without smooth edges, and gets them here.
out vec4 result;
uniform sampler2D sky, world;

#ifdef ROUGH
float Brightness(vec4 color) { return dot(color, vec4(0.3, 0.6, 0.1, 0.3)); }

// Blurs along each edge, and nowhere else.
vec4 World() {
  vec2 pixel = 1.0 / vec2(textureSize(world, 0)), at = gl_FragCoord.xy * pixel;
  vec4 here = texelFetch(world, ivec2(gl_FragCoord.xy), 0);
  float a = Brightness(texture(world, at + pixel * vec2(-0.5, 0.5)));
  float b = Brightness(texture(world, at + pixel * vec2(0.5, 0.5)));
  float c = Brightness(texture(world, at + pixel * vec2(-0.5, -0.5)));
  float d = Brightness(texture(world, at + pixel * vec2(0.5, -0.5)));
  float own = Brightness(here), low = min(own, min(min(a, b), min(c, d))), high = max(own, max(max(a, b), max(c, d)));
  vec2 along = vec2(c + d - a - b, a + c - b - d);
  along *= pixel / (min(abs(along.x), abs(along.y)) + max(0.03 * (a + b + c + d), 0.01));
  along = clamp(along, -6.0 * pixel, 6.0 * pixel);
  vec4 near = 0.5 * (texture(world, at - along / 6.0) + texture(world, at + along / 6.0));
  vec4 far = 0.5 * near + 0.25 * (texture(world, at - along * 0.5) + texture(world, at + along * 0.5));
  float reached = Brightness(far);
  vec4 smoothed = reached < low || reached > high ? near : far;
  return mix(here, smoothed, step(0.04, high - low));
}
#else
vec4 World() { return texelFetch(world, ivec2(gl_FragCoord.xy), 0); }
#endif

void main() {
  vec4 front = World();
  result = vec4(texelFetch(sky, ivec2(gl_FragCoord.xy), 0).rgb * (1.0 - front.a) + front.rgb, 1.0);
}
