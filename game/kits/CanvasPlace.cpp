#include "game/kits/CanvasPlace.h"

#include "engine/scene/Transform.h"

namespace game {
using namespace engine;

base::Vec2 PositionAt(const Rect& area, base::Vec2 canvasPoint) {
  const base::Ref<Transform> above = area.Place().Parent();
  const base::Ref<Rect> parent = above ? above->Get<Rect>() : nullptr;
  if (!parent) return area.Position();
  const Layout& layout = area.GetLayout();
  const base::Vec2 size = parent->Size(), reach = layout.to - layout.from;
  const base::Vec2 anchor = {size.x * (layout.from.x + reach.x * layout.pivot.x),
                             size.y * (layout.from.y + reach.y * layout.pivot.y)};
  return parent->FromCanvas(canvasPoint) - anchor;
}

}  // namespace game
