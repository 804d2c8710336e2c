#include "game/run/tower/EndlessTubesFollow.h"

#include <algorithm>

#include "engine/scene/Transform.h"
#include "game/run/ball/mc.h"

namespace game {

// Restores the original places, since each run begins with the trunk as it was placed.
void EndlessTubesFollow::OnEnabled() {
  for (std::size_t i = 0; i < tubes.size(); ++i) {
    if (i == places_.size()) places_.push_back(tubes[i]->LocalPosition());
    tubes[i]->SetLocalPosition(places_[i]);
  }
}

void EndlessTubesFollow::OnFrame() {
  const Ref<mc> ball = mc::Instance();
  if (!ball || tubes.empty() || !tubes.front() || !tubes.back()) return;
  const Vec3 last = tubes.back()->Position();
  if (ball->Place().Position().y > last.y + yThresholdDistance) return;
  tubes.front()->SetPosition(last + Vec3{0, yDistanceBetweenTubes, 0});
  std::rotate(tubes.begin(), tubes.begin() + 1, tubes.end());
}

}  // namespace game
