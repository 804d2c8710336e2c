// Blurs the picture of the ground slightly, in both directions at once.
in vec2 at;
out vec4 result;
uniform sampler2D picture;

void main() {
  const vec4 places = vec4(-2.10, -0.64, 0.64, 2.10), shares = vec4(0.1027, 0.3973, 0.3973, 0.1027);
  const vec2 reach = vec2(1.0, 0.5) / 1024.0;  // the picture is twice as high as wide
  vec4 sum = vec4(0.0);
  for (int y = 0; y < 4; ++y) {
    for (int x = 0; x < 4; ++x) {
      sum += texture(picture, at + vec2(places[x], places[y]) * reach) * shares[x] * shares[y];
    }
  }
  result = sum;
}
