#include "engine/render/Bloom.h"

namespace engine {

Bloom::Bloom()
    : bright_("screen.vert", "bright.frag"), blur_("screen.vert", "blur.frag"), show_("screen.vert", "copy.frag") {}

void Bloom::Draw(const gl::Program& program, GLuint picture) const {
  program.Use();
  glBindTexture(GL_TEXTURE_2D, picture);
  glDrawArrays(GL_TRIANGLES, 0, 3);
  gl::Count(1, 1);
}

void Bloom::Add(const Target& frame, float strength) {
  const int width = frame.Width() / 4, height = frame.Height() / 4;
  if (first_.Width() != width || first_.Height() != height) {
    first_ = Target(width, height, false);
    second_ = Target(width, height, false);
  }
  frame.Resolve();
  glActiveTexture(GL_TEXTURE0);
  glDisable(GL_BLEND);
  first_.Draw();
  Draw(bright_, frame.Texture());
  const int reach = blur_.Place("reach");
  for (const float step : {1.0f, 1.7f, 2.4f}) {
    blur_.Use();
    glUniform2f(reach, step / static_cast<float>(width), 0);
    second_.Draw();
    Draw(blur_, first_.Texture());
    glUniform2f(reach, 0, step / static_cast<float>(height));
    first_.Draw();
    Draw(blur_, second_.Texture());
  }
  frame.Draw();
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_COLOR);  // never brighter than white
  show_.Use();
  glUniform1f(show_.Place("strength"), strength);
  Draw(show_, first_.Texture());
}

}  // namespace engine
