// Edges of a picture that comes without smooth ones: blurs along each, and nowhere else.
out vec4 result;
uniform sampler2D picture;

float Brightness(vec3 color) { return dot(color, vec3(0.3, 0.6, 0.1)); }
float Beside(int x, int y) { return Brightness(texelFetch(picture, ivec2(gl_FragCoord.xy) + ivec2(x, y), 0).rgb); }

void main() {
  vec2 pixel = 1.0 / vec2(textureSize(picture, 0)), at = gl_FragCoord.xy * pixel;
  vec4 here = texelFetch(picture, ivec2(gl_FragCoord.xy), 0);
  float a = Beside(-1, 1), b = Beside(1, 1), c = Beside(-1, -1), d = Beside(1, -1);
  float own = Brightness(here.rgb), low = min(own, min(min(a, b), min(c, d))), high = max(own, max(max(a, b), max(c, d)));
  vec2 along = vec2(c + d - a - b, a + c - b - d);
  along *= pixel / (min(abs(along.x), abs(along.y)) + max(0.03 * (a + b + c + d), 0.01));
  along = clamp(along * 0.35, -2.0 * pixel, 2.0 * pixel);
  vec4 smoothed = 0.5 * (texture(picture, at - along) + texture(picture, at + along));
  float reached = Brightness(smoothed.rgb);
  result = high - low > 0.06 && reached >= low && reached <= high ? smoothed : here;
}
