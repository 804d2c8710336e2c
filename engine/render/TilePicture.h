#pragma once
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "base/Maths.h"

namespace engine {

// A flat shape as a thick tile that lies there, seen a little from above: a country with its coasts. One shape gives
// sprites in several colours, which lie exactly over each other.
class TilePicture {
 public:
  using Ring = std::vector<base::Vec2>;
  // The shape lies in a square picture of so many pixels; y goes up. Leave a tenth free on all sides.
  TilePicture(std::span<const Ring> rings, int pixels);

  struct Colors {
    base::Color left, right;  // of the face, from one end to the other
    base::Color dots;
    base::Color side, foot;  // of its edge, from top to bottom
    bool throwsShadow = false;
  };
  void AddSprite(const std::string& name, const Colors& colors) const;  // another one of that name is replaced
  void AddGlow(const std::string& name, base::Color color) const;       // a light around the tile, under it
  void AddSilhouette(const std::string& name) const;                    // the face in plain white, to be tinted

  int Pixels() const { return shape_->pixels; }
  std::vector<float> Alpha() const;  // of the face, 0 to 1, the lowest row first

 private:
  struct Shape {
    int pixels = 0;
    std::vector<float> inside;  // pixels from the coast, below 0 outside; the top row first
    float At(int x, int y) const;
    float Covered(int x, int y) const;  // how much of the pixel, 0 to 1
  };
  class Painting;
  std::shared_ptr<const Shape> shape_;
};

}  // namespace engine
