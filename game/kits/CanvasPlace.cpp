/*
 * Converts points seen by a camera to canvas units and canvas points to positions of an area
 * within its parent.
 */
#include "game/kits/CanvasPlace.h"

#include <algorithm>

#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"

namespace game {
using namespace engine;

base::Vec2 PointOnCanvas(const Camera& camera, base::Vec3 worldPoint) {
  const base::Vec3 pixel = camera.ToScreen(worldPoint);
  // One factor, from the widths, serves both axes: on a canvas 1080 wide and a window 540 wide,
  // pixel 100 becomes 200. The lower bound of 1 prevents a division by zero.
  return base::Vec2{pixel.x, pixel.y} * (Canvas::ScreenSize().x / std::max(Window::Size().x, 1.0f));
}

base::Vec2 PositionAt(const Rect& area, base::Vec2 canvasPoint) {
  const base::Ref<Transform> above = area.Place().Parent();
  const base::Ref<Rect> parent = above ? above->Get<Rect>() : nullptr;
  // Without a parent area the present position comes back, so assigning the result moves nothing.
  if (!parent) return area.Position();
  const Layout& layout = area.GetLayout();
  const base::Vec2 size = parent->Size(), reach = layout.to - layout.from;
  // The point of the parent from which positions count. With width 200, from.x 0.25, to.x 0.75 and
  // pivot.x 0.5 it is 200 * (0.25 + 0.5 * 0.5) = 100.
  const base::Vec2 anchor = {size.x * (layout.from.x + reach.x * layout.pivot.x),
                             size.y * (layout.from.y + reach.y * layout.pivot.y)};
  return parent->FromCanvas(canvasPoint) - anchor;
}

}  // namespace game
