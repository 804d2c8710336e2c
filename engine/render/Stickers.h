#pragma once
#include <string>

namespace engine {
namespace gl {
struct Pixels;
}

// Pictures on white paper, cut out with a margin. The interface shows them as "icons/shield!". Objects in the world use
// the material "sticker" and StickerNumber.

// Returns the number to set as "_Picture" of the material, for a picture such as "icons/shield". If there is no such
// sticker, logs an error and returns the number of the first one.
float StickerNumber(const std::string& sprite);

inline constexpr int paperEdge = 7;  // width of the white edge, in pixels of the file
// Puts the picture on white paper, and makes it `margin` pixels larger on each side. `margin` must be more than
// `paperEdge`.
gl::Pixels OnPaper(const gl::Pixels& picture, int margin);

// Only this folder uses these.
struct Stickers {
  static constexpr int Size = 140;  // pixels of each sticker on the graphics card
  static int Count();
  static gl::Pixels Read(int number);
};

}  // namespace engine
