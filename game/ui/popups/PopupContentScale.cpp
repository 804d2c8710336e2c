/*
 * Keeps the content's size times its scale equal to the room it is given.
 */
#include "game/ui/popups/PopupContentScale.h"

#include "engine/scene/Transform.h"

namespace game {

void PopupContentScale::Arranges(Vec2 size) {
  const Vec2 wanted = referenceResolution;
  if (!content || size.x <= 0 || size.y <= 0 || wanted.x <= 0 || wanted.y <= 0) return;
  const float matching =
      std::pow(size.x / wanted.x, 1 - matchWidthOrHeight) * std::pow(size.y / wanted.y, matchWidthOrHeight);
  // The smallest limit wins: 2400 high for 1920 gives 1.25, but a leastHeight of 2000 allows only
  // 1.2.
  const float scale = std::min({matching, largest, size.y / leastHeight});
  if (content->Place().Scale().x == scale && content->GetLayout().size == size * (1 / scale)) return;
  content->Place().SetScale({scale, scale, 1});
  content->SetLayout(Layout::Center(size * (1 / scale)));
}

}  // namespace game
