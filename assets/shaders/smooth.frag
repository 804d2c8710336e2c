// Smooths a picture with hard edges: blurs only along the edges.
#include "edge.glsl"
out vec4 result;
uniform sampler2D picture, pixels;  // the same picture, with and without filtering

void main() {
  vec2 pixel = 1.0 / vec2(textureSize(picture, 0)), at = gl_FragCoord.xy * pixel;
  vec4 here = texture(pixels, at);
  vec2 aside = vec2(pixel.x, -pixel.y);
  float a = Brightness(texture(pixels, at - aside).rgb), b = Brightness(texture(pixels, at + pixel).rgb);
  float c = Brightness(texture(pixels, at - pixel).rgb), d = Brightness(texture(pixels, at + aside).rgb);
  float own = Brightness(here.rgb), low = min(own, min(min(a, b), min(c, d))), high = max(own, max(max(a, b), max(c, d)));
  vec2 along = vec2(c + d - a - b, a + c - b - d);
  along *= pixel / (min(abs(along.x), abs(along.y)) + max(0.03 * (a + b + c + d), 0.01));
  along = clamp(along * 0.35, -2.0 * pixel, 2.0 * pixel);
  vec4 smoothed = 0.5 * (texture(picture, at - along) + texture(picture, at + along));
  float reached = Brightness(smoothed.rgb);
  result = IsEdge(low, high) && reached >= low && reached <= high ? smoothed : here;
}
