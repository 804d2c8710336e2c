#include "scenes/kit/Cover.h"

#include "game/ui/popups/PopupCatalog.h"

namespace scenes {
using namespace base;
using namespace engine;

Drawing& AddCover(Rect& parent, const std::string& name) {
  Drawing& cover = parent.AddChild<Drawing>(name, Layout::Fill());
  cover.SetPainter([](Brush& brush, Vec2 size) {
    const Color dim = game::PopupDefinition().backdropColor;
    brush.Box({}, size, {.top = dim, .bottom = dim, .blurs = true});
  });
  cover.SetTakesTouches(true);
  return cover;
}

}  // namespace scenes
