#include "game/run/ball/PlayerPowerUpSystem.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "engine/audio/Sound.h"
#include "engine/physics/Body.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/config/BallConfigs.h"
#include "game/common/config/ModeConfigs.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/run/ball/PlatformProgressTracker.h"
#include "game/run/ball/PlayerRunTracking.h"
#include "game/run/effects/PlayerPresentation.h"
#include "game/run/missions/SingularMissionsManager.h"
#include "game/run/tower/Base.h"

namespace game {
constexpr float timedFeverSeconds = 5;
constexpr float above = 4;  // height above a ring at which the ball does not touch it yet

void PlayerPowerUpSystem::StartFever() {
  if (player_.onFever()) return;
  ++player_.PlayerRunTrackingSystem().feverCount;
  player_.onFever() = true;
  player_.feverSpinEndTime() =
      static_cast<float>(Clock::GameTime()) + Config<VTL_BallRotationRotation>().feverSpinDuration;
  SingularMissionsManager::Report("ACTIVATE_FEVER", 1);
  player_.PlayerPresentationSystem().PlayFeverStartBurst();
  player_.OnFeverStart();
}

void PlayerPowerUpSystem::Fever() {
  const bool burnt = std::exchange(player_.isInFever(), true);
  if (burnt && timedFever_.IsPlaying()) return;
  timedFever_.Stop();  // stops the timer of an earlier fever that was ended before its time
  const auto end = [this] { player_.isInFever() = false; };
  // A delayed call, which also runs while the ball is inactive.
  timedFever_ = CallAfter(player_.m_rigidbody(), Seconds(timedFeverSeconds), end);
}

void PlayerPowerUpSystem::Shield() {
  player_.isInShield() = true;
  PlayerPresentation& presentation = player_.PlayerPresentationSystem();
  presentation.Invalidate();
  presentation.ToggleFeverVisuals(true);
  presentation.PlayLocalSound(player_.shieldActivate(), true);
}

void PlayerPowerUpSystem::Boost(int stepCount, float boosterStepSize, FeverTypes boostType) {
  if (!player_.isInBoost()) boostPraiseShownAtPickup = false;
  player_.isInBoost() = true;
  pendingDisableBoost = false;
  boostStepSize = boosterStepSize;
  currentBoostType = boostType;
  boostStepCount += stepCount;
  player_.PlatformProgressTrackerSystem().SmashStart();  // after currentBoostType is set, which decides the colours
  GoOnBoosting();
  VortelAnalyticsManager::Track("BoostStarted");
}

void PlayerPowerUpSystem::GoOnBoosting() {
  if (boostRoutine_.IsRunning()) return;
  AwaitNextRing();
  boostRoutine_ = player_.StartRoutine(RunBoost());
}

Routine PlayerPowerUpSystem::RunBoost() {
  co_await NextFrame();
  double wait = 0;
  while (player_.isInBoost() && boostStepCount > 0) {
    BreakNextRing();
    // Uses real time, so that slow motion has no effect, but waits while the game is paused. In a long frame, breaks
    // only one ring.
    const float pace = boostStepSize;  // another boost may change the value during the wait
    wait += pace;
    do {
      co_await NextFrame();
      if (Clock::FrameTime() > 0) wait -= std::min(Clock::RealFrameTime(), pace);
    } while (wait > 0.001);
  }
  awaited_ = nullptr;
  if (!player_.isInBoost()) co_return;
  boostPraiseShownAtPickup = false;
  if (currentBoostType == FeverTypes::Gold) {
    pendingDisableBoost = true;  // a golden boost ends with the next contact
  } else {
    player_.isInBoost() = false;
  }
}

void PlayerPowerUpSystem::BreakNextRing() {
  awaited_ = nullptr;
  --boostStepCount;
  player_.scoreInRow() += PlatformProgressTracker::ComboStep();
  const bool praise = !Config<ComboTextRaritiesConfig>().Enabled || (boostStepCount == 0 && !boostPraiseShownAtPickup);
  const Ref<Base> tower = Base::Instance();
  const int index = player_.currentPlatformId();
  if (!tower || index < 0 || index >= static_cast<int>(tower->platforms.size())) return;
  if (const Ref<GameObject> ring = tower->platforms[static_cast<std::size_t>(index)]) {
    player_.PlatformProgressTrackerSystem().ForceDestroy(ring->Place(), false, praise);
  }
  // If no ring has broken, the next ring is the finish, on which the ball lands.
  if (player_.currentPlatformId() > index) AwaitNextRing();
}

void PlayerPowerUpSystem::AwaitNextRing() {
  awaited_ = nullptr;
  const Ref<Base> tower = Base::Instance();
  const Ref<Body> body = player_.m_rigidbody();
  if (!tower || !body) return;
  const auto isBelow = [&](const Ref<GameObject>& ring) {
    return ring && ring->IsActive() && ring->Place().Position().y < body->Place().Position().y;
  };
  const auto rings = tower->platforms | std::views::drop(std::max(player_.currentPlatformId(), 0));
  const auto next = std::ranges::find_if(rings, isBelow);
  if (next == rings.end()) return;
  awaited_ = *next;
  // The ring may break one frame late, and the ball moves only in whole physics steps.
  awaitedUntil_ = Clock::GameTime() + boostStepSize + Clock::RealFrameTime() + Clock::StepTime;
}

// Sets the speed so that the ball reaches each ring at the moment when the ring breaks. If the ball touched the ring
// earlier, the ball would bounce.
void PlayerPowerUpSystem::PhysicsStep() {
  const Ref<Body> body = player_.m_rigidbody();
  if (!awaited_ || !body || !player_.isInBoost()) return;
  const float way = awaited_->Place().Position().y + above - body->Place().Position().y;
  const float time = std::max(static_cast<float>(awaitedUntil_ - Clock::StepStart()), Clock::StepTime);
  body->SetVelocity(Vec3::Up * (way / time));
}

void PlayerPowerUpSystem::StopBoost() {
  Suspend();
  player_.isInBoost() = false;
  boostStepCount = 0;
  stopBoostSafe = true;
  boostPraiseShownAtPickup = false;
  pendingDisableBoost = true;
}

void PlayerPowerUpSystem::Suspend() {
  player_.StopRoutine(boostRoutine_);
  awaited_ = nullptr;  // from now on, only gravity moves the ball
}

// Continues the boost, even after its last ring: the boost has not ended yet.
void PlayerPowerUpSystem::Resume() {
  if (player_.isInBoost() && !pendingDisableBoost) GoOnBoosting();
}

void PlayerPowerUpSystem::ResetForNewLevel() {
  Suspend();
  timedFever_.Stop();
  BoostState::operator=({.boostStepSize = 0.15f});
}

}  // namespace game
