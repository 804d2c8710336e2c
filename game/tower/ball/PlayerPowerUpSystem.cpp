#include "game/tower/ball/PlayerPowerUpSystem.h"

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

void PlayerPowerUpSystem::StartFever() {
  if (player.m_OnFever()) return;
  ++player.PlayerRunTrackingSystem().feverCount;
  player.m_OnFever() = true;
  player.feverSpinEndTime() =
      static_cast<float>(Clock::GameTime()) + Config<VTL_BallRotationRotation>().feverSpinDuration;
  SingularMissionsManager::Report("ACTIVATE_FEVER", 1);
  player.PlayerPresentationSystem().PlayFeverStartBurst();
  player.OnFeverStart();
}

static Routine EndAfter(bool* state, float seconds) {
  co_await Seconds(seconds);
  *state = false;
}

void PlayerPowerUpSystem::Fever() {
  player.isInFever() = true;
  player.StartRoutine(EndAfter(&player.isInFever(), timedFeverSeconds));  // ends with the ball
}

void PlayerPowerUpSystem::Shield() {
  player.isInShield() = true;
  PlayerPresentation& presentation = player.PlayerPresentationSystem();
  presentation.presentationValid = false;
  presentation.ToggleFeverVisuals(true);
  presentation.PlayLocalSound(player.shieldActivate(), true);
}

void PlayerPowerUpSystem::Boost(int stepCount, float boosterStepSize, FeverTypes boostType) {
  if (const Ref<Base> tower = Base::Instance(); tower && tower->startPlatform && tower->startPlatform->IsActive()) {
    tower->startPlatform->SetActive(false);
  }
  if (!player.isInBoost()) m_boostPraiseShownAtPickup = false;
  player.isInBoost() = true;
  pendingDisableBoost = false;
  boostStepSize = boosterStepSize;
  currentBoostType = boostType;
  boostStepCount += stepCount;
  if (!boostRoutine.IsRunning()) boostRoutine = player.StartRoutine(RunBoost());
  if (const auto analytics = player._mVortelAnalyticsManager()) analytics->SendCustomEvent("BoostStarted");
}

Routine PlayerPowerUpSystem::RunBoost() {
  co_await NextFrame();
  while (player.isInBoost() && boostStepCount > 0) {
    BreakNextRing();
    co_await RealSeconds(boostStepSize);
  }
  if (!player.isInBoost()) co_return;
  m_boostPraiseShownAtPickup = false;
  if (currentBoostType == FeverTypes::Gold) {
    pendingDisableBoost = true;  // a golden boost lasts until the next contact
  } else {
    player.isInBoost() = false;
  }
}

void PlayerPowerUpSystem::BreakNextRing() {
  --boostStepCount;
  player.scoreInRow() += PlatformProgressTracker::ComboStep();
  const bool praise =
      !Config<ComboTextRaritiesConfig>().Enabled || (boostStepCount == 0 && !m_boostPraiseShownAtPickup);
  const Ref<Base> tower = Base::Instance();
  const int index = player.currentPlatformId();
  if (!tower || index < 0 || index >= static_cast<int>(tower->platforms.size())) return;
  if (const Ref<GameObject> ring = tower->platforms[static_cast<std::size_t>(index)]) {
    player.PlatformProgressTrackerSystem().ForceDestroy(ring->Place(), false, praise);
  }
  if (boostStepCount > 0 && player.currentPlatformId() > index) KeepUp(*tower);
}

// The ball comes to each ring when it breaks.
void PlayerPowerUpSystem::KeepUp(const Base& tower) {
  constexpr float above = 4;  // not yet touching it
  const Ref<GameObject> next = tower.platforms[static_cast<std::size_t>(player.currentPlatformId())];
  const Ref<Body> body = player.m_rigidbody();
  if (!next || !body || boostStepSize <= 0) return;
  const float way = body->Place().Position().y - next->Place().Position().y - above;
  body->SetVelocity(Vec3::Up * -(std::max(way, 0.0f) / boostStepSize));
}

void PlayerPowerUpSystem::StopBoost() {
  boostRoutine.Stop();
  player.isInBoost() = false;
  boostStepCount = 0;
  stopBoostSafe = true;
  m_boostPraiseShownAtPickup = false;
  pendingDisableBoost = true;
}

void PlayerPowerUpSystem::Suspend() { boostRoutine.Stop(); }

void PlayerPowerUpSystem::Resume() {
  if (player.isInBoost() && boostStepCount > 0 && !boostRoutine.IsRunning()) {
    boostRoutine = player.StartRoutine(RunBoost());
  }
}

void PlayerPowerUpSystem::ResetForNewLevel() {
  Suspend();
  pendingDisableBoost = false;
  currentBoostType = FeverTypes::Default;
  boostStepCount = 0;
  boostStepSize = 0.15f;
  stopBoostSafe = false;
  m_boostPraiseShownAtPickup = false;
  player.isInBoost() = player.isInFever() = player.isInShield() = player.m_OnFever() = false;
  player.feverSpinEndTime() = 0;
}

}  // namespace game
