// Draws a point over each tile with an edge, or over only a quarter if that contains all edges.
uniform sampler2D picture, edges;

void main() {
  const float size = 8.0;
  int columns = textureSize(edges, 0).x;
  ivec2 tile = ivec2(gl_VertexID % columns, gl_VertexID / columns);
  vec4 quarters = step(0.5, texelFetch(edges, tile, 0));
  float count = dot(quarters, vec4(1.0));
  vec2 aside = count == 1.0 ? vec2(quarters.y + quarters.w, quarters.z + quarters.w) * 0.5 - 0.25 : vec2(0.0);
  gl_PointSize = count == 1.0 ? 0.5 * size : size;
  vec2 screen = vec2(textureSize(picture, 0));
  vec2 middle = min((vec2(tile) + 0.5 + aside) * size, screen - 0.5 * gl_PointSize);
  gl_Position = vec4(count > 0.0 ? middle / screen * 2.0 - 1.0 : vec2(2.0), 0.0, 1.0);
}
