#pragma once
#include <cstdint>
#include <vector>

#include "engine/ui/Brush.h"

namespace engine {

// One rectangle of the interface as the shader reads it. Lengths are in units of its element.
struct Shape {
  enum Kind { Box, Picture, Glyph, Stripes, Blur };
  base::Vec2 centre, half;
  base::Vec2 from, to;  // its part of the texture, in pixels, the upper left corner first
  std::uint32_t top = 0, bottom = 0, edgeColor = 0;
  float rounding = 0, edge = 0, softness = 0, turn = 0;  // an outline for glyphs; radians
  float light = 0, shade = 0;
  float fadeFrom = 0, fadeTo = 1;  // where a letter has its colours, as parts of the height; of others, fadeTo is the
                                   // part that is shown, clockwise from the top
  std::uint32_t kind = Box;
  std::uint32_t place = 0;  // among the elements of the picture
  std::int32_t sprite = 0;  // of a picture, which `from` and `to` are measured in until it is drawn
};

// Keeps the shapes of one element.
class ShapeBrush : public Brush {
 public:
  void Box(base::Vec2 from, base::Vec2 to, const BoxStyle& style) override;
  void Picture(base::Vec2 from, base::Vec2 to, const Sprite& sprite, const PictureStyle& style) override;
  void Text(base::Vec2 from, const TextBlock& text, base::Color color) override;

  std::vector<Shape> shapes;
  std::vector<int> sprites;  // their pictures
  bool changed = true;

 private:
  struct Layer;
  void Letters(base::Vec2 from, const TextBlock& text, const Layer& layer);
};

}  // namespace engine
