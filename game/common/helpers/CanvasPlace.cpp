/*
 * Converts points between the world, the canvas and the local units of a Rect. Canvas units are
 * the common ground: ToCanvas leads there from one Rect and FromCanvas leads into another, which
 * is how MoveInto carries an area to a new parent.
 */
#include "game/common/helpers/CanvasPlace.h"

#include <algorithm>

#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

namespace game {
using namespace engine;

base::Vec2 PointOnCanvas(const Camera& camera, base::Vec3 worldPoint) {
  const base::Vec3 pixel = camera.ToScreen(worldPoint);
  // Both axes use the factor of the width: in a window 540 pixels wide, a pixel counts as two
  // units. The minimum of 1 prevents a division by zero.
  return base::Vec2{pixel.x, pixel.y} * (Canvas::ScreenSize().x / std::max(Window::Size().x, 1.0f));
}

base::Vec2 PositionAt(const Rect& area, base::Vec2 canvasPoint) {
  const base::Ref<Transform> above = area.Place().Parent();
  const base::Ref<Rect> parent = above ? above->Get<Rect>() : nullptr;
  if (!parent) return area.Position();
  const Layout& layout = area.GetLayout();
  const base::Vec2 size = parent->Size(), reach = layout.to - layout.from;
  // With anchors from 0 to 1 and the pivot at 0.5, positions count from the middle: in a parent
  // 200 wide, x = 150 becomes 50.
  const base::Vec2 anchor = {size.x * (layout.from.x + reach.x * layout.pivot.x),
                             size.y * (layout.from.y + reach.y * layout.pivot.y)};
  return parent->FromCanvas(canvasPoint) - anchor;
}

base::Vec2 PointOfText(const Label& label, base::Vec2 part) {
  const Rect& area = label.Area();
  const base::Vec2 align = label.Style().align;
  TextBlock written;
  written.Set(label.Text(), label.Style(), area.Size());
  // The alignment splits the spare room: a centred text of 100 in an area of 300 starts at 200 *
  // 0.5 = 100.
  const base::Vec2 text = written.Size(), room = area.Size() - text;
  return area.ToCanvas({room.x * align.x + text.x * part.x, room.y * align.y + text.y * part.y});
}

float UnitOf(const Rect& area) { return (area.ToCanvas({1, 0}) - area.ToCanvas({})).Length(); }

float MoveInto(Rect& area, Rect& parent) {
  Transform& place = area.Place();
  const base::Ref<Transform> above = place.Parent();
  const base::Ref<Rect> before = above ? above->Get<Rect>() : nullptr;
  const float scale = before ? UnitOf(*before) / UnitOf(parent) : 1;
  const base::Vec2 size = area.Size(), pivot = area.GetLayout().pivot;
  // Must be measured before SetParent, while ToCanvas still goes through the old parent.
  const base::Vec2 at = parent.FromCanvas(area.ToCanvas({size.x * pivot.x, size.y * pivot.y}));
  const base::Vec3 moved = place.LocalPosition();
  place.SetParent(parent.Place(), Transform::Keep::Local);
  area.SetLayout({.from = {}, .to = {}, .pivot = pivot, .position = at - base::Vec2{moved.x, moved.y}, .size = size});
  place.SetScale(place.Scale() * scale);
  return scale;
}

}  // namespace game
