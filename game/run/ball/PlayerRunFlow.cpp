#include "game/run/ball/PlayerRunFlow.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/Body.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/config/BallConfigs.h"
#include "game/common/config/LevelEndConfigs.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/PlayerPrefsLong.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/analytics/Analytics.h"
#include "game/parts/namesandphotos/PlayerProfileCounters.h"
#include "game/parts/sound/SagaMapSoundEffectType.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/ball/BallMotor.h"
#include "game/run/ball/PlatformDestructionSystem.h"
#include "game/run/ball/PlayerPowerUpSystem.h"
#include "game/run/ball/PlayerRunTracking.h"
#include "game/run/ball/PlayerScoreSystem.h"
#include "game/run/ball/mc.h"
#include "game/run/ballskins/ChallengeManager.h"
#include "game/run/chestroom/ChestRoomAdapter.h"
#include "game/run/chestroom/ChestRoomKeysManager.h"
#include "game/run/effects/BallSquashStretch.h"
#include "game/run/effects/PlayerPresentation.h"
#include "game/run/finish/BonusEndControllerBase.h"
#include "game/run/finish/BonusEndPlatformView.h"
#include "game/run/finish/BonusEndUI.h"
#include "game/run/finish/LevelCelebrationController.h"
#include "game/run/finish/LevelEndHurry.h"
#include "game/run/finish/LevelFinishFeelEvents.h"
#include "game/run/finish/ScoreStreak.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/GameManager.h"
#include "game/run/flow/GameplaySceneLifecycle.h"
#include "game/run/flow/IWorldMap.h"
#include "game/run/flow/SurvivesLevelChange.h"
#include "game/run/hud/PlatformLeaderboard.h"
#include "game/run/hud/UI.h"
#include "game/run/missions/MissionLevelScreenManager.h"
#include "game/run/missions/MissionsManager.h"
#include "game/run/missions/SingularMissionProgressView.h"
#include "game/run/missions/SingularMissionsManager.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/DynamicDifficulty.h"
#include "game/run/tower/EndlessGenerator.h"
#include "game/run/tower/LevelManager.h"
#include "game/save/CurrencyManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
using Keys = PlayerPrefsKeys;
using Sounds = SagaMapSoundEffectType;

namespace {
constexpr float countUpSeconds = 1.5f;
constexpr Vec3 squashedBall{2.3f, 1.7f, 2.3f};
constexpr float ballScale = 2.29f;
constexpr int diveRings = 5;  // the boost after a revive breaks so many rings

bool IsAboveBest() { return PlayerPrefsLong::Get(Keys::VORTEL_BEST_SCORE, 0) < PlayerScoreSystem::Total(); }

// True if the score is a new record. A lost mission never makes one if it restores the earlier score.
bool LossMakesRecord() {
  const Ref<MissionLevelScreenManager> mission = MissionLevelScreenManager::Instance();
  const bool givesBack = LevelManager::CurrentType() == LevelType::MISSION && mission && mission->restoresScore;
  return !givesBack && IsAboveBest();
}

void StoreRecord() {
  PlayerPrefsLong::Set(Keys::VORTEL_BEST_SCORE, PlayerScoreSystem::Total());
  PlatformLeaderboard::Submit(PlayerScoreSystem::Total());
}

void StoreBestScore(bool isNewBest) {
  if (isNewBest) StoreRecord();
  ChallengeManager::ChallengePointsEarned(ChallengeType::CT_Score, Preferences::GetInt(Keys::VORTEL_BEST_SCORE), true,
                                          true);
}

void Increase(const char* key, int by = 1) { Preferences::Set(key, Preferences::GetInt(key, 0) + by); }

Ref<LevelCelebrationController> Celebrations() {
  const Ref<Base> tower = Base::Instance();
  return tower ? tower->Celebrations() : nullptr;
}

// Logs exceptions of the payoff, since the level must end in any case.
Routine PlayPayoff(LevelFinishFeelEvents::PayoffHandler payoff, std::int64_t oldScore, std::int64_t newScore,
                   int multiplier, std::function<void(std::int64_t)> setScore) {
  try {
    co_await payoff(oldScore, newScore, multiplier, std::move(setScore));
  } catch (...) {
    LogException("LevelFinishFeelEvents: the payoff threw");
  }
}
}  // namespace

PlayerRunFlow::PlayerRunFlow(IPlayerRunFlowContext& ball) : player_(ball) { ResetForNewLevel(); }

// ---- death and revive ----

void PlayerRunFlow::Fail(bool skipFS) {
  if (progress_.isLeft || progress_.stage != Stage::Running || player_.isImmortal()) return;
  progress_.stage = Stage::Dead;
  ScoreStreak::Drop();
  const Ref<GameManager> game = GameManager::Instance();
  if (game && !game->playClicked) game->OnPlayClicked();
  if (game && !game->playClicked) {  // the run has not started, since there is no connection: the player loses nothing
    progress_.stage = Stage::Running;
    return;
  }

  const KWZMissionConfig& config = Config<KWZMissionConfig>();
  const Ref<MissionsManager> missions = MissionsManager::Instance();
  // Shows the mission's own screen, unless the player has an extra life: the life would be lost with the mission.
  if (config.Mission && config.UseCustomReviveScreen && missions && missions->featureActivated &&
      LevelManager::CurrentType() == LevelType::MISSION && !FSMManager::HasLife()) {
    const Ref<MissionLevelScreenManager> screen = missions->GetMissionLevelScreenManager();
    const bool again = !config.CustomReviveScreenOncePerLevel;
    if (screen && (again || (!screen->MissionReviveDone && !player_.bonusEndLevel()))) {
      ManualDeath();
      return screen->ShowMissionRevive();
    }
  }

  if (const Ref<FSMManager> phases = player_.fsmManager()) phases->ChangePhase(GamePhase::FAILURE, false);
  if (game) game->LevelFailed();
  LevelChoice::CountLostTry();
  if (IsDead() && !progress_.isLeft) player_.StartRoutine(Die(skipFS));  // a subscriber may have revived the ball
  Increase(Keys::VORTEL_FAILS_COUNT);
}

Routine PlayerRunFlow::Die(bool skipEffects) {
  ScoreStreak::Drop();
  if (!skipEffects) ShowDeath();
  const bool isNewBest = LossMakesRecord();
  player_.ReportFailure(player_.currentPlatformId(), Base::PlatformCount() - 1, PlayerScoreSystem::Total(), isNewBest);
  sessionsCount = Preferences::GetInt(Keys::VORTEL_SESSIONS_COUNT, sessionsCount);
  StoreBestScore(isNewBest);
  co_await Seconds(0.5);
}

void PlayerRunFlow::ShowDeath() {
  player_.scoreInRow() = 0;
  player_.isActive() = false;
  if (const Ref<Body> body = player_.m_rigidbody()) body->SetKinematic(true);
  if (const Ref<Particles> splash = player_.extraSplashDeath()) splash->Play();
  player_.PlayerPresentationSystem().PlaySound(Sounds::Death, 1);
  player_.transform().SetScale(squashedBall);
  player_.BallSquashStretchSystem().PlayDeathSquash();
  if (!player_.shakesAtDeath()) return;
  player_.PlayerPresentationSystem().PlayFeverBreakShake();
  HapticController::Play(HapticPreset::Failure);
}

void PlayerRunFlow::ManualDeath() {
  if (progress_.isLeft || progress_.stage > Stage::Dead) return;
  progress_.stage = Stage::Dead;
  ScoreStreak::Drop();
  ShowDeath();
}

bool PlayerRunFlow::CanRevive() const {
  const Ref<GameManager> game = GameManager::Instance();
  return !progress_.isLeft && IsDead() && game && game->HasActiveAttempt();
}

void PlayerRunFlow::Revive() {
  if (!CanRevive()) return;
  progress_.stage = Stage::Running;
  DynamicDifficulty::TakeBackOpenLoss();
  if (const auto world = IWorldMap::Instance()) world->StoreLoss(0);
  GameManager::Instance()->ResumeAfterRevive();
  ++player_.PlayerRunTrackingSystem().reviveCount;
  player_.transform().SetScale(ballScale);
  player_.BallSquashStretchSystem().Reset();
  player_.isActive() = true;
  if (const Ref<Body> body = player_.m_rigidbody()) body->SetKinematic(false);
  if (player_.currentPlatformId() - 1 > 0) --player_.currentPlatformId();
  player_.transform().SetPosition(player_.transform().Position() + Vec3{0, 20, 0});
  const LevelType type = LevelManager::CurrentType();
  // In a mission, the ball lands on the block above the ring that killed it: a boost would dive past the gems.
  const bool dives = Config<KWZCasualUIConfig>().AddBoostOnRevive && type != LevelType::MISSION;
  if (const Ref<Base> tower = Expected<Base>()) {
    // The ball also lands on a block after the boost, since the player may not touch the screen yet after the video.
    const int landing = player_.currentPlatformId() + diveRings;
    if (dives && landing < Base::PlatformCount() - 1) tower->Revive(landing);  // never replaces the finish
    tower->Revive(player_.currentPlatformId());
  }
  if (dives) player_.PowerUps().Boost(diveRings, 0.15f, FeverTypes::Default);
  // The boost may end above deadly pieces, which no combo breaks in a boss level.
  if (type == LevelType::BOSS) player_.PowerUps().Shield();
  if (const Ref<FSMManager> phases = player_.fsmManager()) phases->ChangePhase(GamePhase::GAME, false);
}

// ---- the finish and the multipliers below it ----

void PlayerRunFlow::StartBonusEnd() {
  if (progress_.isLeft || progress_.stage != Stage::Running || !Base::Instance()) return;
  const Vec3 position = player_.transform().Position();
  // Also checks the platforms: if the configuration has switched the multipliers on during this level, they only exist
  // from the next level on.
  const bool hasBonusEnd = Base::HasMultipliers() && Base::Instance()->bonusEndPlatforms.size() > 1;
  progress_.stage = hasBonusEnd ? Stage::BelowFinish : Stage::Finishing;
  LevelFinishFeelEvents::RaiseFinishHit(player_.onFever(), position);
  SingularMissionsManager::Report("COMPLETE_LEVELS", 1);
  ScoreLastCombo();
  if (hasBonusEnd) {
    EnterBonusEnd();
  } else {
    StopAtFinish();
  }
  player_.PlayerPresentationSystem().PlaySound(Sounds::Finish, 1);
  HapticController::Play(HapticPreset::Light);
  const auto celebrations = LevelFinishFeelEvents::Enabled() ? nullptr : Celebrations();
  if (celebrations) celebrations->FinishReached(position, hasBonusEnd);
  StoreWin();  // now, since the player can no longer lose, and the phone may end the game before the win panel
}

void PlayerRunFlow::ScoreLastCombo() {
  const int combo = player_.scoreInRow();
  ScoreStreak::Award(combo);
  ScoreStreak::Bank();
  const bool shownByFeel = LevelFinishFeelEvents::AnyEnabled() && Base::HasMultipliers();
  if (LevelManager::CurrentType() == LevelType::MISSION || shownByFeel) return;
  player_.ReportScoreAward(combo);
  player_.ReportComboAward(combo, false);
}

void PlayerRunFlow::EnterBonusEnd() {
  progress_.bonusEndUIContinue = false;
  player_.scoreInRow() = 1;
  if (const Ref<FSMManager> phases = player_.fsmManager()) phases->ChangePhase(GamePhase::BONUSEND, false);
  player_.setUpvelocity() = true;
  Base::Instance()->StartBonusEnd(player_.onFever());
  if (const Ref<UI> ui = Expected<UI>()) ui->HideTopBar();
  player_.BonusEndStarted();
  LevelFinishFeelEvents::RaiseBonusStarted();
}

void PlayerRunFlow::StopAtFinish() {
  const EndPlatformBreakConfig& config = Config<EndPlatformBreakConfig>();
  const bool inFever = player_.onFever();
  player_.scoreInRow() = 1;
  if (config.IsEnabled && (config.CanBounce || config.CanBreakThrough)) {
    if (config.CanBounce || !inFever) player_.setUpvelocity() = true;
    player_.isActive() = false;
  } else {
    player_.BallMotorSystem().StopBall();
  }
  if (config.IsEnabled) Base::Instance()->BreakInitialEndPlatform(inFever);
  BeginFinish(nullptr);
}

void PlayerRunFlow::AwaitDisk() {
  progress_.ShouldBlockCollision = true;
  progress_.stage = std::max(progress_.stage, Stage::Finishing);
}

void PlayerRunFlow::ShowDiskReward() {
  if (progress_.isLeft || isLevelFinished()) return;
  if (const auto mission = SingularMissionProgressView::Instance()) mission->ShowDiskReward(true);
  player_.PlayerPresentationSystem().PlaySound(Sounds::Finish, 1);
  if (const auto celebrations = Celebrations()) celebrations->DiskRewardReached(player_.transform().Position());
  HapticController::Play(HapticPreset::Light);
}

void PlayerRunFlow::StopBonusEnd(Ref<BonusEndPlatformView> bonusEndPlatform) {
  if (progress_.isLeft || progress_.stage != Stage::BelowFinish || !bonusEndPlatform) return;
  ScoreStreak::Bank();
  player_.isActive() = false;
  if (const Ref<Body> body = player_.m_rigidbody()) body->SetKinematic(true);
  player_.BallSquashStretchSystem().Reset();

  const Ref<BonusEndUI> offer = BonusEndUI::Instance();
  const bool isLast = bonusEndPlatform->isFinishPlatform;  // there is no platform below it
  if (!Config<BonusEndContinue>().IsEnabled || isLast || progress_.bonusEndUIContinue || !offer) {
    return EndBonusEnd(bonusEndPlatform);
  }
  progress_.bonusEndUIContinue = true;
  progress_.stage = Stage::Choosing;
  const auto choice = [this, bonusEndPlatform](auto action) {
    return run_.Only([this, bonusEndPlatform, action] {
      if (progress_.stage == Stage::Choosing && bonusEndPlatform) action(bonusEndPlatform);
    });
  };
  offer->Show(choice([this](Ref<BonusEndPlatformView> platform) { ContinueBonusEnd(platform->Object()); }),
              choice([this](Ref<BonusEndPlatformView> platform) { EndBonusEnd(platform); }));
}

void PlayerRunFlow::ContinueBonusEnd(GameObject& platform) {
  progress_.stage = Stage::BelowFinish;
  player_.isActive() = true;
  if (const Ref<Body> body = player_.m_rigidbody()) body->SetKinematic(false);
  player_.setUpvelocity() = true;
  player_.StartRoutine(player_.Destruction().destroyLayerCoroutine(platform, nullptr));
}

void PlayerRunFlow::EndBonusEnd(Ref<BonusEndPlatformView> platform) {
  progress_.stage = Stage::Finishing;
  player_.bonusEndLevel() = true;
  const Ref<Body> body = player_.m_rigidbody();
  if (body && LevelFinishFeelEvents::Enabled()) {  // the ball rises, and touches nothing on its way
    player_.setUpvelocity() = false;
    body->SetKinematic(false);
    body->SetDetectsCollisions(false);
    body->SetVelocity(Vec3::Up * Config<KWGameplayTweaksConfig>().mcUpVelocity);
  }
  BeginFinish(platform);
}

// ---- from the finish to the win ----

// Runs independently of the ball's active state, since nothing else leads to the win.
void PlayerRunFlow::BeginFinish(Ref<BonusEndPlatformView> platform) {
  if (progress_.isLeft) return;
  finish_ = base::Routines::Start(FinishRun(platform), &player_.transform());
}

void PlayerRunFlow::HitFinalPlatform(BonusEndPlatformView& platform) {
  const bool feel = LevelFinishFeelEvents::Enabled();
  const Vec3 position = player_.transform().Position();
  PlayerPresentation& presentation = player_.PlayerPresentationSystem();
  if (feel) {
    presentation.PlayFeverBreakSound();
  } else {
    presentation.PlaySound(Sounds::BonusEnd, 1);
    if (const auto celebrations = Celebrations()) celebrations->BonusRewardReached(position);
  }
  LevelFinishFeelEvents::RaiseFinalHit(platform, position);
  platform.Highlight();
  if (feel) {
    HapticController::Play(HapticPreset::Medium);
  } else {
    HapticController::Play(HapticPreset::Light, HapticPreset::Medium);
  }
  if (!platform.isFinishPlatform) return;
  progress_.isPerfect = player_.PlayerRunTrackingSystem().reviveCount == 0;
  if (const Ref<BonusEndUI> ui = Expected<BonusEndUI>()) ui->ShowGoldAnim(platform.Value);
  if (const Ref<Base> tower = Expected<Base>(); tower && tower->bonusEnd) tower->bonusEnd->FullComplete();
  presentation.PlaySound(Sounds::GoldPlatform, 1);
}

Routine PlayerRunFlow::FinishRun(Ref<BonusEndPlatformView> platform) {
  const Turn::Moment mine = run_.Now();
  const bool multiplies = Base::HasMultipliers() && platform;
  ScoreStreak::Bank();
  const std::int64_t oldScore = PlayerScoreSystem::Total();
  std::int64_t newScore = oldScore;
  int multiplier = 1;

  if (multiplies) {
    multiplier = std::max(platform->Value, 1);  // the first platform has the value 0
    HitFinalPlatform(*platform);
    if (platform->isFinishPlatform) {
      co_await (LevelFinishFeelEvents::Enabled() ? LevelEndHurry::Pause(1) : Seconds(1));
      if (!mine) co_return;
    }
    mc::OnPlayerScoreMultiplayed.Raise(multiplier);
    newScore = progress_.scoreBefore + (oldScore - progress_.scoreBefore) * multiplier;
    sdk::MorvikTevla::TrackCustomEventWithContext("BonusEndCompleted",
                                                  {{"BonusEnd_Value", multiplier}, {"BonusEnd_Score", newScore}});
  }

  const auto payoff = LevelFinishFeelEvents::AnyEnabled() && platform ? LevelFinishFeelEvents::Payoff : nullptr;
  if (payoff && multiplies) {
    const auto setScore = run_.Only([](std::int64_t score) { PlayerScoreSystem::SetScore(score); });
    co_await PlayPayoff(payoff, oldScore, newScore, multiplier, setScore);
    if (!mine) co_return;
    PlayerScoreSystem::SetScore(newScore);
  } else {
    co_await Seconds(1);
    if (!mine) co_return;
    if (!payoff && Base::HasMultipliers()) co_await CountUp(oldScore, newScore);
  }
  co_await NextFrame();
  if (mine) Win(false, false);
}

Routine PlayerRunFlow::CountUp(std::int64_t from, std::int64_t to) {
  const Turn::Moment mine = run_.Now();
  for (double time = 0; time < countUpSeconds;) {
    time += Clock::FrameTime();
    const double share = std::clamp(time / countUpSeconds, 0.0, 1.0);
    PlayerScoreSystem::SetScore(from + static_cast<std::int64_t>(static_cast<double>(to - from) * share));
    HapticController::Play(HapticPreset::Light, HapticPreset::Selection);
    co_await NextFrame();
    if (!mine) co_return;
  }
}

void PlayerRunFlow::Win(bool, bool forceFromBonus) {
  if (progress_.isLeft || progress_.stage >= Stage::Winning) return;
  progress_.stage = Stage::Winning;
  progress_.ShouldBlockCollision = false;
  player_.winCheck() = true;
  ScoreStreak::Bank();
  const Turn::Moment mine = run_.Now();
  StoreWin();
  if (!mine) return;  // a subscriber has left the level
  const auto next = run_.Only([this, forceFromBonus] { OpenChestRoom(forceFromBonus); });
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (ads && sdk::MorvikTevla::IsInterstitialAvailable()) {
    ads->ShowInterstitial(next, "FSBeforeEndScreen");
  } else {
    next();
  }
}

void PlayerRunFlow::OpenChestRoom(bool forceFromBonus) {
  const Ref<ChestRoomKeysManager> keys = ChestRoomKeysManager::Instance();
  if (!keys || !ChestRoomAdapter::IsInAB()) return OnLevelFinished(forceFromBonus);
  keys->TryOpenChestRoom(run_.Only([this, forceFromBonus] { OnLevelFinished(forceFromBonus); }));
}

void PlayerRunFlow::OnLevelFinished(bool forceFromBonus) {
  if (progress_.isLeft || isLevelFinished()) return;
  progress_.stage = Stage::Won;
  player_.isActive() = false;
  if (const Ref<Body> body = player_.m_rigidbody()) body->SetKinematic(true);
  if (const Ref<FSMManager> phases = player_.fsmManager()) phases->ChangePhase(GamePhase::SUCCESS, forceFromBonus);
  player_.scoreInRow() = 0;
}

// An endless run has no finish, so its score counts at any time.
void PlayerRunFlow::KeepWhatCounts() {
  if (EndlessGenerator::IsActive() && IsAboveBest()) {
    StoreRecord();
  }
  KeepWin();
}

void PlayerRunFlow::KeepWin() {
  if (progress_.isLeft || !hasReachedFinishLine() || progress_.stage >= Stage::Winning) return;
  const Turn::Moment mine = run_.Now();
  StoreWin();
  if (mine) player_.PlayerRunTrackingSystem().LevelFinishTracking(true);
}

// False if the level was already won: a new device does not know about earlier attempts.
static bool IsFirstTry(const GameManager& game) {
  return game.AttemptTryCount == 1 && Preferences::GetInt(Keys::VORTEL_ALREADY_PLAYED_LEVEL) == 0;
}

// Call before the player sees any other screen. The first call stores the win. The call of Win also completes it.
void PlayerRunFlow::StoreWin() {
  const Ref<GameManager> game = GameManager::Instance();
  const bool isNew = !std::exchange(progress_.isWinStored, true);
  if (isNew) {
    if (game) game->currentLevelWon = true;
    PayCoins();
    AdvanceLevel();  // from here on, LevelChoice and the preferences are about the next level
    if (game && IsFirstTry(*game)) PlayerProfileCounters::AddFirstTryWin();
    Preferences::Set(Keys::VORTEL_FAILS_COUNT, 0);
    ChallengeManager::ChallengePointsEarned(ChallengeType::CT_Level, 1);
    StoreBestScore(IsAboveBest());
    GameplaySceneLifecycle::Tell(&SurvivesLevelChange::LevelWon);
  }
  if (progress_.stage == Stage::Winning) CompleteWin();
  if (isNew && game) game->LevelWon();  // last, since its subscribers may leave the level
}

// If the win was stored early, the multiplier, the missions completed by the multiplied score, and the reward of the
// wheel were unknown.
void PlayerRunFlow::CompleteWin() {
  PayCoins();
  StoreBestScore(IsAboveBest());
  player_.PlayerRunTrackingSystem().LevelFinishTracking(true);
  GameplaySceneLifecycle::Tell(&SurvivesLevelChange::WinScored);
}

void PlayerRunFlow::PayCoins() {
  const int due = player_.PlayerRunTrackingSystem().CoinsEarned() - progress_.coinsPaid;
  if (due < 1) return;
  progress_.coinsPaid += due;
  GameManager::CurrencyTransactionEvent(due, TransactionPlacementID::GAME_FINISH);
  CurrencyManager::AddCurrency(due);
}

int PlayerRunFlow::CoinsToShow() const {
  if (!progress_.isWinStored || progress_.isLeft || isLevelFinished()) return 0;
  const Ref<SingularMissionsManager> missions = SingularMissionsManager::Instance();
  return progress_.coinsPaid + (missions ? missions->WinReward() : 0);
}

void PlayerRunFlow::AdvanceLevel() {
  const int reached = Preferences::GetInt(Keys::VORTEL_CURRENT_MAX_LEVEL, 0);
  const bool isOnPath = LevelManager::IsOnPath(), isMission = LevelManager::CurrentType() == LevelType::MISSION;
  const int next = isOnPath ? Base::levelNumber() : isMission ? Base::currentLevel() : reached;
  Keys::VORTEL_CURRENT_LEVEL.Set(next);
  if (reached < next) Preferences::Set(Keys::VORTEL_CURRENT_MAX_LEVEL, next);
  const bool again = reached >= next && isOnPath;
  Preferences::Set(Keys::VORTEL_ALREADY_PLAYED_LEVEL, again ? 1 : 0);
}

void PlayerRunFlow::CloseChestRoom() { Win(false, false); }

// ---- restart and level change ----

void PlayerRunFlow::OnRestart() {
  LevelChoice::GiveUpIfHard();  // not earlier, since the player could still win the level after a revive
  progress_.isLeft = true;
  run_.Next();
  sessionsCount = Preferences::GetInt(Keys::VORTEL_SESSIONS_COUNT, sessionsCount) + 1;
  Preferences::Set(Keys::VORTEL_SESSIONS_COUNT, sessionsCount);
  ScoreStreak::Clear();
  PlayerScoreSystem::SetScore(0);
  player_.FeverCoinsCollected() = 0;
  player_.RewardCoinsCollected() = 0;
}

void PlayerRunFlow::SuspendForLevelTransition() {
  progress_.isLeft = true;
  run_.Next();
  finish_.Stop();
}

void PlayerRunFlow::ResetForNewLevel() {
  progress_ = {.isNewRecordMade = IsAboveBest(), .scoreBefore = PlayerScoreSystem::Total()};
  run_.Next();
  ScoreStreak::Clear();  // the last run may have ended during a fall
}

}  // namespace game
