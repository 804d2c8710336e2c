#include "engine/render/Blur.h"

namespace engine {

Blur::Blur()
    : copy_("screen.vert", "copy.frag"),
      smaller_("screen.vert", "blur.frag", nullptr, "#define SMALLER\n"),
      soften_("screen.vert", "blur.frag") {}

void Blur::Draw(const gl::Program& program, GLuint picture) const {
  program.Use();
  glBindTexture(GL_TEXTURE_2D, picture);
  glDrawArrays(GL_TRIANGLES, 0, 3);
  gl::Count(1, 1);
}

void Blur::TakeSmaller(const Target& frame, float step, float glow) {
  const int width = frame.Width() / 4, height = frame.Height() / 4;
  if (picture_.Width() != width || picture_.Height() != height) {
    picture_ = Target(width, height);
    other_ = Target(width, height);
  }
  glActiveTexture(GL_TEXTURE0);
  glDisable(GL_BLEND);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  smaller_.Use();
  glUniform1f(smaller_.Place("glow"), glow);
  Soften(frame.Texture(), smaller_, step);
}

void Blur::Soften(GLuint from, const gl::Program& sideways, float step) {
  sideways.Use();
  glUniform2f(sideways.Place("reach"), step / static_cast<float>(picture_.Width()), 0);
  other_.Draw();
  Draw(sideways, from);
  soften_.Use();
  glUniform2f(soften_.Place("reach"), 0, step / static_cast<float>(picture_.Height()));
  picture_.Draw();
  Draw(soften_, other_.Texture());
}

GLuint Blur::Take(const Target& frame) {
  const float reach = static_cast<float>(frame.Width()) / 1080;  // as soft on every screen
  TakeSmaller(frame, reach, 0);
  for (const float step : {1.7f, 2.4f}) Soften(picture_.Texture(), soften_, step * reach);
  frame.Draw();
  return picture_.Texture();
}

void Blur::AddBloom(const Target& frame, float strength) {
  TakeSmaller(frame, 2.4f, 1);
  frame.Draw();
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_COLOR);  // never brighter than white
  copy_.Use();
  glUniform1f(copy_.Place("strength"), strength);
  Draw(copy_, picture_.Texture());
}

}  // namespace engine
