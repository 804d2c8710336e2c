#pragma once
#include <string>

namespace engine {
namespace gl {
struct Pixels;
}

// Pictures on white paper, cut out with an edge. The interface shows them as "icons/shield!"; things in the world wear
// the material "sticker" and the mesh below.
float StickerNumber(const std::string& sprite);  // "icons/shield", for "_Picture"; logs and gives the first one when it
                                                 // is not in the list

inline constexpr int paperEdge = 7;  // in pixels of the picture
// The picture with so much room on each side, more than the edge.
gl::Pixels OnPaper(const gl::Pixels& picture, int margin);

// Only this folder uses these.
struct Stickers {
  static constexpr int Size = 140;  // of each on the graphics card
  static int Count();
  static gl::Pixels Read(int number);
};

}  // namespace engine
