/*
 * Adds one drawing over the whole parent that tints and blurs what lies behind it and takes the
 * touches, so they don't reach the controls below.
 */
#include "scenes/kit/Cover.h"

namespace scenes {
using namespace base;
using namespace engine;

Drawing& AddCover(Rect& parent, const std::string& name) {
  Drawing& cover = parent.AddChild<Drawing>(name, Layout::Fill());
  cover.SetPainter(
      [](Brush& brush, Vec2 size) { brush.Box({}, size, {.top = CoverColor, .bottom = CoverColor, .blurs = true}); });
  cover.SetTakesTouches(true);
  return cover;
}

}  // namespace scenes
