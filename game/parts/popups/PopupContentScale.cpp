/*
 * Gives the content a uniform scale and the inverse size, so that both together cover the room. If
 * the content's parent is another element, that element's size counts instead of this one's.
 */
#include "game/parts/popups/PopupContentScale.h"

#include "engine/scene/Transform.h"

namespace game {

void PopupContentScale::Arranges(Vec2 size) {
  Rect& area = content ? *content : Area();
  const Ref<Transform> parent = area.Place().Parent();
  if (parent == Place()) return Fill(area, size);
  const Ref<Rect> around = parent ? parent->Get<Rect>() : nullptr;
  if (around) Fill(area, around->Size());
}

void PopupContentScale::Fill(Rect& area, Vec2 room) const {
  const Vec2 wanted = referenceResolution;
  if (room.x <= 0 || room.y <= 0 || wanted.x <= 0 || wanted.y <= 0) return;
  const float matching =
      std::pow(room.x / wanted.x, 1 - matchWidthOrHeight) * std::pow(room.y / wanted.y, matchWidthOrHeight);
  // The last limit keeps the content at least leastHeight units high: for a room of 1080 x 1920
  // and leastHeight 2400 the scale is 0.8, and the content measures 1350 x 2400.
  const float scale = std::min({matching, largest, room.y / leastHeight});
  const Vec3 wantedScale = {scale, scale, 1};
  if (area.Place().Scale() == wantedScale && area.GetLayout().size == room * (1 / scale)) return;
  area.Place().SetScale(wantedScale);
  area.SetLayout(Layout::Center(room * (1 / scale)));
}

}  // namespace game
