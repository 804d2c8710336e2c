#pragma once
#include "engine/render/Gl.h"

namespace engine {

// Pictures of one size in a texture array. Each is read when it is needed first. Only this folder uses it.
class Album {
 public:
  using Read = gl::Pixels (*)(int page);
  enum class Load { WithAll, WhenNeeded };
  Album(int pages, int size, Read read, Load load = Load::WithAll);
  Album(const Album&) = delete;  // it is known to gl::LoadLater
  void Need(int page);
  GLuint Texture() const { return texture_; }

 private:
  int size_, levels_ = 1;
  Read read_;
  std::vector<bool> has_;
  GLuint texture_ = 0;
};

}  // namespace engine
