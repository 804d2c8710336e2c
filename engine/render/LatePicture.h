#pragma once
#include <GLES3/gl3.h>

#include <memory>
#include <string>

namespace engine {

// A separate texture for a large picture. If gl::loadsAll is set, a worker thread reads the file, and the picture is
// not drawn before that has ended. Otherwise, the constructor reads the file. Only this folder uses this class.
class LatePicture {
 public:
  explicit LatePicture(const std::string& file);
  bool Bind(GLenum unit);  // false: still loading
  void Free();

 private:
  struct Reading;
  std::shared_ptr<Reading> reading_;
  GLuint texture_ = 0;
};

}  // namespace engine
