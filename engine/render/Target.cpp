#include "engine/render/Target.h"

#include <utility>

#include "base/Log.h"
#include "engine/render/Gl.h"

namespace engine {

static void Check(int width, int height) {
  if (glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE) return;
  base::LogError("no frame buffer of {} x {}", width, height);
}

Target::Target(int width, int height) : width_(width), height_(height) {
  glGenTextures(1, &texture_);
  glBindTexture(GL_TEXTURE_2D, texture_);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width, height);
  for (const GLenum side : std::initializer_list<GLenum>{GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) {
    glTexParameteri(GL_TEXTURE_2D, side, GL_CLAMP_TO_EDGE);
  }
  gl::SetFilter(GL_LINEAR);
  glGenFramebuffers(1, &frame_);
  glBindFramebuffer(GL_FRAMEBUFFER, frame_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_, 0);
  Check(width, height);
}

Target::Target(int width, int height, int samples) : Target(width, height) {
  const bool smooth = samples > 1;
  if (smooth) {
    glGenFramebuffers(1, &smoothFrame_);
    glBindFramebuffer(GL_FRAMEBUFFER, smoothFrame_);
  }
  const auto add = [&](GLuint& buffer, GLenum format, GLenum place) {
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, smooth ? samples : 0, format, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
  };
  if (smooth) add(color_, GL_RGBA8, GL_COLOR_ATTACHMENT0);
  add(depth_, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
  Check(width, height);
}

Target::~Target() {
  glDeleteFramebuffers(1, &frame_);
  glDeleteTextures(1, &texture_);
  glDeleteFramebuffers(1, &smoothFrame_);
  glDeleteRenderbuffers(1, &color_);
  glDeleteRenderbuffers(1, &depth_);
}

Target::Target(Target&& other) noexcept { *this = std::move(other); }
Target& Target::operator=(Target&& other) noexcept {
  std::swap(width_, other.width_);
  std::swap(height_, other.height_);
  std::swap(frame_, other.frame_);
  std::swap(texture_, other.texture_);
  std::swap(smoothFrame_, other.smoothFrame_);
  std::swap(color_, other.color_);
  std::swap(depth_, other.depth_);
  return *this;
}

void Target::Draw() const {
  glBindFramebuffer(GL_FRAMEBUFFER, smoothFrame_ ? smoothFrame_ : frame_);
  glViewport(0, 0, width_, height_);
}

void Target::CopyInto(const Target& to) const {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, smoothFrame_ ? smoothFrame_ : frame_);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.frame_);
  glBlitFramebuffer(0, 0, width_, height_, 0, 0, width_, height_, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  constexpr GLenum needless[] = {GL_DEPTH_ATTACHMENT, GL_COLOR_ATTACHMENT0};  // cards with tiles need not store them
  glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, smoothFrame_ ? 2 : 1, needless);
}

}  // namespace engine
