/*
 * Uses the smaller ratio for both axes: a space of 516 x 1001 gives min(0.5, 1) = 0.5.
 */
#include "game/parts/popups/PopupFrameFit.h"

#include "engine/scene/Transform.h"

namespace game {

void PopupFrameFit::Arranges(Vec2 size) {
  if (!content || size.x <= 0 || size.y <= 0) return;
  const float scale = std::min(size.x / designSize.x, size.y / designSize.y);
  content->Place().SetScale({scale, scale, 1});
}

}  // namespace game
