#include "engine/render/Target.h"

#include <EGL/egl.h>
#include <GLES2/gl2ext.h>

#include <cstring>
#include <utility>

#include "base/Log.h"
#include "engine/render/Gl.h"

namespace engine {

namespace {
// Most phones draw in tiles, and can smooth edges before a tile leaves the card. Then what is there several times for
// each pixel takes no memory: 80 MB on a screen of 1080 x 2400.
struct SmoothTiles {
  PFNGLFRAMEBUFFERTEXTURE2DMULTISAMPLEEXTPROC attach = nullptr;
  PFNGLRENDERBUFFERSTORAGEMULTISAMPLEEXTPROC store = nullptr;
};
SmoothTiles FindSmoothTiles() {  // none where the card cannot do it
  const auto* const extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
  if (!extensions || !std::strstr(extensions, "GL_EXT_multisampled_render_to_texture")) return {};
  const SmoothTiles tiles = {
      reinterpret_cast<PFNGLFRAMEBUFFERTEXTURE2DMULTISAMPLEEXTPROC>(
          eglGetProcAddress("glFramebufferTexture2DMultisampleEXT")),
      reinterpret_cast<PFNGLRENDERBUFFERSTORAGEMULTISAMPLEEXTPROC>(
          eglGetProcAddress("glRenderbufferStorageMultisampleEXT")),
  };
  return tiles.attach && tiles.store ? tiles : SmoothTiles();
}
}  // namespace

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
  samples_ = samples;
  const bool smooth = samples > 1;
  if (smooth) {
    glGenFramebuffers(1, &smoothFrame_);
    glBindFramebuffer(GL_FRAMEBUFFER, smoothFrame_);
  }
  const auto add = [&](GLuint& buffer, GLenum format, GLenum place, const auto& store) {
    glDeleteRenderbuffers(1, &buffer);
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    store(GL_RENDERBUFFER, smooth ? samples : 0, format, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
  };
  if (const SmoothTiles tiles = smooth ? FindSmoothTiles() : SmoothTiles(); tiles.attach) {
    tiles.attach(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_, 0, samples);
    add(depth_, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT, tiles.store);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE) return;
  }
  if (smooth) add(color_, GL_RGBA8, GL_COLOR_ATTACHMENT0, glRenderbufferStorageMultisample);
  add(depth_, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT, glRenderbufferStorageMultisample);
  Check(width, height);
  const bool isComplete = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
  if (smooth && !isComplete) *this = Target(width, height, 1);  // such as without memory: rough edges, but a picture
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
  std::swap(samples_, other.samples_);
  return *this;
}

void Target::Draw() const {
  glBindFramebuffer(GL_FRAMEBUFFER, smoothFrame_ ? smoothFrame_ : frame_);
  glViewport(0, 0, width_, height_);
}

void Target::DrawAnew() const {
  constexpr GLenum all = GL_COLOR_ATTACHMENT0;
  Draw();
  glInvalidateFramebuffer(GL_FRAMEBUFFER, 1, &all);
}

void Target::CopyInto(Target& to) {
  constexpr GLenum needless[] = {GL_DEPTH_ATTACHMENT, GL_COLOR_ATTACHMENT0};  // cards with tiles need not store them
  const bool smoothsItself = smoothFrame_ && !color_;                         // its texture has the smooth picture
  if (smoothsItself) {
    glBindFramebuffer(GL_FRAMEBUFFER, smoothFrame_);
    glInvalidateFramebuffer(GL_FRAMEBUFFER, 1, needless);
    if (&to == this) return;
    std::swap(texture_, to.texture_);  // it need not be copied
    std::swap(frame_, to.frame_);
    FindSmoothTiles().attach(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_, 0, samples_);
    return;
  }
  glBindFramebuffer(GL_READ_FRAMEBUFFER, smoothFrame_ ? smoothFrame_ : frame_);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.frame_);
  glBlitFramebuffer(0, 0, width_, height_, 0, 0, width_, height_, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, smoothFrame_ ? 2 : 1, needless);
}

}  // namespace engine
