/*
 * Sizes the shadow each frame by unclamped linear interpolation: at 10 units the size is 2 * max -
 * min.
 */
#include "spare/run/MainMenuShadow.h"

#include "engine/scene/Transform.h"

namespace game {

void MainMenuShadow::OnFrame() {
  if (!target) return;
  const float distance = (target->Position() - Place().Position()).Length();
  Place().SetScale(min + distance / 5 * (max - min));
}

}  // namespace game
