#include "engine/render/Blur.h"

namespace engine {

Blur::Blur()
    : copy_("screen.vert", "copy.frag"),
      smaller_("screen.vert", "blur.frag", nullptr, "#define SMALLER\n"),
      soften_("screen.vert", "blur.frag"),
      backdrop_("screen.vert", "backdrop.frag") {}

void Blur::Draw(const gl::Program& program, GLuint picture) const {
  program.Use();
  glBindTexture(GL_TEXTURE_2D, picture);
  glDrawArrays(GL_TRIANGLES, 0, 3);
  gl::Count(1, 1);
}

void Blur::Begin(const Target& frame) {
  const int width = frame.Width() / 4, height = frame.Height() / 4;
  if (picture_.Width() != width || picture_.Height() != height) {
    picture_ = Target(width, height);
    other_ = Target(width, height);
  }
  glActiveTexture(GL_TEXTURE0);
  glDisable(GL_BLEND);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
}

void Blur::Soften(GLuint from, const Target& to, const gl::Program& program, float x, float y) const {
  program.Use();
  glUniform2f(program.Place("reach"), x / static_cast<float>(to.Width()), y / static_cast<float>(to.Height()));
  to.DrawAnew();
  Draw(program, from);
}

GLuint Blur::Take(const Target& frame) {
  Begin(frame);
  const float reach = static_cast<float>(frame.Width()) / 1080;  // the same softness at every resolution
  Soften(frame.Texture(), other_, backdrop_, 1.2f * reach, 1.2f * reach);
  Soften(other_.Texture(), picture_, backdrop_, 3.9f * reach, 3.9f * reach);
  return picture_.Texture();
}

void Blur::AddBloom(const Target& frame, float strength) {
  constexpr float reach = 2.4f;
  Begin(frame);
  Soften(frame.Texture(), other_, smaller_, reach, 0);
  Soften(other_.Texture(), picture_, soften_, 0, reach);
  frame.Draw();
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_COLOR);  // cannot get brighter than white
  copy_.Use();
  glUniform1f(copy_.Place("strength"), strength);
  Draw(copy_, picture_.Texture());
}

}  // namespace engine
