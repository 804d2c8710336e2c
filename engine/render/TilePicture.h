#pragma once
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "base/Maths.h"

namespace engine {

// Draws a flat shape, such as a country, as a thick tile seen from above, with its edge visible along the lower side.
// One shape can give several sprites in different colours. All of them have exactly the same outline.
class TilePicture {
 public:
  using Ring = std::vector<base::Vec2>;
  // The shape must lie in a square of `pixels` pixels, with y up. Leave a tenth free on all sides.
  TilePicture(std::span<const Ring> rings, int pixels);

  struct Colors {
    base::Color left, right;  // of the face, blended from left to right
    base::Color dots;
    base::Color side, foot;  // of the edge, from top to bottom
    bool throwsShadow = false;
  };
  void AddSprite(const std::string& name, const Colors& colors) const;  // replaces an earlier sprite of the same name
  void AddGlow(const std::string& name, base::Color color) const;       // a light around the tile, to be drawn below it
  void AddSilhouette(const std::string& name) const;                    // the face in white, to be tinted

  int Pixels() const { return shape_->pixels; }
  std::vector<float> Alpha() const;  // of the face, from 0 to 1, the lowest row first

 private:
  struct Shape {
    int pixels = 0;
    // Distance of each pixel from the edge of the shape, in pixels, negative outside; the top row first.
    std::vector<float> inside;
    float At(int x, int y) const;
    float Covered(int x, int y) const;  // the covered share of the pixel, 0 to 1
  };
  class Painting;
  std::shared_ptr<const Shape> shape_;
};

}  // namespace engine
