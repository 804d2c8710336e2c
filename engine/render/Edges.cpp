#include "engine/render/Edges.h"

namespace engine {

Edges::Edges()
    : find_("screen.vert", "edges.frag"), smoothen_("tile.vert", "smooth.frag", [](const gl::Program& program) {
        glUniform1i(program.Place("edges"), 1);
        glUniform1i(program.Place("pixels"), 2);
      }) {
  glGenSamplers(1, &pixels_);
  for (const GLenum filter : std::initializer_list<GLenum>{GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) {
    glSamplerParameteri(pixels_, filter, GL_NEAREST);
  }
  for (const GLenum side : std::initializer_list<GLenum>{GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) {
    glSamplerParameteri(pixels_, side, GL_CLAMP_TO_EDGE);
  }
}

// Does not count its draw calls, since a graphics card smooths edges without them.
void Edges::Smoothen(const Target& from, const Target& to) {
  constexpr int size = 8;  // size of a tile, as in tile.vert
  const int columns = (from.Width() + size - 1) / size, rows = (from.Height() + size - 1) / size;
  if (tiles_.Width() != columns || tiles_.Height() != rows) tiles_ = Target(columns, rows);
  glDisable(GL_BLEND);
  glDisable(GL_DEPTH_TEST);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, from.Texture());
  glBindSampler(0, pixels_);
  tiles_.Draw();
  find_.Use();
  glDrawArrays(GL_TRIANGLES, 0, 3);
  glBindSampler(0, 0);

  glActiveTexture(GL_TEXTURE1);
  glBindTexture(GL_TEXTURE_2D, tiles_.Texture());
  glActiveTexture(GL_TEXTURE2);
  glBindTexture(GL_TEXTURE_2D, from.Texture());
  glBindSampler(2, pixels_);
  to.Draw();
  smoothen_.Use();
  glDrawArrays(GL_POINTS, 0, columns * rows);
  glBindSampler(2, 0);
}

}  // namespace engine
