#pragma once
#include "engine/render/Gl.h"

namespace engine {

// Pictures of one size in a texture array. Each is read when it is needed first. With fewer layers than pictures, those
// that were needed last are there. Only this folder uses it.
class Album {
 public:
  using Read = gl::Pixels (*)(int page);
  enum class Load { WithAll, WhenNeeded };
  Album(int pages, int size, Read read, Load load = Load::WithAll);
  Album(int pages, int size, Read read, int layers);
  Album(const Album&) = delete;  // it is known to gl::LoadLater
  int Need(int page);            // gives its layer: the same number, unless there are fewer
  GLuint Texture() const { return texture_; }

 private:
  struct Layer {
    int page = -1, needed = 0;  // when it was needed last
  };
  int pages_, size_, levels_ = 1, needs_ = 0;
  Read read_;
  std::vector<Layer> layers_;
  GLuint texture_ = 0;
};

}  // namespace engine
