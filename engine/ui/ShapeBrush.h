#pragma once
#include <cstdint>
#include <vector>

#include "engine/ui/Brush.h"

namespace engine {

// One rectangle of the interface, in the format of the shader. Lengths are in canvas units, before the element's scale.
struct Shape {
  enum Kind { Box, Picture, Glyph, Stripes, Blur };
  base::Vec2 centre, half;
  base::Vec2 from, to;  // part of the texture in pixels; upper left corner first
  std::uint32_t top = 0, bottom = 0, edgeColor = 0;
  // `edge`: width of a box's edge, or of a letter's outline; `turn`: radians.
  float rounding = 0, edge = 0, softness = 0, turn = 0;
  float light = 0, shade = 0;
  // Letters: the colour changes from `top` to `bottom` between these two heights, as shares of the rectangle's height
  // from above. Boxes and pictures: `fadeTo` is the visible part of the full circle, clockwise from the top.
  float fadeFrom = 0, fadeTo = 1;
  std::uint32_t kind = Box;
  std::uint32_t place = 0;  // index of the element in the list that is drawn
  // For a picture: its Sprite::number. In ShapeBrush, `from` and `to` are relative to the sprite's upper left corner.
  // ShapeList adds the place of the sprite in the texture when it copies the shape into the list to draw.
  std::int32_t sprite = 0;
};

// Collects the shapes of one element.
class ShapeBrush : public Brush {
 public:
  void Box(base::Vec2 from, base::Vec2 to, const BoxStyle& style) override;
  void Picture(base::Vec2 from, base::Vec2 to, const Sprite& sprite, const PictureStyle& style) override;
  void Text(base::Vec2 from, const TextBlock& text, base::Color color) override;

  std::vector<Shape> shapes;
  std::vector<int> sprites;  // used by the shapes
  bool changed = true;

 private:
  struct Layer;
  void Letters(base::Vec2 from, const TextBlock& text, const Layer& layer);
};

}  // namespace engine
