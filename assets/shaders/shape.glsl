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
uniform float first;        // the number of the first rectangle of this call
uniform highp sampler2D places;  // else phones round them to whole units

// Of the rectangle's element: its x and y axis; its origin and alpha; its mask.
vec4 Place(int part) { return texelFetch(places, ivec2(part, int(kindAndPlace.y)), 0); }

// A pixel of the screen in units of the canvas, and of an element with these axes.
float MaskPixel() { return canvas.x / view.x; }
float Pixel(vec4 axes) { return inversesqrt(max(abs(axes.x * axes.w - axes.y * axes.z), 1e-6)) * MaskPixel(); }

// The last rectangle is the nearest. `behind` is less than the distance of two.
vec4 OnScreen(vec2 place, float behind) {
  float order = min(first + float(gl_InstanceID), 4000.0) - behind;
  return vec4(place / canvas * 2.0 - 1.0, 0.9 - order / 4096.0, 1.0);
}
