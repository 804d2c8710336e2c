#include "engine/render/Blur.h"

namespace engine {

Blur::Blur()
    : copy_("screen.vert", "copy.frag"), bright_("screen.vert", "bright.frag"), soften_("screen.vert", "blur.frag") {}

void Blur::Draw(const gl::Program& program, GLuint picture) const {
  program.Use();
  glBindTexture(GL_TEXTURE_2D, picture);
  glDrawArrays(GL_TRIANGLES, 0, 3);
  gl::Count(1, 1);
}

void Blur::Soften(const Target& frame, const gl::Program& first, std::initializer_list<float> steps) {
  const int width = frame.Width() / 4, height = frame.Height() / 4;
  if (picture_.Width() != width || picture_.Height() != height) {
    picture_ = Target(width, height);
    other_ = Target(width, height);
  }
  frame.Resolve();
  glActiveTexture(GL_TEXTURE0);
  glDisable(GL_BLEND);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  picture_.Draw();
  Draw(first, frame.Texture());
  const int reach = soften_.Place("reach");
  for (const float step : steps) {
    soften_.Use();
    glUniform2f(reach, step / static_cast<float>(width), 0);
    other_.Draw();
    Draw(soften_, picture_.Texture());
    glUniform2f(reach, 0, step / static_cast<float>(height));
    picture_.Draw();
    Draw(soften_, other_.Texture());
  }
  frame.Draw();
}

GLuint Blur::Take(const Target& frame) {
  copy_.Use();
  glUniform1f(copy_.Place("strength"), 1);
  Soften(frame, copy_, {1.0f, 1.7f, 2.4f});
  return picture_.Texture();
}

void Blur::AddBloom(const Target& frame, float strength) {
  Soften(frame, bright_, {2.4f});
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_COLOR);  // never brighter than white
  copy_.Use();
  glUniform1f(copy_.Place("strength"), strength);
  Draw(copy_, picture_.Texture());
}

}  // namespace engine
