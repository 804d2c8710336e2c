#include "game/tower/LeftBehind.h"

#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/tower/ball/mc.h"

namespace game {

void LeftBehind::OnFrame() {
  constexpr float outOfReach = 8, seconds = 0.2f;
  const Ref<mc> ball = mc::Instance();
  if (!ball || ball->Place().Position().y > Place().Position().y - outOfReach) return;
  SetEnabled(false);
  Place().ScaleTo(0, seconds).Play(this);
}

}  // namespace game
