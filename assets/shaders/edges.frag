// One pixel for each tile of the picture: which quarters of it have an edge, or one just beside them.
out vec4 result;
uniform sampler2D picture;

void main() {
  const float size = 8.0;  // of a tile, as in tile.vert
  vec2 pixel = 1.0 / vec2(textureSize(picture, 0)), from = floor(gl_FragCoord.xy) * size;
  vec4 low = vec4(10.0), high = vec4(0.0);
  for (int y = 0; y <= 4; ++y) {
    for (int x = 0; x <= 4; ++x) {  // every second pixel: slanted edges meet one somewhere
      float here = dot(texture(picture, (from + vec2(x, y) * 2.0 + 0.5) * pixel).rgb, vec3(0.3, 0.6, 0.1));
      if (x <= 2 && y <= 2) low.x = min(low.x, here), high.x = max(high.x, here);
      if (x >= 2 && y <= 2) low.y = min(low.y, here), high.y = max(high.y, here);
      if (x <= 2 && y >= 2) low.z = min(low.z, here), high.z = max(high.z, here);
      if (x >= 2 && y >= 2) low.w = min(low.w, here), high.w = max(high.w, here);
    }
  }
  result = step(max(0.12 * high, 0.06), high - low);
}
