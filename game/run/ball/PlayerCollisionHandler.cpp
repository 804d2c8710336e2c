#include "game/run/ball/PlayerCollisionHandler.h"

#include <utility>

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/config/ModeConfigs.h"
#include "game/levels/rings/Tags.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/sound/SagaMapSoundEffectType.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/ball/BallMotor.h"
#include "game/run/ball/PlatformProgressTracker.h"
#include "game/run/ball/PlayerPowerUpSystem.h"
#include "game/run/ball/PlayerRunFlow.h"
#include "game/run/ball/PlayerRunTracking.h"
#include "game/run/ballskins/BallDresser.h"
#include "game/run/ballskins/ChallengeManager.h"
#include "game/run/effects/PlayerDecalController.h"
#include "game/run/effects/PlayerPresentation.h"
#include "game/run/finish/BonusEndPlatformView.h"
#include "game/run/finish/FinalDiskLuck.h"
#include "game/run/finish/ScoreStreak.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/lives/LifeSystemManager.h"
#include "game/run/missions/LevelEndPlatform.h"
#include "game/run/missions/SingularMissionsManager.h"
#include "game/run/pickups/CollectibleBase.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/LevelManager.h"
#include "game/run/tower/colorSchemen.h"

namespace game {
using Sounds = SagaMapSoundEffectType;
using Tracker = PlatformProgressTracker;

namespace {
constexpr int recolouringSkin = 10;
constexpr int boostSteps = 5;
constexpr float boostStepSeconds = 0.15f;

bool Has(const Collider& collider, const char* tag) { return collider.Object().Tag() == tag; }
}  // namespace

void PlayerCollisionHandler::OnContactEnter(const Contact& contact) {
  if (!contact.other) return;
  Collider& collider = *contact.other;
  player_.PlatformProgressTrackerSystem().CatchUp(collider.Place());
  if (player_.PlayerRunFlowSystem().Progress().ShouldBlockCollision) return HandleBlockedCollision(contact, collider);
  if (player_.isActive() && Has(collider, tags::BonusEnd)) return HandleBonusEndCollision(collider);
  if (Has(collider, tags::Breakable)) return HandleBreakableCollision();

  const bool boosting = player_.isInBoost() || player_.PowerUps().stopBoostSafe;
  const bool handled = boosting ? HandleBoostCollision(contact, collider) : HandleNormalCollision(contact, collider);
  if (!handled) player_.PlayerPresentationSystem().PlaySplash();
}

void PlayerCollisionHandler::HandleBlockedCollision(const Contact& contact, Collider& collider) {
  player_.setUpvelocity() = true;
  const Ref<FinalDiskLuck> disk = collider.FindAbove<FinalDiskLuck>();
  if (!disk) return;
  player_.PlayerPresentationSystem().PlaySound(Sounds::Splash, 1);
  HapticController::Play(HapticPreset::Medium, HapticPreset::Heavy);
  disk->OnBounced(contact);
}

void PlayerCollisionHandler::HandleBonusEndCollision(Collider& collider) {
  PlayerRunFlow& flow = player_.PlayerRunFlowSystem();
  if (!flow.isBonusEndStarted()) return flow.StartBonusEnd();
  if (const auto platform = collider.FindAbove<BonusEndPlatformView>()) flow.StopBonusEnd(platform);
}

void PlayerCollisionHandler::HandleBreakableCollision() {
  player_.PlayerPresentationSystem().PlaySound(Sounds::Splash, 1);
  player_.setBigBounceVelocity() = true;
}

bool PlayerCollisionHandler::HandleNormalCollision(const Contact& contact, Collider& collider) {
  const bool finished = player_.PlayerRunFlowSystem().isLevelFinished();
  if (Has(collider, tags::Fail) && !finished && !player_.ignoreObstaclesThisFrame() && HandleFail(collider))
    return true;
  if (Has(collider, tags::Magnet) && !player_.onFever()) {
    player_.BallMotorSystem().isInMagnetBehavior = true;
    magnet_ = collider;
    isHeld_ = true;
    if (const Ref<Body> body = player_.m_rigidbody()) body->SetKinematic(true);
  }
  if (Has(collider, tags::Finish) && !finished) return HandleFinish(contact, collider);
  Land(collider);
  return false;
}

bool PlayerCollisionHandler::HandleFail(Collider& collider) {
  PlayerPresentation& presentation = player_.PlayerPresentationSystem();
  if (player_.isInFever()) {
    presentation.PlayFeverBreakShake();
    presentation.PlayFeverBreakSound();
    BoostHitPlatform(collider);
    return true;
  }
  const bool isBoss = player_.bossLevel() || LevelManager::CurrentType() == LevelType::BOSS;
  if (Tracker::IsCharged(player_.scoreInRow()) && !isBoss) {
    player_.currentPlatform() = collider.Place();
    player_.scoreInRow() = Tracker::ComboStep();
    presentation.PlayFeverBreakShake();
    presentation.PlayFeverBreakSound();
    player_.PlatformProgressTrackerSystem().ForceDestroy(collider.Place().Parent(), true, true);
    return false;
  }
  if (player_.isInShield()) {
    BoostHitPlatform(collider);
    player_.isInShield() = false;
    player_.ignoreObstaclesThisFrame() = true;
    presentation.PlayShieldBreak();
    return true;
  }
  const Ref<LifeSystemManager> lives = LifeSystemManager::Instance();
  if (lives && lives->IsEnabled() && lives->HasLife()) {
    lives->UseLife(true);
    BoostHitPlatform(collider);
    presentation.PlayShieldBreak();
    return false;
  }
  // Checks that a life is left, since the ball may touch two deadly pieces at the same time.
  if (lives && lives->IsEnabled() && lives->GetLives() > 0) lives->UseLife(false);
  player_.PlayerRunFlowSystem().Fail(false);
  return false;
}

bool PlayerCollisionHandler::HandleFinish(const Contact& contact, Collider& collider) {
  PlayerRunFlow& flow = player_.PlayerRunFlowSystem();
  ScoreStreak::Bank();
  if (const Ref<FinalDiskLuck> disk = collider.FindAbove<FinalDiskLuck>()) {
    SpinDisk(*disk, contact);
    return false;
  }
  if (const Ref<LevelEndPlatform> mission = collider.FindAbove<LevelEndPlatform>()) {
    mission->OnReached();
    return false;
  }
  if (!flow.isBonusEndStarted() && !flow.IsFinishRoutinePending()) {
    flow.Win(false, false);
    return false;
  }
  if (const auto platform = collider.FindAbove<BonusEndPlatformView>()) flow.StopBonusEnd(platform);
  return true;
}

void PlayerCollisionHandler::SpinDisk(FinalDiskLuck& disk, const Contact& contact) {
  player_.setUpvelocity() = true;
  disk.SetTargetIndex();
  player_.PlayerPresentationSystem().PlaySound(Sounds::Splash, 1);
  HapticController::Play(HapticPreset::Medium, HapticPreset::Heavy);
  disk.OnBounced(contact);
  player_.isActive() = false;
  disk.OnStop = [this](const DiskLuckReward& won, DiskLuckReward::RewardType) { OnLuckDiskStop(won); };
  boundLuckDisk_ = disk;
  player_.PlayerRunFlowSystem().AwaitDisk();
}

void PlayerCollisionHandler::Land(Collider& collider) {
  const bool repeated = player_.currentPlatform() == Ref<Transform>(collider.Place());
  player_.currentPlatform() = collider.Place();
  player_.PlayerRunTrackingSystem().CheckPlatformBounceCount();
  if (!repeated && Tracker::IsCharged(player_.scoreInRow()) && player_.onFever()) {
    EndChargedFever(collider);
  } else {
    Bounce(repeated);
  }
  ScoreStreak::Bank();
}

// Ends the combo fever with a landing that breaks the ring.
void PlayerCollisionHandler::EndChargedFever(Collider& collider) {
  PlayerPresentation& presentation = player_.PlayerPresentationSystem();
  const Ref<GamePlatformView> ring = collider.FindAbove<GamePlatformView>();
  if (ring && ring->IsDestructible) {
    presentation.PlayFeverBreakShake();
    presentation.PlayFeverBreakSound();
    player_.PlatformProgressTrackerSystem().ForceDestroy(ring->Place(), true, true);
  }
  player_.setUpvelocity() = true;  // also on the last ring, which never breaks
  player_.scoreInRow() = Tracker::ComboStep();
  player_.PlatformProgressTrackerSystem().platformsInRow = 0;
  player_.ignoreObstaclesThisFrame() = true;
  EndFever();
  SingularMissionsManager::Report("FEVER_LANDINGS", 1);
  if (!player_.bounceHapticLocked()) HapticController::Play(HapticPreset::Medium, HapticPreset::Light);
  presentation.PlaySound(Sounds::Splash, 1);
}

// False while a screen covers the tower, such as the shop or the leagues, or while the level waits behind the map.
static bool IsBallSeen() {
  const Ref<PopupManager> popups = PopupManager::Instance();
  return !SceneLoader::IsGameplayPrewarming() && !(popups && popups->IsBlocking());
}

void PlayerCollisionHandler::Bounce(bool repeated) {
  if (repeated) {
    EndFever();
    player_.ignoreObstaclesThisFrame() = true;
  }
  player_.scoreInRow() = Tracker::ComboStep();
  player_.PlatformProgressTrackerSystem().platformsInRow = 0;
  LeaveSplat();
  const bool isSeen = IsBallSeen();
  if (isSeen && !player_.bounceHapticLocked()) {
    HapticController::Play(repeated ? HapticPreset::Light : HapticPreset::Medium, HapticPreset::Selection);
  }
  PlayerPresentation& presentation = player_.PlayerPresentationSystem();
  if (isSeen) presentation.PlaySound(Sounds::Splash, 1);
  presentation.RandomRotationDirection();
  player_.setUpvelocity() = true;
  presentation.DoSplashAnim();
  ChallengeManager::ChallengePointsEarned(ChallengeType::CT_BOOST_IN_ROW, 0, true);
  if (!repeated) player_.PlayerRunTrackingSystem().ResetFeverPlatformPassed();
}

void PlayerCollisionHandler::LeaveSplat() {
  if (player_.isSpotAvailable()) {
    player_.PlayerDecalControllerSystem().CheckDecals();
    player_.PlayerDecalControllerSystem().CreateDecals();
  }
  const Ref<BallDresser> skins = BallDresser::Instance();
  if (skins && skins->currentSkin == recolouringSkin && player_.colorSchemen())
    player_.colorSchemen()->SwitchSpotColor();
}

void PlayerCollisionHandler::EndFever() {
  player_.onFever() = false;
  player_.OnFeverEnd();
}

bool PlayerCollisionHandler::HandleBoostCollision(const Contact& contact, Collider& collider) {
  PlayerPowerUpSystem& powerUps = player_.PowerUps();
  PlayerRunFlow& flow = player_.PlayerRunFlowSystem();
  --player_.boostCounter();
  powerUps.stopBoostSafe = false;
  if (Has(collider, tags::Finish) && !flow.isLevelFinished()) return HandleFinish(contact, collider);

  BoostHitPlatform(collider);
  if (powerUps.pendingDisableBoost) {
    player_.isInBoost() = false;
    powerUps.pendingDisableBoost = false;
    player_.scoreInRow() = 0;
    player_.ignoreObstaclesThisFrame() = true;
  }
  return false;
}

void PlayerCollisionHandler::BoostHitPlatform(Collider& collider) {
  EndFever();
  player_.currentPlatform() = collider.Place();
  player_.scoreInRow() += Tracker::ComboStep();
  LeaveSplat();  // before the ring breaks, since only pieces without children can be divided into wedges
  HapticController::Play(HapticPreset::Medium);
  player_.PlatformProgressTrackerSystem().ForceDestroy(collider.Place().Parent(), true, true);
  PlayerPresentation& presentation = player_.PlayerPresentationSystem();
  presentation.RandomRotationDirection();
  const bool bounces = player_.boostCounter() < 1;
  if (bounces) player_.PlatformProgressTrackerSystem().platformsInRow = 0;
  (bounces ? player_.setUpvelocity() : player_.setUpvelocityDown()) = true;
  presentation.PlaySound(bounces ? Sounds::Splash : Sounds::Pass, 1);
  presentation.DoSplashAnim();
}

void PlayerCollisionHandler::OnContactExit(const Contact& contact) {
  if (contact.other == magnet_) LeaveMagnet();  // not by its tag: a magnet that broke has lost it
}

void PlayerCollisionHandler::LeaveMagnet() {
  if (!std::exchange(isHeld_, false)) return;
  player_.BallMotorSystem().isInMagnetBehavior = false;
  if (!player_.isActive()) return;  // a dead ball does not move
  if (const Ref<Body> body = player_.m_rigidbody()) body->SetKinematic(false);
}

void PlayerCollisionHandler::OnVolumeEnter(Collider& collider) {
  GameObject& object = collider.Object();
  if (Has(collider, tags::Shield)) {
    player_.PowerUps().Shield();
    object.SetActive(false);
  } else if (Has(collider, tags::Fever) && !player_.isInFever()) {
    player_.PowerUps().Fever();
    object.SetActive(false);
  } else if (Has(collider, tags::Boost)) {
    TakeBoost(collider);
  } else if (const auto found =
                 object.Layer() == Layer::Collectable ? collider.FindAbove<CollectibleBase>() : nullptr) {
    found->TryCollect();
  } else if (Has(collider, tags::Coin)) {
    TakeCoin(collider);
  } else if (Has(collider, tags::BonusEnd)) {
    player_.PlayerPresentationSystem().PlaySound(Sounds::Pass, player_.pitch());
  }
}

void PlayerCollisionHandler::TakeBoost(Collider& collider) {
  PlayerPowerUpSystem& powerUps = player_.PowerUps();
  PlayerRunTracking& tracking = player_.PlayerRunTrackingSystem();
  collider.Object().SetTag(tags::Untagged);  // counts the boost only once while the ball is inside
  player_.OnFeverStart();
  player_.onFever() = true;
  ++tracking.boostUsed;
  ChallengeManager::ChallengePointsEarned(ChallengeType::CT_BOOST_IN_ROW, 1);
  collider.Object().SetActive(false);
  powerUps.Boost(boostSteps, boostStepSeconds, FeverTypes::Default);
  if (Config<ComboTextRaritiesConfig>().Enabled && LevelManager::CurrentType() != LevelType::MISSION) {
    powerUps.boostPraiseShownAtPickup = true;
    player_.ReportComboAward(player_.scoreInRow() + powerUps.boostStepCount * Tracker::ComboStep(), false);
  }
  SingularMissionsManager::Report("USE_BOOSTERS", 1);
  tracking.ResetCurrentPlatformBounceCount();
  tracking.ResetFeverPlatformPassed();
}

// Hides the coin. It has two children: its model, and an effect that stays visible.
void PlayerCollisionHandler::TakeCoin(Collider& collider) {
  if (player_.isInFever()) ++player_.FeverCoinsCollected();
  const auto& parts = collider.Place().Children();
  if (parts.size() > 1) {
    if (const Ref<Particles> effect = parts[1]->Get<Particles>()) effect->Play();
  }
  if (!parts.empty()) parts[0]->Object().SetActive(false);
  collider.Object().SetActive(false);
}

// Pays only coins: attacks and similar rewards have no use in a level. The level is won in any case.
void PlayerCollisionHandler::OnLuckDiskStop(const DiskLuckReward& reward) {
  if (suspended_) return;
  if (reward.rewardType == DiskLuckReward::RewardType::CASH) {
    LogInfo("The luck disk gives {} coins", reward.amount);
    player_.RewardCoinsCollected() = reward.amount;
  }
  player_.PlayerRunFlowSystem().ShowDiskReward();
  diskRewardDelay_.Stop();
  diskRewardDelay_ = CallAfter(player_.m_rigidbody(), RealSeconds(2),
                               run_.Only([this] { player_.PlayerRunFlowSystem().Win(false, false); }));
}

void PlayerCollisionHandler::SuspendForLevelTransition() {
  suspended_ = true;
  isHeld_ = false;
  run_.Next();
  diskRewardDelay_.Stop();
  if (boundLuckDisk_) boundLuckDisk_->OnStop = nullptr;
  boundLuckDisk_ = nullptr;
}

}  // namespace game
