#pragma once
#include "engine/render/Gl.h"

namespace engine {

// Pictures of equal size in a texture array, each loaded when first needed. With fewer layers than pictures, the most
// recently needed pictures are kept. Only this folder uses it.
class Album {
 public:
  using Read = gl::Pixels (*)(int page);
  // WithAll: if gl::loadsAll is set, loads all pictures one by one in the next frames. WhenNeeded: never loads them
  // ahead.
  enum class Load { WithAll, WhenNeeded };
  Album(int pages, int size, Read read, Load load = Load::WithAll);
  Album(int pages, int size, Read read, int layers);
  Album(const Album&) = delete;  // functions that wait in gl::LoadLater use this object
  // Loads picture number `page` if needed, and returns its layer: number `page`, unless there are fewer layers.
  int Need(int page);
  GLuint Texture() const { return texture_; }

 private:
  struct Layer {
    int page = -1, needed = 0;  // value of `needs_` at the last use
  };
  int pages_, size_, levels_ = 1, needs_ = 0;
  Read read_;
  std::vector<Layer> layers_;
  GLuint texture_ = 0;
};

}  // namespace engine
