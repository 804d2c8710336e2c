#include "engine/render/LatePicture.h"

#include <atomic>

#include "base/SharedTask.h"
#include "engine/render/Gl.h"

namespace engine {

struct LatePicture::Reading {
  gl::Pixels pixels;
  std::atomic<bool> isDone = false;

  void Run(const std::string& file) {
    pixels = gl::ReadPicture(file);
    isDone = true;
  }
  static base::SharedTask<> Start(std::shared_ptr<Reading> reading, std::string file) {
    co_await base::OnWorker();
    reading->Run(file);
  }
};

LatePicture::LatePicture(const std::string& file) : reading_(std::make_shared<Reading>()) {
  if (gl::loadsAll) {
    base::Launch(file, Reading::Start(reading_, file));
  } else {
    reading_->Run(file);
  }
}

bool LatePicture::Bind(GLenum unit) {
  if (reading_ && !reading_->isDone) return false;
  glActiveTexture(unit);
  if (reading_) {
    texture_ = gl::MakeTexture(reading_->pixels);
    reading_ = nullptr;
  }
  glBindTexture(GL_TEXTURE_2D, texture_);
  return true;
}

void LatePicture::Free() {
  if (texture_ != 0) glDeleteTextures(1, &texture_);
}

}  // namespace engine
