#include "engine/render/Sky.h"

namespace engine {

static void SetWorld(const gl::Program& program) {
  glUniform1i(program.Place("world"), 1);
  glUniform1i(program.Place("edges"), 2);
}

Sky::Sky()
    : paint_("screen.vert", "sky.frag"),
      layOver_("screen.vert", "behind.frag", SetWorld),
      layOverEven_("tile.vert", "behind.frag", SetWorld),
      findEdges_("screen.vert", "edges.frag", SetWorld),
      smoothen_("tile.vert", "behind.frag", SetWorld, "#define ROUGH\n"),
      show_("screen.vert", "copy.frag") {}

void Sky::Paint(const Look& look, int width, int height) {
  if (behind_.Width() != width || behind_.Height() != height) {
    behind_ = Target(width, height);
    clouds_ = Target(width, height / 4);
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
  glUniform2f(paint_.Place("screen"), static_cast<float>(width), static_cast<float>(height));
  glDisable(GL_BLEND);
  glDisable(GL_DEPTH_TEST);
  PaintInto(behind_, height, 0);
  PaintInto(clouds_, height, 1);  // the lowest quarter of the screen
}

void Sky::PaintInto(const Target& target, int height, float front) const {
  target.Draw();
  glViewport(0, 0, target.Width(), height);
  glUniform1f(paint_.Place("front"), front);
  glDrawArrays(GL_TRIANGLES, 0, 3);
  gl::Count(1, 1);
}

// Calls that only a processor gets are not counted.
void Sky::FindEdges(GLuint world) {
  constexpr int tile = 8;
  const int columns = (behind_.Width() + tile - 1) / tile, rows = (behind_.Height() + tile - 1) / tile;
  if (edges_.Width() != columns || edges_.Height() != rows) edges_ = Target(columns, rows);
  edges_.Draw();
  glDisable(GL_BLEND);
  glActiveTexture(GL_TEXTURE1);
  glBindTexture(GL_TEXTURE_2D, world);
  findEdges_.Use();
  glDrawArrays(GL_TRIANGLES, 0, 3);
}

void Sky::ShowBehind(GLuint world, bool isSmooth, bool withClouds) const {
  glActiveTexture(GL_TEXTURE2);
  glBindTexture(GL_TEXTURE_2D, edges_.Texture());
  glActiveTexture(GL_TEXTURE1);
  glBindTexture(GL_TEXTURE_2D, world);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, behind_.Texture());
  glDisable(GL_BLEND);
  if (isSmooth) {
    layOver_.Use();
    glDrawArrays(GL_TRIANGLES, 0, 3);
  } else {
    const int tiles = edges_.Width() * edges_.Height();
    layOverEven_.Use();
    glDrawArrays(GL_POINTS, 0, tiles);
    smoothen_.Use();
    glUniform1i(smoothen_.Place("withEdges"), 1);
    glDrawArrays(GL_POINTS, 0, tiles);
  }
  gl::Count(1, 1);
  if (withClouds) ShowClouds();
}

void Sky::Show() const {
  show_.Use();
  glUniform1f(show_.Place("strength"), 1);  // others use the same program
  glDrawArrays(GL_TRIANGLES, 0, 3);
}

void Sky::ShowClouds() const {
  glBindTexture(GL_TEXTURE_2D, clouds_.Texture());
  glViewport(0, 0, clouds_.Width(), clouds_.Height());
  glEnable(GL_BLEND);
  Show();
  glViewport(0, 0, behind_.Width(), behind_.Height());
  gl::Count(1, 1);
}

// Mirrored at the edges of the picture, so that no seam is seen, as often as there is room.
void Sky::ShowBeside(int left) {
  const int width = behind_.Width(), height = behind_.Height();
  if (whole_.Width() != width || whole_.Height() != height) whole_ = Target(width, height);
  whole_.Draw();
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glDisable(GL_BLEND);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, behind_.Texture());
  Show();
  ShowClouds();
  glBindFramebuffer(GL_READ_FRAMEBUFFER, whole_.Readable());
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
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
