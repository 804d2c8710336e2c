// One pixel for each tile of the picture: whether there is an edge in it, or just beside it.
out vec4 result;
uniform sampler2D picture;

void main() {
  const float size = 8.0;  // of a tile, as in tile.vert
  vec2 pixel = 1.0 / vec2(textureSize(picture, 0)), from = floor(gl_FragCoord.xy) * size;
  float low = 10.0, high = 0.0;
  for (float y = 0.0; y <= size; y += 2.0) {
    for (float x = 0.0; x <= size; x += 2.0) {  // between four pixels
      float here = dot(texture(picture, (from + vec2(x, y)) * pixel).rgb, vec3(0.3, 0.6, 0.1));
      low = min(low, here);
      high = max(high, here);
    }
  }
  result = vec4(step(0.06, high - low));
}
