#include "game/run/flow/SceneLoader.h"

#include <algorithm>
#include <utility>

#include "base/Log.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Picture.h"
#include "game/common/config/FeatureManager.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/config/MapConfigs.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/Objects.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/levels/LevelScriptableObject.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/controls/RepeatedTaps.h"
#include "game/run/flow/GameManager.h"
#include "game/run/flow/GameplaySceneLifecycle.h"
#include "game/run/flow/IWorldMap.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "game/run/tower/colorSchemen.h"
#include "sdk/facade/MorvikTevla.h"
#include "sdk/facade/MorvikTevlaBehaviour.h"

namespace game {
using Keys = PlayerPrefsKeys;
constexpr float fadeSeconds = 0.3f;
constexpr float dissolveSeconds = 0.18f;

static int MaxLevel() { return Preferences::GetInt(Keys::VORTEL_CURRENT_MAX_LEVEL, 0); }

// ---- questions ----

bool SceneLoader::HasRequests() const {
  return shouldAutoOpenShop || shouldAutoOpenSettings || shouldAutoOpenChallengesTab || shouldAutoOpenLeagueTab ||
         shouldAutoOpenLeagueInfoTab;
}
bool SceneLoader::IsForScreenOnly() const {
  return screenLeadsHome || shouldAutoOpenShop || shouldAutoOpenChallengesTab || shouldAutoOpenLeagueTab ||
         shouldAutoOpenLeagueInfoTab;
}
bool SceneLoader::IsWorldMapShown() const { return !isSagaMap_ && worldMap && worldMap->IsActiveInScene(); }
bool SceneLoader::IsInHomeView() const { return isSagaMap_ && sagaMapParent && sagaMapParent->IsActiveInScene(); }

bool SceneLoader::IsWithinSkipSagaMapLevels() {
  return FeatureManager::Config().SkipSagaMapOnFirstLevels &&
         MaxLevel() < Config<VTL_SkipSagaMapOnFirstLevels>().levelCount;
}
bool SceneLoader::WillSkipSagaMapOnStart() {
  return !Config<KWZRemoteConfig>().SagaMap || FeatureManager::Config().SkipSagaMap || IsWithinSkipSagaMapLevels();
}

// ---- start ----

void SceneLoader::OnStart() {
  Scenes::SceneLoaded.Add(this, &SceneLoader::OnSceneLoaded);
  StartRoutine(Start());
}

Routine SceneLoader::Start() {
  const bool goesOn = std::exchange(*playsAtOnce, false);
  if (!goesOn) Uncover();
  ConvertOldUserToSagaMap();
  if (playSmallerNavBarButton) {
    playSmallerNavBarButton->SetPosition(playSmallerNavBarButton->Position() + Vec2{0, playButtonBottomModifier});
  }
  LogInfo("[SceneLoader] Adding NavBar from SceneLoader");
  Scenes::ActiveChanged.Add(this, &SceneLoader::CheckShouldShowSagaMap);
  co_await Scenes::LoadBeside(navBarScene).Ended();

  const bool hasSdk = sdk::MorvikTevlaBehaviour::Exists();  // false if the map was opened without the start screen
  const bool skipsMap = !Config<KWZRemoteConfig>().SagaMap || (hasSdk && WillSkipSagaMapOnStart());
  if (skipsMap || goesOn) AutoLoadCurrentLevel();
  if (goesOn && !skipsMap) Graphics::Dissolve(dissolveSeconds);
  SetVisible(false);
  if (BeginsInTower()) {
    co_await StartRoutine(BeginInTower()).Ended();
  } else {
    co_await PrewarmGameplayScene();
    if (IsInLevel()) co_return;
    SetVisible(true);
    if (const auto world = IWorldMap::Instance(); IsWorldMapShown() && world) world->TakeInForgottenWin();
  }
  sdk::MorvikTevla::OnGameInteractable();
}

void SceneLoader::ConvertOldUserToSagaMap() {
  const int level = Keys::VORTEL_CURRENT_LEVEL.Get(0);
  if (level <= MaxLevel()) return;
  Preferences::Set(Keys::VORTEL_CURRENT_MAX_LEVEL, level);
  LogInfo("[SceneLoader] Converting Old User to Saga Map level => {}", level);
  Preferences::Set(Keys::VORTEL_CURRENT_MAX_OPENNED_CHEST, level);
}

// ---- the map ----

void SceneLoader::SetMode() { isSagaMap_ = !IWorldMap::IsReached() || !worldMap; }

void SceneLoader::SetVisible(bool visible) {
  if (visible) CompletePopupTransition(sagaMapScene);
  SetMode();
  if (worldMap) worldMap->SetActive(visible && !isSagaMap_);
  if (const auto world = IWorldMap::Instance(); IsWorldMapShown() && world) world->ShowHome();
  const bool shown = visible && isSagaMap_;
  SetActiveAll(sagaMapObjects, shown);
  if (sagaMapParent) sagaMapParent->SetActive(shown);
  if (visible) {
    currentSelectedLevel = MaxLevel();
    LevelChoice::Specific = nullptr;
    // Brings the usual sky back after a boss level.
    if (const auto colours = colorSchemen::Instance()) colours->ShowSkyOf(currentSelectedLevel);
  }
  if (shown) mapAppears.Raise();
  if (!isSagaMap_) return;
  OnSagaMapActiveChanged.Raise(visible);
  if (const auto ads = Expected<VortelAdsManager>()) ads->SetSagaMapBanner(visible);
}

void SceneLoader::CheckShouldShowSagaMap(Scene& current, Scene& next) {
  if (WillSkipSagaMapOnStart()) return;
  LogInfo("[SceneLoader] CheckShouldShowSagaMap => {}:{}", current.Name(), next.Name());
  if (IsInTower()) return;
  const bool arrives = next.Name() == sagaMapScene && !IsMainSceneReloadInProgress();
  arrives ? ArriveHome({.withBar = barComesWithMap || instantMapReturn_, .instant = instantMapReturn_})
          : CheckForNavBar();
}

// Shows the home screen. Updates the progress on the map only after it is uncovered.
void SceneLoader::ArriveHome(Arrival how) {
  const Turn::Moment mine = transition_.Now();
  SetVisible(true);
  if (!mine) return;  // a subscriber has already started another change
  place_ = Place::Home;
  Uncover();
  if (const auto taps = Get<RepeatedTaps>()) taps->ScreenAppears();
  if (how.withBar) ShowMapInterface();
  if (how.instant) {
    fade_.Finish();
    BlockMapInput();
  }
  const float seconds = how.instant ? instantMapReturnRevealDelay : fadeSeconds;
  CallAfter(this, RealSeconds(seconds), transition_.Only([this, how] {
    RestoreMapInput();
    if (!how.withBar) ShowMapInterface();
    SettleMap();
  }));
}

void SceneLoader::ShowMapInterface() {
  const Ref<NavBarManager> bar = Expected<NavBarManager>();
  if (!bar) return;
  bar->ShowNavBar();
  const auto world = IWorldMap::Instance();
  const bool isOnWorld = !isSagaMap_ && world && world->IsWorldMap();
  bar->SetFocusOn(isOnWorld ? NavBarButtonType::World : NavBarButtonType::Map);
}

// Called when the map is completely visible. Shows a level that the player has reached since the last visit.
void SceneLoader::SettleMap() {
  if (isSagaMap_) mapSettles.Raise();
  sagaMapShowed.Raise();
}

// The navigation bar should not be the active scene: activates the map instead, which calls CheckShouldShowSagaMap.
void SceneLoader::CheckForNavBar() {
  const Ref<GameManager> game = GameManager::Instance();
  if (!game || game->mainSceneReloadInProgress || Scenes::Active().Name() != navBarScene) return;
  LogInfo("[SceneLoader] NavBar should never be the Active Scene");
  if (!Config<VortelMasterConfig>().IsMasterEnabled) Scenes::SetActive(Object().HomeScene());
}

// ---- choosing a level ----

void SceneLoader::SelectedBonusLevel() { LevelChoice::Select(LevelType::ASRM); }
void SceneLoader::SelectedBossLevel() { LevelChoice::Select(LevelType::BOSS); }
void SceneLoader::UnSelectBonusLevel() {
  LevelChoice::Select(LevelType::NORMAL);
  if (const auto bar = NavBarManager::Instance()) bar->HideRVIcon();
  Show(playIconSmallerNavBar, true);
  Show(playWithRVIconSmallerNavBar, false);
}

void SceneLoader::AutoLoadCurrentLevel() {
  currentSelectedLevel = MaxLevel();
  LoadSelectedLevel();
}

void SceneLoader::GoOnFromHome() {
  const auto popups = PopupManager::Instance();
  const bool isBusy = IsAway() || (popups && !popups->ActivePopups().empty());
  if ((IsInHomeView() || IsWorldMapShown()) && !isBusy) AutoLoadCurrentLevel();
}

void SceneLoader::AutoLoadLevelOnStart() {
  if (Preferences::GetInt(Keys::SAGAMAP_SKIP_NEXT_AUTOSTART, 0) == 1) {
    return Preferences::Set(Keys::SAGAMAP_SKIP_NEXT_AUTOSTART, 0);
  }
  if (fadeOut) {
    TweenFade(1, 0);
  } else {
    Graphics::HoldPicture();
  }
  LoadGameScene(MaxLevel(), false);
}

const LevelScriptableObject* SceneLoader::SpecificLevelObject() const { return LevelChoice::Specific; }
void SceneLoader::SetSpecificLevelObject(const LevelScriptableObject* level) { LevelChoice::Specific = level; }

void SceneLoader::LoadLevelSpecific(const LevelScriptableObject& level) {
  currentSelectedLevel = 0;
  const bool isExotic = level.LevelType == LevelType::ASRM || level.LevelType == LevelType::BOSS;
  LevelChoice::Select(isExotic ? level.LevelType : LevelType::NORMAL);
  if (isExotic) LevelChoice::SetNumber(level.LevelType, 0);
  LevelChoice::Specific = &level;
  LoadSelectedLevel();
}

void SceneLoader::LoadSelectedLevel() {
  Show(playWithRVButton, false);
  Show(playIconSmallerNavBar, true);
  Show(playWithRVIconSmallerNavBar, false);
  if (gameplayLoadingInProgress_) return;
  const bool opensScreen = HasRequests();  // the screen opens over an ordinary level
  const bool hasMap = Config<KWZRemoteConfig>().SagaMap && !FeatureManager::Config().SkipSagaMap;
  const Ref<NavBarManager> bar = NavBarManager::Instance();
  if (bar && LevelChoice::Selected() != LevelType::NORMAL) bar->HideRVIcon();
  if (opensScreen) LevelChoice::Select(LevelType::NORMAL);
  if (opensScreen || !hasMap) currentSelectedLevel = MaxLevel();
  LevelChoice::Confirm(!opensScreen && !LevelChoice::Specific && currentSelectedLevel == MaxLevel());
  VortelAnalyticsManager::Track("SagaMapPlayClick", {{"SagaMapLevelNumber", currentSelectedLevel + 1},
                                                     {"SagaMapProgress", Keys::VORTEL_CURRENT_LEVEL.Get(0) + 1}});
  OnLoadLevel.Raise();
  LoadGameScene(currentSelectedLevel, skipLegacyMenu);
}

// ---- into the level ----

void SceneLoader::LoadGameScene(int levelIndex, bool skippingLegacyMenu) {
  if (gameplayLoadingInProgress_) return;
  BeginPopupTransition(gamePlayScene);
  if (const auto taps = Get<RepeatedTaps>()) taps->ScreenLeaves();
  gameplayLoadingInProgress_ = true;
  Keys::VORTEL_CURRENT_LEVEL.Set(levelIndex);
  // Answers the offer of this level, even if the player has pressed PLAY before seeing the offer.
  if (LevelChoice::IsExotic() && levelIndex == MaxLevel()) LevelChoice::AnswerOffer();
  shouldSkipLegacyMainMenu = skippingLegacyMenu;
  sagaMapHided.Raise();

  if (!CanEnterGameplayInstantly()) return EnterBehindCover();
  if (const auto bar = Expected<NavBarManager>()) bar->currentCloudXPos = -1;
  BlockMapInput();
  EnterGameplay(true);
}

// Covers the screen with a cloud, the fade or the last picture until the level is ready.
void SceneLoader::EnterBehindCover() {
  const Ref<NavBarManager> bar = NavBarManager::Instance();
  const bool hasCloud = bar && bar->useLateralAnimation;
  const bool parksCloud = hasCloud && SkipsMapWithoutCloud() && bar->currentCloudXPos != 0;
  if (parksCloud) {
    bar->ParkCloudForGameplay();
  } else if (hasCloud) {
    bar->FadeToPlayStart();
  } else if (bar) {
    bar->currentCloudXPos = -1;
  }
  const bool isCovered = IsLoadingScreenShown();
  const bool holdsPicture = (!hasCloud || parksCloud) && !isCovered && !(bar && bar->skipDefaultTransition);
  const bool darkens = holdsPicture && !hasCloud;
  const bool comesFirst = !Config<KWZRemoteConfig>().SagaMap && std::exchange(isFirstTimeLoading_, false);
  const bool fades = !isCovered && !comesFirst;  // false if the player would not see the fade
  TweenFade(darkens ? 1 : 0, fades ? fadeSeconds : 0, transition_.Only([this, holdsPicture] {
    if (holdsPicture && !fadeOut) Graphics::HoldPicture();
    EnterGameplay(false);
  }));
}

void SceneLoader::EnterGameplay(bool instant) {
  place_ = Place::Level;
  if (!instant) SetVisible(false);
  if (!PrepareRetainedGameplayScene(instant)) LoadColdGameplayScene(instant);
}

void SceneLoader::CompleteGameplayEntry() {
  EndGameplayLoading();
  CompletePopupTransition(gamePlayScene);
  if (const auto taps = Get<RepeatedTaps>()) taps->ScreenAppears();
  Uncover();
}

// ---- the second mode ----

// The game also starts in the second mode if its tutorial is unfinished.
bool SceneLoader::BeginsInTower() const {
  const VortelMasterConfig& config = Config<VortelMasterConfig>();
  const PlayerInfo& player = PlayerInfo::Instance();
  const auto isUnderWay = [](const std::string& lesson) { return !lesson.empty() && lesson != "DONE"; };
  if (gameplayLoadingInProgress_ || !config.IsMasterEnabled) return false;
  if (isUnderWay(player.attackTutorial) || isUnderWay(player.stealTutorial)) return true;
  return config.IsMasterDefault && Preferences::GetInt(Keys::MASTER_POPUP_SHOWED) == 1 &&
         MaxLevel() >= config.masterUnlockLevel;
}

// Plays the sound and the vibration of an entry into the second mode.
static void GreetInTower() {
  HapticController::Play(HapticPreset::Medium, HapticPreset::Light);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Play);
}

void SceneLoader::LeaveForTower() {
  BeginPopupTransition(towerSceneName);
  place_ = Place::Tower;
  Show(playWithRVButton, false);
  Show(playWithRVIconSmallerNavBar, false);
  sagaMapHided.Raise();
}

void SceneLoader::LoadTowerScene() {
  if (IsInTower() || gameplayLoadingInProgress_) return;
  LeaveForTower();
  Preferences::Set(Keys::MASTER_POPUP_SHOWED, 1);  // the player no longer needs the popup that introduces the mode
  GreetInTower();
  const Ref<NavBarManager> bar = NavBarManager::Instance();
  if (bar) {
    bar->FadeToTowerStart();
    bar->HideNavBar();
  }
  TweenFade(0, fadeSeconds, transition_.Only([this] { StartRoutine(EnterTower()); }));
}

Routine SceneLoader::EnterTower() {
  const Ref<NavBarManager> bar = NavBarManager::Instance();
  const bool isBehindCloud = bar && bar->useLateralAnimation;
  if (!isBehindCloud) Graphics::HoldPicture();
  co_await StartRoutine(PrepareTower()).Ended();
  if (!IsInTower()) co_return;
  isBehindCloud ? bar->FadeToTowerEnd() : Graphics::Dissolve(dissolveSeconds);
}

// Loads the second mode behind the loading screen, and then closes this screen.
Routine SceneLoader::BeginInTower() {
  LeaveForTower();
  if (const auto bar = Expected<NavBarManager>()) {
    bar->SetFocusOn(NavBarButtonType::Tower);
    bar->CheatHideNavBar();
    bar->ParkCloudForGameplay();
  }
  co_await StartRoutine(PrepareTower()).Ended();
  if (IsInTower()) GreetInTower();
  GameplayPrewarmFinished.Raise();
}

Routine SceneLoader::PrepareTower() {
  const Turn::Moment mine = transition_.Now();
  std::vector<Wait> unloads = CheckForMultipleGamePlayScene(false);
  for (Wait& unload : unloads) co_await std::move(unload);
  if (!mine) co_return;
  SetVisible(false);
  const SceneLoad load = Scenes::LoadBeside(towerSceneName);
  co_await load.Ended();
  if (load.HasFailed() && mine) StayOnMap();
}

void SceneLoader::RemoveTowerScene() {
  const auto isTower = [this](const Scene* scene) { return scene->Name() == towerSceneName; };
  const Ref<NavBarManager> bar = NavBarManager::Instance();
  const bool isThere = std::ranges::any_of(Scenes::Loaded(), isTower);
  // Does nothing while a change into or out of the mode is running.
  if (IsInLevel() || isThere != IsInTower() || (bar && bar->isInTransition())) return;
  BeginPopupTransition(sagaMapScene);
  isThere ? GoHome({.shouldIgnoreUpdate = true}) : ArriveHome({.withBar = true});
}

void SceneLoader::ShowNavBarForTower() {
  CallAfter(this, RealSeconds(fadeSeconds), transition_.Only([this] {
    CompletePopupTransition(towerSceneName);
    place_ = Place::Tower;
    const Ref<NavBarManager> bar = Expected<NavBarManager>();
    if (!bar) return;
    bar->ShowNavBar();
    bar->SetFocusOn(NavBarButtonType::Tower);
  }));
}

// Returns to the map, where the player can try again.
void SceneLoader::StayOnMap() {
  place_ = Place::Home;
  gameplayLoadingInProgress_ = reloadInProgressDuringSequentialLoad_ = false;
  BeginPopupTransition(sagaMapScene);
  if (const auto bar = Expected<NavBarManager>()) bar->ParkCloudOffScreen();
  // CheckShouldShowSagaMap would show the map a second time.
  Scenes::ActiveChanged.Remove(this, &SceneLoader::CheckShouldShowSagaMap);
  Scenes::SetActive(Object().HomeScene());
  Scenes::ActiveChanged.Add(this, &SceneLoader::CheckShouldShowSagaMap);
  ArriveHome({.withBar = true});
}

// ---- changes between screens ----

void SceneLoader::BeginPopupTransition(const std::string& destination) {
  transition_.Next();
  screenLeadsHome = false;
  RestoreMapInput();
  ChangeBegins.Raise();
  if (destination != gamePlayScene) GiveUpPreparedLevel();
  popupTransitionDestination_ = destination;
  if (const auto popups = Expected<PopupManager>()) popups->Suspend();
}

void SceneLoader::GiveUpPreparedLevel() {
  for (Scene* scene : Scenes::Loaded()) {
    if (scene->Name() != gamePlayScene) continue;
    const Ref<GameplaySceneLifecycle> lifecycle = GameplaySceneLifecycle::Find(*scene);
    if (!lifecycle || lifecycle->State() != LifecycleState::Preparing) continue;
    lifecycle->Suspend();
    gameplayLoadingInProgress_ = false;
  }
}

void SceneLoader::OnSceneLoaded(Scene& scene) {
  if (scene.Name() == gamePlayScene) reloadInProgressDuringSequentialLoad_ = false;
  if (scene.Name() == popupTransitionDestination_) CompletePopupTransition("");
}

void SceneLoader::CompletePopupTransition(const std::string& destination) {
  const bool otherOne = !popupTransitionDestination_.empty() && popupTransitionDestination_ != destination;
  if (!destination.empty() && otherOne) return;
  popupTransitionDestination_.clear();
  if (const auto popups = Expected<PopupManager>()) popups->Resume();
}

void SceneLoader::BlockMapInput() {
  mapInputBlocked_ = true;
  Interface::SetTakesTouches(false);
}
void SceneLoader::RestoreMapInput() {
  if (std::exchange(mapInputBlocked_, false)) Interface::SetTakesTouches(true);
}

Playback SceneLoader::TweenFade(float targetValue, float duration, std::function<void()> onComplete) {
  Sequence fade;
  if (fadeOut) {
    fadeOut->Object().SetActive(true);
    fade.Then(fadeOut->ColorTo(fadeOut->Color().WithAlpha(targetValue), duration));
  } else {
    fade.Pause(duration);
  }
  fade.Call([this, targetValue] {
    if (fadeOut && targetValue < 0.001f) fadeOut->Object().SetActive(false);
  });
  fade_.Stop();
  fade_ = fade.InRealTime().Play(this);
  if (duration <= 0) fade_.Finish();  // finishes now, since the next fade would stop it
  if (onComplete) CallAfter(this, RealSeconds(duration), std::move(onComplete));
  return fade_;
}

// Call when the new screen is complete behind the old picture.
void SceneLoader::Uncover() {
  if (fadeOut) TweenFade(0, fadeSeconds);
  if (fadeOut && !Graphics::IsDissolving()) return;  // there is no held picture to dissolve
  const Ref<NavBarManager> bar = NavBarManager::Instance();
  const bool isBehindCloud = bar && bar->useLateralAnimation && bar->currentCloudXPos == 0;
  if (!isBehindCloud && !IsLoadingScreenShown()) Graphics::Dissolve(dissolveSeconds);
}

void SceneLoader::ReloadSagaMap(bool shouldBlockSkipOnStart) {
  BeginPopupTransition(sagaMapScene);
  Scenes::ActiveChanged.Remove(this, &SceneLoader::CheckShouldShowSagaMap);
  Preferences::Set(Keys::SAGAMAP_SKIP_NEXT_AUTOSTART, shouldBlockSkipOnStart ? 1 : 0);
  StartRoutine(WatchReload(Scenes::Load(sagaMapScene)));
}

SceneLoad SceneLoader::ReloadGame(const std::string& reason) {
  BeginPopupTransition(preloadScene);
  LogInfo("[SceneLoader] Reloading Game => {}", reason);
  Scenes::ActiveChanged.Remove(this, &SceneLoader::CheckShouldShowSagaMap);
  if (!IsLoadingScreenShown()) Graphics::HoldPicture();
  const SceneLoad load = Scenes::Load(preloadScene);
  StartRoutine(WatchReload(load));
  return load;
}

// Handles a scene that could not be loaded. If the scene loads, this routine ends together with the old scene.
Routine SceneLoader::WatchReload(SceneLoad load) {
  co_await load.Ended();
  if (!load.HasFailed()) co_return;
  playsAtOnce = false;
  Scenes::ActiveChanged.Add(this, &SceneLoader::CheckShouldShowSagaMap);
  CompletePopupTransition("");
  Uncover();
}

void SceneLoader::OnQuit() {
  Scenes::ActiveChanged.Remove(this, &SceneLoader::CheckShouldShowSagaMap);  // the scenes close one after another
}

void SceneLoader::OnDestroyed() {
  RestoreMapInput();
  if (!fadeOut) return;
  fadeOut->SetColor(fadeOut->Color().WithAlpha(0));
  fadeOut->Object().SetActive(false);
}

}  // namespace game
