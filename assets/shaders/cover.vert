// The part of a rectangle that completely covers what is below it.
#include "shape.glsl"

void main() {
  vec4 axes = Place(0), origin = Place(1), mask = Place(2);
  bool isOpaque = kindAndPlace.x == 0u && min(top.a, bottom.a) >= 1.0 && (outline.y <= 0.0 || edgeColor.a >= 1.0) &&
                  outline.z <= 0.0 && outline.w == 0.0 && rims.w >= 1.0 && origin.z >= 1.0;
  bool isUpright = axes.y == 0.0 && axes.z == 0.0;  // otherwise the mask cuts off corners
  vec2 inside = area.zw - 0.3 * outline.x - Pixel(axes);  // also inside round corners
  gl_Position = vec4(2.0, 2.0, 2.0, 1.0);
  if (!isOpaque || !isUpright || min(inside.x, inside.y) <= 0.0) return;
  vec2 corner = area.xy + (vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0) * inside;
  vec2 place = origin.xy + axes.xy * corner.x + axes.zw * corner.y;
  gl_Position = OnScreen(min(max(place, mask.xy + MaskPixel()), mask.zw - MaskPixel()), 0.5);
}
