// The part of SceneLoader that keeps one gameplay scene loaded, and handles failures of this scene.
#include <memory>
#include <utility>

#include "base/Log.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/run/controls/RepeatedTaps.h"
#include "game/run/flow/GameManager.h"
#include "game/run/flow/GameplaySceneLifecycle.h"
#include "game/run/flow/IWorldMap.h"
#include "game/run/flow/LegacyUIModifier.h"
#include "game/run/flow/LevelBreak.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/flow/VisualTransitionController.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "game/run/tower/LevelManager.h"

namespace game {
constexpr float doubleTapSeconds = 0.3f;  // a second tap on PLAY must not start the run

static bool HasLevelForReuse() {
  const Ref<LevelManager> levels = LevelManager::Instance();
  return levels && levels->TryResolveSelectedLevelForReuse();
}

// ---- questions ----

bool SceneLoader::IsInstantGameplayEntryConfigured() {
  const VTL_SceneTransitionConfig& config = Config<VTL_SceneTransitionConfig>();
  return config.instantGameplayEntry && config.preserveGameplayScene;
}
bool SceneLoader::IsInstantGameplayEntryEnabled() {
  return IsInstantGameplayEntryConfigured() && Config<KWZRemoteConfig>().SagaMapLevelGroupIndex >= 0 &&
         !WillSkipSagaMapOnStart();
}
bool SceneLoader::IsGameplayPrewarming() {
  const Ref<SceneLoader> scenes = Instance();
  // Also checks for a failure, since a load may fail after its timeout.
  return scenes && scenes->isPrewarming_ && !scenes->prewarmLoad_.HasFailed();
}

Ref<GameplaySceneLifecycle> SceneLoader::ReusableGameplayScene() const {
  if (!Config<VTL_SceneTransitionConfig>().preserveGameplayScene || IsInTower()) return nullptr;
  if (Config<KWZRemoteConfig>().SagaMapLevelGroupIndex < 0) return nullptr;
  Scene* found = nullptr;
  for (Scene* scene : Scenes::Loaded()) {
    if (scene->Name() != gamePlayScene) continue;
    if (found) return nullptr;
    found = scene;
  }
  const Ref<GameplaySceneLifecycle> lifecycle = GameplaySceneLifecycle::Find(found);
  return lifecycle && lifecycle->CanReuse() ? lifecycle : nullptr;
}

static bool IsTowerChosen() {
  const Ref<GameManager> game = GameManager::Instance();
  return game && game->isOpenTower;
}

bool SceneLoader::CanEnterGameplayInstantly() const {
  return IsInstantGameplayEntryEnabled() && ReusableGameplayScene() && HasLevelForReuse();
}
bool SceneLoader::CanReturnToMapInstantly() const {
  return IsInstantGameplayEntryEnabled() && !IsTowerChosen() && ReusableGameplayScene();
}
bool SceneLoader::SkipsMapWithoutCloud() const {
  return IsInstantGameplayEntryConfigured() && Config<KWZRemoteConfig>().SagaMap && WillSkipSagaMapOnStart() &&
         !IsInTower() && !IsTowerChosen();
}
bool SceneLoader::CanChainLevelWithoutCloud() const { return SkipsMapWithoutCloud() && ReusableGameplayScene(); }

bool SceneLoader::IsMainSceneReloadInProgress() const {
  const Ref<GameManager> game = GameManager::Instance();
  return game ? game->mainSceneReloadInProgress : reloadInProgressDuringSequentialLoad_;
}

// ---- loading the gameplay scene before the first level ----

bool SceneLoader::CanPrewarmGameplayScene() const {
  return IsInstantGameplayEntryEnabled() && LevelChoice::Type() == LevelType::NORMAL && !gameplayLoadingInProgress_;
}

Routine SceneLoader::PrewarmGameplayScene() {
  if (CanPrewarmGameplayScene()) {
    isPrewarming_ = true;
    prewarmLoad_ = Scenes::LoadBeside(gamePlayScene);
    const double deadline = Clock::RealTime() + gameplayPrewarmTimeout;
    const auto isComing = [this] { return isPrewarming_ && !prewarmLoad_.HasFailed(); };
    while (isComing() && Clock::RealTime() < deadline) co_await NextFrame();
    if (std::exchange(isPrewarming_, false)) GiveUpPrewarm();
  }
  GameplayPrewarmFinished.Raise();
}

void SceneLoader::GiveUpPrewarm() {
  const char* const reason = prewarmLoad_.HasFailed() ? "failed" : "timed out";
  LogWarning("[SceneLoader] Gameplay prewarm {}; the first Play loads cold.", reason);
  prewarmLoad_.Cancel();  // otherwise the first level would wait for this scene
  if (const Ref<Scene> scene = prewarmLoad_.Result()) Scenes::Unload(*scene);
}

void SceneLoader::CompleteGameplayPrewarm(Scene& scene) {
  if (!std::exchange(isPrewarming_, false)) return;
  try {
    const auto lifecycle = GameplaySceneLifecycle::Register(scene);
    if (lifecycle && lifecycle->CanReuse()) return lifecycle->Suspend();
  } catch (...) {
    LogException("SceneLoader");
  }
  Scenes::Unload(scene);  // only this one: another level may have been loaded since
}

// ---- into a level ----

bool SceneLoader::PrepareRetainedGameplayScene(bool instant) {
  const Ref<GameplaySceneLifecycle> lifecycle = ReusableGameplayScene();
  if (!lifecycle || !HasLevelForReuse()) return false;
  // An inactive object runs no routines, so the level would never begin.
  if (!lifecycle->Object().IsActiveInScene()) return false;
  try {
    lifecycle->Prepare(
        transition_.Only([this, lifecycle, instant] { OnRetainedSceneReady(lifecycle, instant); }),
        transition_.Only([this, instant](std::exception_ptr failure) { OnRetainedSceneFailed(failure, instant); }));
    return true;
  } catch (...) {
    LogException("SceneLoader");
    return false;
  }
}

void SceneLoader::OnRetainedSceneReady(Ref<GameplaySceneLifecycle> lifecycle, bool instant) {
  if (instant) {
    CallAfter(this, RealSeconds(doubleTapSeconds), transition_.Only([this] { RestoreMapInput(); }));
    SetVisible(false);
  }
  for (GameObject* object : lifecycle->Object().HomeScene().TopObjects()) {
    if (const auto modifier = object->FindBelow<LegacyUIModifier>()) return modifier->CompleteGameplayEntry();
  }
  CompleteGameplayEntry();
}

void SceneLoader::OnRetainedSceneFailed(std::exception_ptr failure, bool instant) {
  try {
    std::rethrow_exception(failure);
  } catch (...) {
    LogException("SceneLoader");
  }
  LoadColdGameplayScene(instant);
}

void SceneLoader::LoadColdGameplayScene(bool instant) {
  if (instant) {  // loading takes longer than an instant entry
    RestoreMapInput();
    SetVisible(false);
  }
  std::vector<Wait> unloads = CheckForMultipleGamePlayScene(false);
  if (Config<VTL_SceneTransitionConfig>().sequentialLevelReload) {
    reloadInProgressDuringSequentialLoad_ = IsMainSceneReloadInProgress();
  } else {
    unloads.clear();
  }
  StartRoutine(LoadGameplaySceneAfter(std::move(unloads)));
}

Routine SceneLoader::LoadGameplaySceneAfter(std::vector<Wait> unloads) {
  const Turn::Moment mine = transition_.Now();
  for (Wait& unload : unloads) co_await std::move(unload);
  if (!mine) co_return;
  const SceneLoad load = Scenes::LoadBeside(gamePlayScene);
  co_await load.Ended();
  if (load.HasFailed() && mine) StayOnMap();
}

std::vector<Wait> SceneLoader::CheckForMultipleGamePlayScene(bool retainGameplay) {
  std::vector<Wait> unloads;
  const std::vector<Scene*> loaded = Scenes::Loaded();
  for (Scene* scene : loaded) {
    const bool isGameplay = scene->Name() == gamePlayScene;
    if (isGameplay ? retainGameplay : scene->Name() != towerSceneName) continue;
    if (const auto lifecycle = GameplaySceneLifecycle::Find(*scene)) lifecycle->Invalidate();
    unloads.push_back(Scenes::Unload(*scene));
  }
  return unloads;
}

// ---- out of a level ----

void SceneLoader::LevelOver(bool shouldShowSagaMap, bool shouldShowWorldMap, bool shouldIgnoreUpdate,
                            std::optional<float> lostProgress) {
  if (gameplayLoadingInProgress_) return;
  if (IsInTower()) return RemoveTowerScene();  // the player is in the second mode, or still on the way there
  // Ignores a second tap that arrives when the player is already home.
  if (shouldShowSagaMap && IsInHomeView() && !IsAway()) return;
  const std::string& home = IsTowerChosen() ? towerSceneName : sagaMapScene;
  BeginPopupTransition(shouldShowSagaMap ? home : gamePlayScene);
  if (const auto taps = Get<RepeatedTaps>()) taps->ScreenLeaves();
  if (!shouldShowSagaMap) gameplayLoadingInProgress_ = true;
  const auto passedOn = std::make_shared<bool>(false);  // a subscriber may keep the callback for later
  Graphics::HoldPicture();
  VisualTransitionController::FadeOut.Raise([=, this, mine = transition_.Now()] {
    if (std::exchange(*passedOn, true) || !mine) return;
    if (shouldShowSagaMap) {
      LeaveToMap({.shouldShowWorldMap = shouldShowWorldMap,
                  .progress = lostProgress.value_or(100),
                  .shouldIgnoreUpdate = shouldIgnoreUpdate,
                  .IsFail = lostProgress.has_value()});
    } else {
      GoOnToNextLevel();
    }
  });
  if (*passedOn || passedOn.use_count() > 1) return;
  LogError("[SceneLoader] No VisualTransitionController is awake, so the level cannot be left.");
  gameplayLoadingInProgress_ = false;
  CompletePopupTransition("");
  Uncover();
}

bool SceneLoader::LeaveScreenForHome() {
  if (!screenLeadsHome || gameplayLoadingInProgress_) return false;
  LevelOver(true, false, true);
  return true;
}

void SceneLoader::LeaveToMap(const HomeReturn& how) {
  Uncover();
  if (const auto game = Expected<GameManager>()) game->mainSceneReloadInProgress = false;
  if (IsTowerChosen()) return LoadTowerScene();
  BlockMapInput();  // the player sees the level until the cloud covers it
  GoHome(isSagaMap_ ? HomeReturn{.IsFail = how.IsFail} : how);
}

// Goes home behind the cloud, if the navigation bar has one. Does not wait for a cloud that already covers the screen.
void SceneLoader::GoHome(const HomeReturn& how) {
  const Ref<NavBarManager> bar = NavBarManager::Instance();
  const bool awaitsCloud = bar && bar->useLateralAnimation && !bar->IsCovered();
  awaitsCloud ? bar->FadeToSagaMapStart(how) : FadeToSagaMapOver(how);
}

void SceneLoader::GoOnToNextLevel() {
  if (place_ != Place::Level) return EnterGameplay(false);  // the player is at home
  if (!PrepareRetainedGameplayScene(false)) LoadColdGameplayScene(false);
}

bool SceneLoader::SuspendRetainedGameplayScene() {
  const Ref<GameplaySceneLifecycle> lifecycle = ReusableGameplayScene();
  if (!lifecycle) return false;
  try {
    lifecycle->Suspend();
    return true;
  } catch (...) {
    LogException("SceneLoader");
    return false;
  }
}

void SceneLoader::ShowInWorld(const HomeReturn& how) {
  const Ref<IWorldMap> world = IWorldMap::Instance();
  if (!world || !IsWorldMapShown()) return;
  if (how.shouldIgnoreUpdate) world->LeaveLevel();
  if (how.shouldShowWorldMap) return world->ShowWorldMapView();
  const bool gainsProgress = IWorldMap::IsAtFirstLevel() ? how.IsFail : how.progress >= 0 && !how.shouldIgnoreUpdate;
  if (gainsProgress) {
    LevelBreak::Note(LevelBreak::Screen::Country);
    return world->SetMainViewProgress(how.progress);
  }
  world->TakeInForgottenWin();  // the player may have gone directly from the win to the second mode
}

void SceneLoader::ActivateHome(bool instant) {
  const bool wasInTower = IsInTower();
  const bool wasHome = &Scenes::Active() == &Object().HomeScene() && !wasInTower;
  if (wasHome) return SetVisible(true);  // the player was on the map of the world
  instantMapReturn_ = instant;
  Scenes::SetActive(Object().HomeScene());
  instantMapReturn_ = false;
  // In the second mode, the change of the active scene does not call ArriveHome.
  if (wasInTower) ArriveHome({.withBar = true});
}

void SceneLoader::FadeToSagaMapOver(const HomeReturn& how) {
  // Does nothing if the player has already gone elsewhere.
  if (gameplayLoadingInProgress_ || popupTransitionDestination_ == towerSceneName) return;
  if (WillSkipSagaMapOnStart()) return AutoLoadCurrentLevel();
  BeginPopupTransition(sagaMapScene);
  const bool mayBeInstant = CanReturnToMapInstantly();
  const bool retained = SuspendRetainedGameplayScene();
  const bool instant = mayBeInstant && retained;
  const Turn::Moment mine = transition_.Now();
  ActivateHome(instant);
  if (!mine) return;     // a subscriber has already started another change
  place_ = Place::Home;  // also if the map was already shown
  CompletePopupTransition(sagaMapScene);
  ShowInWorld(how);
  CheckForMultipleGamePlayScene(retained);
  if (const auto bar = Expected<NavBarManager>()) bar->FadeToSagaMapEnd(instant);
}

}  // namespace game
