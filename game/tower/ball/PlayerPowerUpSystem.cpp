#include "game/tower/ball/PlayerPowerUpSystem.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "engine/audio/Sound.h"
#include "engine/physics/Body.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/config/BallConfigs.h"
#include "game/config/ModeConfigs.h"
#include "game/meta/saga/missions/SingularMissionsManager.h"
#include "game/presentation/PlayerPresentation.h"
#include "game/services/VortelAnalyticsManager.h"
#include "game/tower/Base.h"
#include "game/tower/ball/PlatformProgressTracker.h"
#include "game/tower/ball/PlayerRunTracking.h"

namespace game {
constexpr float timedFeverSeconds = 5;
constexpr float above = 4;  // a ring, and not yet touching it

void PlayerPowerUpSystem::StartFever() {
  if (player_._onFever()) return;
  ++player_.PlayerRunTrackingSystem().feverCount;
  player_._onFever() = true;
  player_.feverSpinEndTime() =
      static_cast<float>(Clock::GameTime()) + Config<VTL_BallRotationRotation>().feverSpinDuration;
  SingularMissionsManager::Report("ACTIVATE_FEVER", 1);
  player_.PlayerPresentationSystem().PlayFeverStartBurst();
  player_.OnFeverStart();
}

void PlayerPowerUpSystem::Fever() {
  const bool burnt = std::exchange(player_.isInFever(), true);
  if (burnt && timedFever_.IsPlaying()) return;
  timedFever_.Stop();  // of one that was put out
  const auto end = [this] { player_.isInFever() = false; };
  timedFever_ = CallAfter(player_.m_rigidbody(), Seconds(timedFeverSeconds), end);  // also while the ball is put away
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
  player_.PlatformProgressTrackerSystem().SmashStart();  // in the colours of this boost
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
    // In real time, whatever the time scale, but not behind the settings. A long frame takes no more than one ring.
    const float pace = boostStepSize;  // another boost may set its own meanwhile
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
    pendingDisableBoost = true;  // a golden boost lasts until the next contact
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
  if (player_.currentPlatformId() > index) AwaitNextRing();  // else it is the finish, on which the ball lands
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
  // It may break a frame late, and the ball moves in whole steps.
  awaitedUntil_ = Clock::GameTime() + boostStepSize + Clock::RealFrameTime() + Clock::StepTime;
}

// The ball comes to each ring when it breaks. If it touched one before, also in a long frame, it would lose its fire.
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
  awaited_ = nullptr;  // the ball falls by itself
}

// Also after the last ring: the boost has not ended yet.
void PlayerPowerUpSystem::Resume() {
  if (player_.isInBoost() && !pendingDisableBoost) GoOnBoosting();
}

void PlayerPowerUpSystem::ResetForNewLevel() {
  Suspend();
  timedFever_.Stop();
  pendingDisableBoost = false;
  currentBoostType = FeverTypes::Default;
  boostStepCount = 0;
  boostStepSize = 0.15f;
  stopBoostSafe = false;
  boostPraiseShownAtPickup = false;
  player_.isInBoost() = player_.isInFever() = player_.isInShield() = player_._onFever() = false;
  player_.feverSpinEndTime() = 0;
}

}  // namespace game
