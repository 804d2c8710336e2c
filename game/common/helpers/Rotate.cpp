#include "game/common/helpers/Rotate.h"

#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"

namespace game {

void Rotate::OnFrame() {
  const Vec3 turn = eulerAngles * (speed * Clock::FrameTime());
  Place().SetLocalRotation(Place().LocalRotation() * Rotation::Euler(turn.x, turn.y, turn.z));
}

}  // namespace game
