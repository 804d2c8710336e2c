#include "engine/render/Edges.h"

namespace engine {

Edges::Edges()
    : find_("screen.vert", "edges.frag"), smoothen_("tile.vert", "smooth.frag", [](const gl::Program& program) {
        glUniform1i(program.Place("edges"), 1);
      }) {}

// Calls that only a processor gets are not counted.
void Edges::Smoothen(const Target& from, const Target& to) {
  constexpr int size = 8;  // of a tile, as in tile.vert
  const int columns = (from.Width() + size - 1) / size, rows = (from.Height() + size - 1) / size;
  if (tiles_.Width() != columns || tiles_.Height() != rows) tiles_ = Target(columns, rows);
  glDisable(GL_BLEND);
  glDisable(GL_DEPTH_TEST);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, from.Texture());
  tiles_.Draw();
  find_.Use();
  glDrawArrays(GL_TRIANGLES, 0, 3);

  glActiveTexture(GL_TEXTURE1);
  glBindTexture(GL_TEXTURE_2D, tiles_.Texture());
  to.Draw();
  smoothen_.Use();
  glDrawArrays(GL_POINTS, 0, columns * rows);
}

}  // namespace engine
