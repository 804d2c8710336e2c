#pragma once
#include <optional>
#include <string>

namespace engine {

// A picture that is not part of the game, such as the player's own. Thread-safe, except for ShowAs.
class Photo {
 public:
  // Reads a picture and turns it upright. `file` has the bytes of a PNG or JPEG. Scales a large JPEG down to what a
  // square of 256 pixels needs. Returns null, and logs the reason, if the file has another format, is damaged or cut
  // off, or is too large.
  static std::optional<Photo> Read(const std::string& file);

  int Width() const { return width_; }
  int Height() const { return height_; }
  Photo Square(int width) const;  // the middle of the picture, scaled
  std::string ToPng() const;

  // Registers the picture, which must be square, as a sprite. Replaces an earlier sprite of the same name.
  void ShowAs(const std::string& sprite) const;

 private:
  int width_ = 0, height_ = 0;
  std::string bytes_;  // red, green, blue and alpha, the top row first
};

}  // namespace engine
