#pragma once
#include <optional>
#include <string>

namespace engine {

// A picture that does not come with the game: one of the player's own. Any thread, except for ShowAs.
class Photo {
 public:
  // Reads a PNG or JPEG, and turns it upright. A large JPEG is scaled down to what a square of 256 pixels needs. None,
  // with the reason in the log, when the file is neither, damaged, or a PNG of more than 50 megapixels.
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
