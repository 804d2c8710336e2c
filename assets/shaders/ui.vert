// One rectangle of the interface, placed with its element.
layout(location = 0) in vec4 area;     // centre and half size, in units of the element
layout(location = 1) in vec4 texture_; // in pixels, the upper left corner first
layout(location = 2) in vec4 top;
layout(location = 3) in vec4 bottom;
layout(location = 4) in vec4 edgeColor;
layout(location = 5) in vec4 outline;  // rounding, edge, softness, turn
layout(location = 6) in vec4 rims;     // light, shade, where the colours of top and bottom are
layout(location = 7) in uvec2 kindAndPlace;

uniform vec2 canvas, view;  // their sizes, in units and in pixels
uniform highp sampler2D places;  // else phones round them to whole units

out vec2 at;       // from the centre
out vec2 part;     // of the area, from its upper left
out vec2 inMask;   // in canvas units
flat out vec4 topColor, bottomColor, rimColor, shape, light, textureArea, mask;
flat out vec2 halfSize;
flat out float alpha, pixel, maskPixel;  // a pixel of the screen in units of the element and of the canvas
flat out uint kind;

void main() {
  int row = int(kindAndPlace.y);
  vec4 axes = texelFetch(places, ivec2(0, row), 0);
  vec4 origin = texelFetch(places, ivec2(1, row), 0);
  mask = texelFetch(places, ivec2(2, row), 0);
  kind = kindAndPlace.x;
  maskPixel = canvas.x / view.x;
  pixel = inversesqrt(max(abs(axes.x * axes.w - axes.y * axes.z), 1e-6)) * maskPixel;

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
  gl_Position = vec4(inMask / canvas * 2.0 - 1.0, 0.0, 1.0);
}
