// Writes one pixel for each tile of the picture: which quarters contain an edge, or have one beside them.
#include "edge.glsl"
out vec4 result;
uniform sampler2D picture;

void main() {
  const float size = 8.0;  // size of a tile, as in tile.vert
  vec2 pixel = 1.0 / vec2(textureSize(picture, 0)), from = floor(gl_FragCoord.xy) * size;
  vec4 low = vec4(10.0), high = vec4(0.0);
  for (int y = 0; y <= 4; ++y) {
    for (int x = 0; x <= 4; ++x) {  // every second pixel is enough: slanted edges cross one of them
      float here = Brightness(texture(picture, (from + vec2(x, y) * 2.0 + 0.5) * pixel).rgb);
      if (x <= 2 && y <= 2) low.x = min(low.x, here), high.x = max(high.x, here);
      if (x >= 2 && y <= 2) low.y = min(low.y, here), high.y = max(high.y, here);
      if (x <= 2 && y >= 2) low.z = min(low.z, here), high.z = max(high.z, here);
      if (x >= 2 && y >= 2) low.w = min(low.w, here), high.w = max(high.w, here);
    }
  }
  result = vec4(IsEdge(low.x, high.x), IsEdge(low.y, high.y), IsEdge(low.z, high.z), IsEdge(low.w, high.w));
}
