#include "engine/render/Album.h"

#include <algorithm>
#include <utility>

namespace engine {

Album::Album(int pages, int size, Read read, Load load) : Album(pages, size, read, pages) {
  for (int page = 0; gl::loadsAll && load == Load::WithAll && page < pages; ++page) {
    gl::LoadLater([this, page] { Need(page); });
  }
}

Album::Album(int pages, int size, Read read, int layers)
    : pages_(pages), size_(size), read_(read), layers_(static_cast<std::size_t>(layers)) {
  while (size >> levels_ > 0) ++levels_;
  glGenTextures(1, &texture_);
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture_);
  glTexStorage3D(GL_TEXTURE_2D_ARRAY, levels_, GL_RGBA8, size, size, layers);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

int Album::Need(int page) {
  if (page < 0 || page >= pages_) return 0;
  auto layer = layers_.begin() + page % static_cast<int>(layers_.size());
  if (static_cast<int>(layers_.size()) < pages_) {
    layer = std::ranges::find(layers_, page, &Layer::page);
    if (layer == layers_.end()) layer = std::ranges::min_element(layers_, {}, &Layer::needed);
  }
  const int number = static_cast<int>(layer - layers_.begin());
  layer->needed = ++needs_;
  if (std::exchange(layer->page, page) == page) return number;
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture_);
  gl::Pixels pixels = read_(page);
  for (int level = 0; level < levels_; ++level) {
    if (level > 0) pixels = gl::Halve(pixels);
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, 0, 0, number, std::min(pixels.width, size_ >> level),
                    std::min(pixels.height, size_ >> level), 1, GL_RGBA, GL_UNSIGNED_BYTE, pixels.bytes.data());
  }
  return number;
}

}  // namespace engine
