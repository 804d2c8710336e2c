#include "game/run/obstacles/PlatformCracked.h"

#include "engine/audio/Sound.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/levels/rings/GamePlatformView.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/ball/mc.h"
#include "game/run/obstacles/GroupBreakTrigger.h"
#include "game/run/obstacles/PlatformGlassReaction.h"

namespace game {

void PlatformCracked::OnContactBegin(const Contact& contact) {
  const Ref<mc> ball = contact.other ? contact.other->FindAbove<mc>() : nullptr;
  if (!ball || (ball->onFever && ball->isInBoost)) return;
  PlatformCracked& manager = platformCrackGroupManager ? *platformCrackGroupManager : *this;
  manager.BreakCrackedPart(false);
}

// Counts one hit if the ball touches two surfaces in the same landing.
void PlatformCracked::BreakCrackedPart(bool force) {
  constexpr double sameLanding = 0.1;
  if (isBroken_ || (!force && Clock::GameTime() < lastHit_ + sameLanding)) return;
  lastHit_ = Clock::GameTime();
  const Ref<Sound> sound = Get<Sound>();
  if (sound && hitCount >= 0 && static_cast<std::size_t>(hitCount) < audioClips.size()) {
    sound->PlayOnce(audioClips[static_cast<std::size_t>(hitCount)]);
  }
  HapticController::Play(HapticPreset::Medium);
  force || hitCount <= 0 ? Break() : React();
}

void PlatformCracked::React() {
  const float strength = 50 - 25 * static_cast<float>(hitCount);
  for (const Ref<Transform>& cell : movingCells) {
    if (cell) cell->TurnTo(Rotation::Euler(strength, 0, 0), 0.5f).Relative().Shake(10).Play(cell);
  }
  if (fallingParts_FX) fallingParts_FX->SetActive(true);
  --hitCount;
}

void PlatformCracked::Break() {
  isBroken_ = true;
  if (const Ref<Collider> surface = Get<Collider>()) surface->SetEnabled(false);
  for (const Ref<PlatformGlassReaction>& glass : platformGlassReaction) {
    // Breaks the glass before the ring, since it would otherwise fly away with the pieces of the ring.
    if (glass) glass->BreakGlass(false);
  }
  if (groupBreakTrigger) groupBreakTrigger->DoReaction();
  const Ref<mc> ball = mc::Instance();
  const Ref<GamePlatformView> ring = FindAbove<GamePlatformView>();
  if (ball && ring) ball->ForceDestroyVisual(ring->Object(), nullptr);
}

void PlatformCrackedReactionTrigger::OnTriggerEnter(Collider& other) {
  const Ref<mc> ball = other.FindAbove<mc>();
  if (!ball || !platformCrackedGroupManager) return;
  if (ball->onFever || ball->isInBoost) platformCrackedGroupManager->BreakCrackedPart(true);
}

}  // namespace game
