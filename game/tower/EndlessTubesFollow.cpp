#include "game/tower/EndlessTubesFollow.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Transform.h"
#include "game/tower/mc.h"

namespace game {

void EndlessTubesFollow::OnFrame() {
  const Ref<mc> ball = mc::Instance();
  if (!ball || tubes.empty() || !tubes.front() || !tubes.back()) return;
  const Vec3 last = tubes.back()->Position();
  if (std::abs(ball->Place().Position().y - last.y) > yThresholdDistance) return;
  tubes.front()->SetPosition(last + Vec3{0, yDistanceBetweenTubes, 0});
  std::rotate(tubes.begin(), tubes.begin() + 1, tubes.end());
}

}  // namespace game
