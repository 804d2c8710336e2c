#include "game/run/obstacles/GroupBreakTrigger.h"

#include <algorithm>

#include "engine/physics/Collider.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/ball/mc.h"
#include "game/run/tower/Base.h"

namespace game {

// Adds the rings of the group to the tower's list, in their order.
void GroupBreakTrigger::OnStart() {
  const Ref<Base> tower = Base::Instance();
  if (platforms.empty() || !platforms.front() || !tower) return;
  Place().SetParent(platforms.front()->Place().Parent(), Transform::Keep::World);
  auto place = std::find(tower->platforms.begin(), tower->platforms.end(), platforms.front());
  for (const Ref<GameObject>& ring : platforms) {
    if (!ring) continue;
    ring->Place().SetParent(tower->Place(), Transform::Keep::World);
    if (ring == platforms.front() || place == tower->platforms.end()) continue;
    place = tower->platforms.insert(place + 1, ring);
  }
}

void GroupBreakTrigger::OnTriggerEnter(Collider& other) {
  if (other.FindAbove<mc>()) DoReaction();
}

void GroupBreakTrigger::DoReaction() { StartRoutine(BreakAll()); }

Routine GroupBreakTrigger::BreakAll() {
  if (!Place().Children().empty()) Place().Children().front()->Object().SetActive(false);
  if (const Ref<Collider> volume = Get<Collider>()) volume->SetEnabled(false);
  const Ref<mc> ball = mc::Instance();
  const Ref<Base> tower = Base::Instance();
  if (!ball || !tower) co_return;
  HapticController::Play(HapticPreset::Medium, HapticPreset::Light);
  ball->scoreInRow += static_cast<int>(platforms.size()) * (Base::levelNumber());
  ball->StartFever();
  for (std::size_t i = 0; i < platforms.size(); ++i) {  // not a range-based loop: callbacks may change the list
    const Ref<GameObject> ring = platforms[i];
    if (!ring) continue;
    // Does not move the ball's ring index back. Rings that are not in the tower's list also break.
    const auto place = std::find(tower->platforms.begin(), tower->platforms.end(), ring);
    const int index = place == tower->platforms.end() ? 0 : static_cast<int>(place - tower->platforms.begin());
    ball->currentPlatformId = std::max(ball->currentPlatformId, index);
    StartRoutine(ball->destroyLayerCoroutine(ring, nullptr));
    HapticController::Play(HapticPreset::Medium, HapticPreset::Light);
    co_await Seconds(delay);
  }
}

}  // namespace game
