#include "engine/render/Target.h"

#include <GLES2/gl2ext.h>
#include <SDL_video.h>

#include <cstring>
#include <utility>

#include "base/Log.h"
#include "engine/render/Gl.h"

namespace engine {

namespace {
// Most phones draw in tiles and can smooth edges before a tile leaves the card. That saves the memory for samples: 80
// MB on a screen of 1080 x 2400.
struct SmoothTiles {
  PFNGLFRAMEBUFFERTEXTURE2DMULTISAMPLEEXTPROC attach = nullptr;  // null if the card cannot do it
  PFNGLRENDERBUFFERSTORAGEMULTISAMPLEEXTPROC store = nullptr;
};
SmoothTiles FindSmoothTiles() {
  const auto* const extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
  if (!extensions || !std::strstr(extensions, "GL_EXT_multisampled_render_to_texture")) return {};
  const SmoothTiles tiles = {
      reinterpret_cast<PFNGLFRAMEBUFFERTEXTURE2DMULTISAMPLEEXTPROC>(
          SDL_GL_GetProcAddress("glFramebufferTexture2DMultisampleEXT")),
      reinterpret_cast<PFNGLRENDERBUFFERSTORAGEMULTISAMPLEEXTPROC>(
          SDL_GL_GetProcAddress("glRenderbufferStorageMultisampleEXT")),
  };
  return tiles.attach && tiles.store ? tiles : SmoothTiles();
}

bool IsComplete() { return glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE; }

// Attaches a new renderbuffer to the current frame buffer and deletes `buffer`. `store` allocates its memory.
template <class Store>
void Attach(GLenum place, GLuint& buffer, Store store) {
  GLint window = 0;  // bound again afterwards: iPhones show the renderbuffer that is bound at the end of a frame
  glGetIntegerv(GL_RENDERBUFFER_BINDING, &window);
  glDeleteRenderbuffers(1, &buffer);
  glGenRenderbuffers(1, &buffer);
  glBindRenderbuffer(GL_RENDERBUFFER, buffer);
  store();
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
  glBindRenderbuffer(GL_RENDERBUFFER, static_cast<GLuint>(window));
}
}  // namespace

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
  if (!IsComplete()) base::LogError("cannot create a frame buffer of {} x {} pixels", width, height);
}

Target::Target(int width, int height, int samples) : Target(width, height) {
  if (samples > 1) {
    glGenFramebuffers(1, &smoothFrame_);
    glBindFramebuffer(GL_FRAMEBUFFER, smoothFrame_);
    if (TakeSamplesInTiles(samples) || TakeSamplesInMemory(samples)) return;
    base::LogWarning("no smooth edges: the graphics card has no memory for {} x {} pixels with {} samples", width,
                     height, samples);
    *this = Target(width, height);
  }
  AddDepth();
}

bool Target::TakeSamplesInTiles(int samples) {
  const SmoothTiles tiles = FindSmoothTiles();
  if (!tiles.attach) return false;
  tiles.attach(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_, 0, samples);
  Attach(GL_DEPTH_ATTACHMENT, depth_,
         [&] { tiles.store(GL_RENDERBUFFER, samples, GL_DEPTH_COMPONENT24, width_, height_); });
  return IsComplete();
}

bool Target::TakeSamplesInMemory(int samples) {
  const auto store = [&](GLenum format) {
    return [=, this] { glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width_, height_); };
  };
  Attach(GL_COLOR_ATTACHMENT0, color_, store(GL_RGBA8));
  Attach(GL_DEPTH_ATTACHMENT, depth_, store(GL_DEPTH_COMPONENT24));
  return IsComplete();
}

void Target::AddDepth() {
  glBindFramebuffer(GL_FRAMEBUFFER, frame_);
  Attach(GL_DEPTH_ATTACHMENT, depth_,
         [this] { glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, width_, height_); });
  if (!IsComplete()) base::LogError("cannot create a frame buffer of {} x {} pixels with depth", width_, height_);
}

Target Target::OfWindow(GLuint frameBuffer, int width, int height) {
  Target window;
  window.frame_ = frameBuffer;
  window.width_ = width;
  window.height_ = height;
  return window;
}

Target::~Target() {
  if (texture_ == 0) return;  // the window's frame buffer belongs to the system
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

void Target::DrawAnew() const {
  Draw();
  Forget(GL_FRAMEBUFFER, true);
}

void Target::Finish() const {
  const bool hasSamplesInMemory = color_ != 0;
  if (hasSamplesInMemory) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, smoothFrame_);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame_);
    glBlitFramebuffer(0, 0, width_, height_, 0, 0, width_, height_, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  } else {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, smoothFrame_ ? smoothFrame_ : frame_);
  }
  Forget(GL_READ_FRAMEBUFFER, hasSamplesInMemory);
}

// Tells phones that draw in tiles not to load or store the depth, and optionally the colours.
void Target::Forget(GLenum target, bool withColors) const {
  constexpr GLenum parts[] = {GL_DEPTH_ATTACHMENT, GL_COLOR_ATTACHMENT0};
  constexpr GLenum partsOfZero[] = {GL_DEPTH, GL_COLOR};  // frame buffer 0 has its own names for them
  glInvalidateFramebuffer(target, withColors ? 2 : 1, frame_ == 0 ? partsOfZero : parts);
}

void Target::CopyInto(const Target& other) const {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, frame_);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, other.frame_);
  glBlitFramebuffer(0, 0, width_, height_, 0, 0, width_, height_, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

}  // namespace engine
