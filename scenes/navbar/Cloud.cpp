/*
 * Paints a bank of clouds as three layers, each a plain box whose left and right edges are hidden
 * by a column of overlapping discs. Everything follows from the size and fixed numbers, so the
 * same size gives the same picture.
 */
#include "scenes/navbar/Cloud.h"

#include "engine/ui/Brush.h"

namespace scenes {
using namespace base;
using engine::BoxStyle;
using engine::Brush;

static void PaintPuff(Brush& brush, Vec2 middle, float radius, Color color) {
  const Vec2 half{radius, radius};
  brush.Box(middle - half, middle + half, {.top = color, .bottom = color, .rounding = radius});
}

// One layer: a wall with round sides. The outer ones are darker and seen behind the inner ones.
static void PaintLayer(Brush& brush, Vec2 size, float reach, float radius, float shift, Color color) {
  brush.Box({-reach, -radius}, {size.x + reach, size.y + radius}, {.top = color, .bottom = color});
  // Neighbouring discs must overlap. With radius 160 the step is 200, and even two discs shrunk by
  // the full 22 percent reach 124.8 each, so no gap opens.
  const float step = radius * 1.25f;
  for (float y = shift * step; y < size.y + radius; y += step) {
    const float wave = std::sin(y * 0.021f + shift * 5) * radius * 0.22f;
    PaintPuff(brush, {-reach, y}, radius + wave, color);
    // Half a step lower and with the opposite wave, so the right side does not mirror the left.
    PaintPuff(brush, {size.x + reach, y + step / 2}, radius - wave, color);
  }
}

void PaintCloud(Brush& brush, Vec2 size) {
  // The order matters: the layer that reaches farthest comes first, and each later one covers its
  // middle.
  PaintLayer(brush, size, 150, 190, 0.1f, Color::Hex("C3BBF5"));
  PaintLayer(brush, size, 90, 170, 0.6f, Color::Hex("E0DBFF"));
  PaintLayer(brush, size, 20, 160, 0.3f, Color::Hex("F6F4FF"));
}

}  // namespace scenes
