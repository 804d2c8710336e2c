#include "game/tower/ball/PlayerPowerUpSystem.h"

#include <algorithm>
#include <utility>

#include "engine/audio/Sound.h"
#include "engine/physics/Body.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/config/BallConfigs.h"
#include "game/config/ModeConfigs.h"
#include "game/flow/VortelAnalyticsManager.h"
#include "game/meta/saga/missions/SingularMissionsManager.h"
#include "game/presentation/PlayerPresentation.h"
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

static Routine EndAfter(bool* state, double seconds) {
  co_await Seconds(seconds);
  *state = false;
}

void PlayerPowerUpSystem::Fever() {
  if (!std::exchange(player_.isInFever(), true)) timedFeverEnd_ = Clock::GameTime() + timedFeverSeconds;
  EndTimedFever();
}
void PlayerPowerUpSystem::EndTimedFever() {
  const double left = std::max(timedFeverEnd_ - Clock::GameTime(), 0.0);
  player_.StartRoutine(EndAfter(&player_.isInFever(), left));  // ends with the ball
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
  player_.PlatformProgressTrackerSystem().SmashStart();
  pendingDisableBoost = false;
  boostStepSize = boosterStepSize;
  currentBoostType = boostType;
  boostStepCount += stepCount;
  if (!boostRoutine_.IsRunning()) {
    AwaitRingBelow();
    boostRoutine_ = player_.StartRoutine(RunBoost());
  }
  if (const auto analytics = player_._mVortelAnalyticsManager()) analytics->SendCustomEvent("BoostStarted");
}

Routine PlayerPowerUpSystem::RunBoost() {
  co_await NextFrame();
  double wait = 0;
  while (player_.isInBoost() && boostStepCount > 0) {
    BreakNextRing();
    // In real time, whatever the time scale, but not behind the settings. A long frame takes no more than one ring.
    wait += boostStepSize;
    do {
      co_await NextFrame();
      if (Clock::FrameTime() > 0) wait -= std::min(Clock::RealFrameTime(), boostStepSize);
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
  const int next = player_.currentPlatformId();
  if (next <= index || next >= Base::PlatformCount()) return;
  awaited_ = tower->platforms[static_cast<std::size_t>(next)];  // on the last one the ball lands when the boost is over
  if (boostStepCount > 0) KeepUp(*tower);
}

// The ball comes to each ring when it breaks.
void PlayerPowerUpSystem::KeepUp(const Base& tower) {
  const Ref<GameObject> next = tower.platforms[static_cast<std::size_t>(player_.currentPlatformId())];
  const Ref<Body> body = player_.m_rigidbody();
  if (!next || !body || boostStepSize <= 0) return;
  const float way = body->Place().Position().y - next->Place().Position().y - above;
  const float time = boostStepSize + Clock::RealFrameTime();  // the ring may break a frame late
  body->SetVelocity(Vec3::Up * -(std::max(way, 0.0f) / time));
  player_.setUpvelocity() = false;  // a bounce that waits for the next step would throw it up instead
}

void PlayerPowerUpSystem::AwaitRingBelow() {
  awaited_ = nullptr;
  const Ref<Base> tower = Base::Instance();
  const Ref<Body> body = player_.m_rigidbody();
  const auto isBelow = [&](const Ref<GameObject>& ring) {
    return ring && ring->Place().Position().y + above < body->Place().Position().y;
  };
  if (!tower || !body) return;
  const auto ring = std::ranges::find_if(tower->platforms, isBelow);
  if (ring != tower->platforms.end()) awaited_ = *ring;
}

// In a long frame the ball would be there first, and lose its fire.
void PlayerPowerUpSystem::PhysicsStep() {
  const Ref<Body> body = player_.m_rigidbody();
  if (!awaited_ || !body || !player_.isInBoost()) return;
  const float way = body->Place().Position().y - awaited_->Place().Position().y - above;
  const float fastest = std::max(way, 0.0f) / Clock::StepTime;
  if (-body->Velocity().y > fastest) body->SetVelocity(Vec3::Up * -fastest);
}

void PlayerPowerUpSystem::StopBoost() {
  player_.StopRoutine(boostRoutine_);
  player_.isInBoost() = false;
  boostStepCount = 0;
  stopBoostSafe = true;
  boostPraiseShownAtPickup = false;
  pendingDisableBoost = true;
}

void PlayerPowerUpSystem::Suspend() { player_.StopRoutine(boostRoutine_); }

// Also after the last ring: the boost has not ended yet. What the ball waits for ends when it is put away.
void PlayerPowerUpSystem::Resume() {
  if (player_.isInFever()) EndTimedFever();
  if (player_.isInBoost() && !pendingDisableBoost && !boostRoutine_.IsRunning()) {
    boostRoutine_ = player_.StartRoutine(RunBoost());
  }
}

void PlayerPowerUpSystem::ResetForNewLevel() {
  Suspend();
  awaited_ = nullptr;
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
