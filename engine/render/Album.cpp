#include "engine/render/Album.h"

namespace engine {

Album::Album(int pages, int size, Read read, Load load)
    : size_(size), read_(read), has_(static_cast<std::size_t>(pages)) {
  while (size >> levels_ > 0) ++levels_;
  glGenTextures(1, &texture_);
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture_);
  glTexStorage3D(GL_TEXTURE_2D_ARRAY, levels_, GL_RGBA8, size, size, pages);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  for (int page = 0; gl::loadsAll && load == Load::WithAll && page < pages; ++page) {
    gl::LoadLater([this, page] { Need(page); });
  }
}

void Album::Need(int page) {
  if (page < 0 || page >= static_cast<int>(has_.size()) || has_[static_cast<std::size_t>(page)]) return;
  has_[static_cast<std::size_t>(page)] = true;
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture_);
  gl::Pixels pixels = read_(page);
  for (int level = 0; level < levels_; ++level) {
    if (level > 0) pixels = gl::Halve(pixels);
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, 0, 0, page, std::min(pixels.width, size_ >> level),
                    std::min(pixels.height, size_ >> level), 1, GL_RGBA, GL_UNSIGNED_BYTE, pixels.bytes.data());
  }
}

}  // namespace engine
