#pragma once
#include <vector>

namespace engine {

// Arranges rectangles in rows, for pictures that share a texture.
class Shelves {
 public:
  explicit Shelves(int width) : width_(width) {}
  struct Spot {
    int x = 0, y = 0;
  };
  Spot Place(int width, int height) {
    for (Shelf& shelf : shelves_) {
      if (height <= shelf.height && height * 4 >= shelf.height * 3 && shelf.used + width <= width_) {
        shelf.used += width;
        return {shelf.used - width, shelf.y};
      }
    }
    shelves_.push_back({height_, height, width});
    height_ += height;
    return {0, height_ - height};
  }
  int Height() const { return height_; }

 private:
  struct Shelf {
    int y = 0, height = 0, used = 0;
  };
  std::vector<Shelf> shelves_;
  int width_, height_ = 0;
};

}  // namespace engine
