// A point as large as its tile, for each one with an edge.
uniform sampler2D picture, edges;

void main() {
  const float size = 8.0;
  int columns = textureSize(edges, 0).x;
  ivec2 tile = ivec2(gl_VertexID % columns, gl_VertexID / columns);
  vec2 screen = vec2(textureSize(picture, 0)), middle = min((vec2(tile) + 0.5) * size, screen - 0.5 * size);
  gl_Position = vec4(texelFetch(edges, tile, 0).r > 0.5 ? middle / screen * 2.0 - 1.0 : vec2(2.0), 0.0, 1.0);
  gl_PointSize = size;
}
