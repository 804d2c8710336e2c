#pragma once
#include <optional>
#include <string>

namespace engine {

// A picture that does not come with the game: one of the player's own. Any thread, except for ShowAs.
class Photo {
 public:
  // What a PNG or JPEG has in it, turned upright. A large JPEG is scaled down to what a square of 256 needs at least.
  // None, with a line in the log, when it is neither, or far too large.
  static std::optional<Photo> Read(const std::string& file);

  int Width() const { return width_; }
  int Height() const { return height_; }
  Photo Square(int width) const;  // its middle, scaled
  std::string ToPng() const;

  // It is a sprite of this name from now on, in place of an earlier one, which must have had the same size. For
  // squares.
  void ShowAs(const std::string& sprite) const;

 private:
  int width_ = 0, height_ = 0;
  std::string bytes_;  // red, green, blue and alpha, the top row first
};

}  // namespace engine
