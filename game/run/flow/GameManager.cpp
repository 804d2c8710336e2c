#include "game/run/flow/GameManager.h"

#include "base/Errors.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/GamePause.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/PlayerPrefsLong.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/analytics/Analytics.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/run/adverts/PlaneModeController.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/ball/mc.h"
#include "game/run/ballskins/BallDresser.h"
#include "game/run/ballskins/IBallShop.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/boosters/BoostersManager.h"
#include "game/run/chestroom/ChestRoomAdapter.h"
#include "game/run/chestroom/ChestRoomKey.h"
#include "game/run/chestroom/ChestRoomKeysManager.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/IWorldMap.h"
#include "game/run/flow/LevelBreak.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/hud/PreStartScreen.h"
#include "game/run/hud/UI.h"
#include "game/run/lives/ReviveManager.h"
#include "game/run/missions/MissionsManager.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/DynamicDifficulty.h"
#include "game/run/tower/EndlessGenerator.h"
#include "game/run/tower/LevelManager.h"
#include "game/save/CurrencyManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
using Keys = PlayerPrefsKeys;
constexpr const char* tryCountPrefix = "LevelTryCount_";  // followed by the type of the level, "_" and its number

static void Change(GamePhase phase) {
  if (const Ref<FSMManager> phases = Expected<FSMManager>()) phases->ChangePhase(phase, false);
}

void GameManager::OnCreated() {
  if (!SceneLoader::IsGameplayPrewarming()) sdk::MorvikTevla::OnGameInteractable();
}

void GameManager::OnStart() {
  FSMManager::onGamePhaseChanged.Add(this, &GameManager::OnPhaseChanged);
  if (const Ref<ReviveManager> revives = Expected<ReviveManager>()) {
    revives->OnReviveAdError.Add(this, &GameManager::RestartAfterBrokenVideo);
    revives->OnRestart.Add(this, &GameManager::RestartGame);
  }
  if (!SceneLoader::IsGameplayPrewarming()) Change(GamePhase::MAIN_MENU);
  WatchConnection();
}

// Pauses the run while the device has no connection.
void GameManager::WatchConnection() {
  PlaneModeController::RegisterToInGameDisconnection(
      attempt_.turn.Only([] { GamePause::Hold(GamePause::Reason::Offline); }),
      [] { GamePause::Release(GamePause::Reason::Offline); });
}

void GameManager::OnPhaseChanged(GamePhase, GamePhase phase) {
  if (attempt_.Suspended) return;
  if (phase == GamePhase::MAIN_MENU) StartRoutine(IntroduceShop());
  if (phase == GamePhase::GAME) {
    finished = false;
    onLevelStart.Raise();
  }
  if (phase != GamePhase::SUCCESS && phase != GamePhase::FAILURE) return;
  finished = true;
  if (const Ref<BoostersManager> boosters = Expected<BoostersManager>()) boosters->CloseBoosterMobView();
}

bool GameManager::IsShopLevel() {
  constexpr auto shop = LevelBreak::Screen::BallShop;
  const int level = Base::currentLevel(), waited = level - Config<GeneralConfig>().ShopIntroductionLevel;
  if (waited < 0 || waited > LevelBreak::LongestWait(shop)) return false;
  if (!LevelBreak::HasRoomFor(shop, waited)) levelWithoutShop_ = level;
  return level != levelWithoutShop_;
}

// Opens the shop once, at a certain level, for players who have never opened it and can buy something.
Routine GameManager::IntroduceShop() {
  const Turn::Moment mine = attempt_.turn.Now();
  co_await NextFrame();
  const Ref<IBallShop> shop = IBallShop::Instance();
  if (!mine || playClicked || !shop || !IsShopLevel()) co_return;
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  // The player has come for a screen only; the shop opens when the player comes to play.
  if (scenes && scenes->IsForScreenOnly()) co_return;
  if (!shop->AwaitsFirstVisit()) co_return;
  LevelBreak::Note(LevelBreak::Screen::BallShop);
  shop->OpenSkinShop(ETrackingEventActionFrom::MAINVIEW);
}

// ---- the start of an attempt ----

void GameManager::OnPlayClicked() {
  const Ref<UI> ui = UI::Instance();
  if (ui && ui->IsPreStartScreenAvailable() && ui->preStartScreen->IsSliderChanging()) return;
  if (attempt_.Suspended || levelPreparing || playClicked) return;
  PlaneModeController::TryStartGame([this, generation = attempt_.Generation] { StartAttempt(generation); });
}

void GameManager::StartAttempt(int generation) {
  // An endless run becomes active only after this call, so ask what the player has selected.
  const int analyticsLevel = EndlessGenerator::IsSelected() ? -1 : Base::analyticsLevel();
  if (!attempt_.TryStart(generation, Base::levelNumber(), analyticsLevel)) return;
  AttemptTryCount = IncrementTryCount(attempt_.LevelNumber);
  if (const Ref<NavBarManager> bar = Expected<NavBarManager>()) bar->HideNavBar();
  playClicked = true;
  LevelBreak::End();
  analyticsDict = DescribeStart();
  attempt_.CaptureStartProperties(analyticsDict);
  sdk::MorvikTevla::OnGameStarted(Format("{}", attempt_.AnalyticsLevel), analyticsDict);
  Change(GamePhase::GAME);
  if (const Ref<mc> ball = Expected<mc>()) ball->isGameStarted = true;
  if (const auto analytics = Expected<VortelAnalyticsManager>()) ++analytics->levelsStarted;
}

sdk::Properties GameManager::DescribeStart() const {
  const LevelType type = LevelManager::CurrentType();
  sdk::Properties properties = {{"level_type", NameOf(type)}};
  if (!LevelManager::IsOnPath()) {
    properties["ExoticLevelNumber"] = LevelManager::Instance()->exoticLevelNumber + 1;
  }
  properties["coin_balance"] = CurrencyManager::GetCurrency();
  properties["SkinName"] = Preferences::GetText(Keys::VORTEL_SKIN_CURRENT, "ball");
  properties["StartingSkinId"] = BallDresser::StartingSkinId();
  properties["automatic_equip"] = Preferences::GetText(Keys::VORTEL_SKIN_AUTO_EQUIPED, "True");
  properties["diorama_id"] = PlayerInfo::Instance().currentTowerLevel;
  properties["is_endless"] = EndlessGenerator::IsAvailable();
  if (const auto difficulty = DynamicDifficulty::AnalyticsValue()) properties["dd"] = *difficulty;
  return properties;
}

int GameManager::IncrementTryCount(int level) {
  if (EndlessGenerator::IsAvailable()) return 0;  // not IsActive: an endless run becomes active only after this call
  const std::string key = Format("{}{}_{}", tryCountPrefix, NameOf(LevelManager::CurrentType()), level);
  const int count = Preferences::GetInt(key, 0) + 1;
  Preferences::Set(key, count);
  return count;
}

// ---- the result of an attempt ----

// Removes the key for the chest room if the player has not taken it.
static void RemoveChestRoomKey() {
  try {
    const Ref<ChestRoomKey> key = ChestRoomAdapter::IsInAB() ? First<ChestRoomKey>() : nullptr;
    if (key) key->Object().Destroy();
  } catch (...) {
    LogWarning("[GameManager] No key found => {}", base::Describe(std::current_exception()));
  }
}

void GameManager::LevelWon() {
  if (attempt_.Suspended || !attempt_.Started || level_.isWonDelivered) return;
  level_.isWonDelivered = true;
  if (LevelChoice::IsExotic()) LevelChoice::Finish();
  onLevelWon.Raise();
  RemoveChestRoomKey();
  if (LevelChoice::Type() != LevelType::MISSION) return;
  const Ref<MissionsManager> missions = MissionsManager::Instance();
  if (Config<KWZMissionConfig>().Mission && missions && missions->featureActivated) {
    missions->SetCurrentMissionCompleted();
  }
  LevelChoice::Finish();
}

void GameManager::LevelFailed() {
  if (attempt_.Suspended || !attempt_.Started || level_.isFailureDelivered) return;
  level_.isFailureDelivered = true;
  onLevelFail.Raise();
}

void GameManager::ResumeAfterRevive() {
  if (HasActiveAttempt()) level_.isFailureDelivered = finished = false;
}

void GameManager::CurrencyTransactionEvent(double coins, TransactionPlacementID placement) {
  CurrencyTransactionEvent(coins, sdk::ItemType::soft_currency, placement, "", MoneyTransactionType::GAMEPLAY);
}
void GameManager::CurrencyTransactionEvent(double coins, sdk::ItemType currencyType, TransactionPlacementID placement,
                                           const std::string& subPlacement, MoneyTransactionType type) {
  Analytics::ItemTransactionEvent({.currencyType = currencyType,
                                   .amount = coins,
                                   .playLevel = Base::currentLevel(),
                                   .balance = static_cast<double>(CurrencyManager::GetCurrency()),
                                   .placement = placement,
                                   .subPlacement = subPlacement,
                                   .additionalInfo = Analytics::RoundContext(),
                                   .type = type});
}

std::string GameManager::LevelText() const {
  return std::to_string(attempt_.Started ? attempt_.LevelNumber : Base::levelNumber());
}

void GameManager::TrackLevel(const std::string& name) const {
  const std::string category = NameOf(ETrackingEventCategory::GAMEPLAY);
  VortelAnalyticsManager::Track(name,
                                {{"event_category", category}, {"event_name", name}, {"LevelNumber", LevelText()}});
}

void GameManager::TrackSessionStart() const {
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  const Ref<mc> ball = mc::Instance();
  VortelAnalyticsManager::Track(
      "SessionStart", {{"event_category", NameOf(ETrackingEventCategory::SCREENVIEW)},
                       {"event_name", "MainMenuView"},
                       {"CurrentCurrencyAmount", CurrencyManager::GetCurrency()},
                       {"ShopHasNotification", skins && skins->HasUnlockedNewSkin()},
                       {"LevelNumber", LevelText()},
                       {"bestScore", ball ? ball->BestScore() : PlayerPrefsLong::Get(Keys::VORTEL_BEST_SCORE, 0)}});
}

// ---- starting the next attempt ----

void GameManager::RestartGame() {
  if (attempt_.Suspended || !attempt_.Started || level_.isRestarting) return;
  const Ref<mc> ball = mc::Instance();
  const bool wasOffered = ball && ball->winCheck;  // after a win, the chest room was already offered
  const Ref<ChestRoomKeysManager> keys = ChestRoomKeysManager::Instance();
  if (wasOffered || !ChestRoomAdapter::IsInAB() || !keys || !keys->CanOpenChestRoom()) return BeginRestart();
  level_.isRestarting = true;
  if (ball) ball->LevelFinishTracking(false);  // the player may close the game in the chest room
  keys->TryOpenChestRoom(attempt_.turn.Only([this] {
    level_.isRestarting = false;
    ManualRestartGame();  // also if the room could not open, and the player still has the keys
  }));
}

void GameManager::ManualRestartGame() {
  if (!attempt_.Suspended && attempt_.Started && !level_.isRestarting) BeginRestart();
}

// Called when the player has closed the video that should have paid for a revive.
void GameManager::RestartAfterBrokenVideo() {
  level_.hasSeenAdvert = true;
  RestartGame();
}

void GameManager::BeginRestart() {
  level_.isRestarting = true;
  const Ref<mc> ball = mc::Instance();
  const bool won = ball && ball->winCheck;
  if (!won) {
    if (ball) ball->LevelFinishTracking(false);
    RemoveChestRoomKey();  // only now: the ball may be revived after a failure and still take the key
    OnRestart.Raise();
  }
  ResetManagers();
  if (won) return ReloadOnWin();
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (level_.hasSeenAdvert || !ads || !sdk::MorvikTevla::IsInterstitialAvailable()) return ReloadScene();
  ads->ShowInterstitial(attempt_.turn.Only([this] { ReloadScene(); }), "FSOnFail");
}

void GameManager::ReloadOnWin() {
  isFromWorldLeaderboard = false;
  ReloadScene();
}

void GameManager::ResetManagers() {
  if (const Ref<mc> ball = Expected<mc>()) ball->ResetManager();
}

// The map comes after two of every five levels, and always while a country quest is played.
bool GameManager::SkipsMap() const {
  if (!Config<AfterLevelFinish>().SkipReturnToSaga) return false;
  if (const auto world = Expected<IWorldMap>(); world && world->IsQuestBeingPlayedNow()) return false;
  const int place = LevelChoice::Index() % 5;
  if (place != 0 && place != 4) return true;
  return IWorldMap::IsReached() && !IWorldMap::IsNew() && !LevelBreak::HasRoomFor(LevelBreak::Screen::Country);
}

bool GameManager::LeadsToCountry() {
  const Ref<GameManager> game = Instance();
  const Ref<FSMManager> phases = FSMManager::Instance();
  const bool isWinShown = phases && phases->CurrentPhase == GamePhase::SUCCESS;
  return game && isWinShown && IWorldMap::IsReached() && !game->SkipsMap();
}

void GameManager::ReloadScene() {
  if (attempt_.Suspended || level_.isBeingLeft) return;
  level_.isBeingLeft = true;
  if (const Ref<VortelAdsManager> ads = Expected<VortelAdsManager>()) ads->HideBanner();
  Change(GamePhase::END);
  const bool skipMap = SkipsMap();
  const auto world = IWorldMap::Instance();
  const bool isQuestDone = world && world->IsQuestCompleted();  // also if the ball fell after the quest was completed
  const bool leadsToMap = lostProgress || ((currentLevelWon || isQuestDone) && (!skipMap || isOpenMap));
  if (!leadsToMap) {
    mainSceneReloadInProgress = true;
    if (world) world->LeaveQuestIfExpired();  // a quest whose time is over is not tried again
  }
  if (const Ref<SceneLoader> scenes = Expected<SceneLoader>()) {
    scenes->LevelOver(leadsToMap, false, skipMap && !lostProgress, lostProgress);
  } else {
    LogError("[GameManager] There is no scene loader, so the level cannot be left.");
  }
}

// ---- level change within the same scene ----

void GameManager::PrepareForNewLevel() {
  attempt_.Prepare();
  LevelFlags::operator=({.levelPreparing = true});
  level_ = {};
  if (const auto revives = Expected<ReviveManager>()) {
    revives->RemainingRevives = Config<ReviveAmountsConfig>().MaxAmount;
  }
  WatchConnection();
}

void GameManager::CompleteLevelPreparation() {
  if (attempt_.Suspended || !levelPreparing) return;
  levelPreparing = false;
  Change(GamePhase::MAIN_MENU);
  sdk::MorvikTevla::OnGameInteractable();
}

void GameManager::SuspendForLevelTransition() {
  level_.isRestarting = true;
  const Ref<FSMManager> phases = FSMManager::Instance();
  if (!attempt_.Suspended && phases && phases->CurrentPhase != GamePhase::END) Change(GamePhase::END);
  attempt_.Suspend();
  levelPreparing = finished = true;
  StopRoutines();
  PlaneModeController::UnregisterFromInGameDisconnection();
  GamePause::Release(GamePause::Reason::Offline);
}

void GameManager::OnDestroyed() {
  attempt_.Suspend();
  PlaneModeController::UnregisterFromInGameDisconnection();
  GamePause::Release(GamePause::Reason::Offline);
}

}  // namespace game
