#include "shape.glsl"

out vec2 at;       // from the centre
out vec2 part;  // 0 to 1, from the upper left
out vec2 inMask;   // in canvas units
flat out vec4 topColor, bottomColor, rimColor, shape, light, textureArea, mask;
flat out vec2 halfSize;
flat out float alpha, pixel, maskPixel;  // pixel sizes: of the screen, in units of the element and of the canvas
flat out uint kind;

void main() {
  vec4 axes = Place(0), origin = Place(1);
  mask = Place(2);
  kind = kindAndPlace.x;
  maskPixel = MaskPixel();
  pixel = Pixel(axes);

  // Outlines fade beyond the area.
  float beyond = kind != 1u && kind != 2u ? outline.z + pixel : 0.0;
  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
  at = corner * (area.zw + beyond);
  part = vec2(at.x, -at.y) / (2.0 * area.zw) + 0.5;

  topColor = top;
  bottomColor = bottom;
  rimColor = edgeColor;
  shape = outline;
  light = rims;
  textureArea = texture_;
  halfSize = area.zw;
  alpha = origin.z;

  float s = sin(outline.w), c = cos(outline.w);
  vec2 inElement = area.xy + vec2(at.x * c - at.y * s, at.x * s + at.y * c);
  inMask = origin.xy + axes.xy * inElement.x + axes.zw * inElement.y;
  gl_Position = OnScreen(inMask, 0.0);
}
