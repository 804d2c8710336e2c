// A rectangle of the interface, placed by its element.
layout(location = 0) in vec4 area;  // centre and half size, in units of the element
layout(location = 1) in vec4 texture_;  // in pixels, upper left corner first
layout(location = 2) in vec4 top;
layout(location = 3) in vec4 bottom;
layout(location = 4) in vec4 edgeColor;
layout(location = 5) in vec4 outline;  // rounding, edge, softness, turn
layout(location = 6) in vec4 rims;  // light, shade, range of the colour gradient
layout(location = 7) in uvec2 kindAndPlace;

uniform vec2 canvas, view;  // in units; in pixels
uniform float first;  // index of this call's first rectangle
uniform highp sampler2D places;  // highp, because phones would round places to whole units

// Reads data of the rectangle's element: 0 its x and y axis; 1 its origin and alpha; 2 its mask.
vec4 Place(int part) { return texelFetch(places, ivec2(part, int(kindAndPlace.y)), 0); }

// The size of a screen pixel in units of the canvas, and of an element with these axes.
float MaskPixel() { return canvas.x / view.x; }
float Pixel(vec4 axes) { return inversesqrt(max(abs(axes.x * axes.w - axes.y * axes.z), 1e-6)) * MaskPixel(); }

// Later rectangles are nearer. `behind` must be less than 1, the distance of two rectangles.
vec4 OnScreen(vec2 place, float behind) {
  float order = min(first + float(gl_InstanceID), 4000.0) - behind;
  return vec4(place / canvas * 2.0 - 1.0, 0.9 - order / 4096.0, 1.0);
}
