// Blurs a picture in both directions at once, as the background of a popup. Slow, but only runs when a popup opens.
in vec2 at;
out vec4 result;
uniform sampler2D picture;
uniform vec2 reach;  // distance between two samples

void main() {
  const vec4 shares = vec4(0.2555, 0.1622, 0.0655, 0.0168);
  vec3 sum = vec3(0.0);
  for (int y = 0; y < 4; ++y) {
    for (int x = 0; x < 4; ++x) {
      vec2 way = (vec2(x, y) + 0.5) * reach, other = vec2(way.x, -way.y);
      sum += shares[x] * shares[y] * (texture(picture, at + way).rgb + texture(picture, at - way).rgb +
                                      texture(picture, at + other).rgb + texture(picture, at - other).rgb);
    }
  }
  result = vec4(sum, 1.0);
}
