// The definition of an edge, for edges.frag and smooth.frag.
float Brightness(vec3 color) { return dot(color, vec3(0.3, 0.6, 0.1)); }
bool IsEdge(float low, float high) { return high - low > max(0.12 * high, 0.06); }
