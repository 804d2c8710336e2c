#pragma once
#include <GLES3/gl3.h>

#include <memory>
#include <string>

namespace engine {

// A texture of its own for a large picture. On a screen a worker reads the file, and until then nothing is seen. Only
// this folder uses it.
class LatePicture {
 public:
  explicit LatePicture(const std::string& file);
  bool Bind(GLenum unit);  // false: not there yet
  void Free();

 private:
  struct Reading;
  std::shared_ptr<Reading> reading_;
  GLuint texture_ = 0;
};

}  // namespace engine
