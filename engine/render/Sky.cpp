#include "engine/render/Sky.h"

namespace engine {

Sky::Sky()
    : paint_("screen.vert", "sky.frag"), show_("screen.vert", "behind.frag"), copy_("screen.vert", "copy.frag") {}

void Sky::Paint(const Look& look, int width, int height) {
  if (behind_.Width() != width || behind_.Height() != height) {
    behind_ = Target(width, height);
    clouds_ = Target(width, height / 4);
    for (const Target* picture : {&behind_, &clouds_}) {
      glBindTexture(GL_TEXTURE_2D, picture->Texture());
      gl::SetFilter(GL_NEAREST);  // it is shown pixel by pixel
    }
  } else if (look == painted_) {
    return;
  }
  painted_ = look;
  paint_.Use();
  glUniform3f(paint_.Place("top"), look.top.r, look.top.g, look.top.b);
  glUniform3f(paint_.Place("bottom"), look.bottom.r, look.bottom.g, look.bottom.b);
  glUniform1f(paint_.Place("fever"), look.fever);
  glUniform1f(paint_.Place("range"), look.range);
  glUniform1f(paint_.Place("clouds"), look.clouds ? 1 : 0);
  glUniform1f(paint_.Place("turned"), look.turned);
  glUniform2f(paint_.Place("screen"), static_cast<float>(width), static_cast<float>(height));
  glDisable(GL_BLEND);
  glDisable(GL_DEPTH_TEST);
  PaintInto(behind_, height, 0);
  hasClouds_ = false;
}

void Sky::PaintInto(const Target& target, int height, float front) const {
  target.DrawAnew();
  glViewport(0, 0, target.Width(), height);
  glUniform1f(paint_.Place("front"), front);
  glDrawArrays(GL_TRIANGLES, 0, 3);
  gl::Count(1, 1);
}

void Sky::Show() const {
  show_.Use();
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, behind_.Texture());
  glDrawArrays(GL_TRIANGLES, 0, 3);
  gl::Count(1, 1);
}

void Sky::Copy(const Target& picture) const {
  copy_.Use();
  glUniform1f(copy_.Place("strength"), 1);  // other classes use the same program
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, picture.Texture());
  glDrawArrays(GL_TRIANGLES, 0, 3);
  gl::Count(1, 1);
}

void Sky::ShowClouds(const Target& on) {
  if (!hasClouds_) {
    paint_.Use();
    glDisable(GL_BLEND);
    glDisable(GL_DEPTH_TEST);
    PaintInto(clouds_, behind_.Height(), 1);  // covers the lowest quarter of the screen
    hasClouds_ = true;
  }
  on.Draw();
  gl::LayOver();
  glViewport(0, 0, clouds_.Width(), clouds_.Height());
  Copy(clouds_);
  glViewport(0, 0, behind_.Width(), behind_.Height());
}

// Repeats the picture, mirrored at its edges to avoid seams, until the window is filled.
void Sky::ShowBeside(int left, GLuint window) {
  const int width = behind_.Width(), height = behind_.Height();
  if (width == 0) return;  // no sky yet
  if (whole_.Width() != width || whole_.Height() != height) whole_ = Target(width, height);
  whole_.DrawAnew();
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glDisable(GL_BLEND);
  Copy(behind_);
  ShowClouds(whole_);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, whole_.Readable());
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, window);
  for (int copy = 1; left - copy * width > -width; ++copy) {
    for (const int from : {left - copy * width, left + copy * width}) {
      const int to = from + width;
      const bool isMirrored = copy % 2 == 1;
      glBlitFramebuffer(0, 0, width, height, isMirrored ? to : from, 0, isMirrored ? from : to, height,
                        GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }
  }
}

}  // namespace engine
