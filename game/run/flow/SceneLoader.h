#pragma once
#include <exception>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/Event.h"
#include "base/Turn.h"
#include "engine/scene/Scene.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/levels/nextlevel/LevelChoice.h"

namespace game {
class GameplaySceneLifecycle;
class SagaMapLevelObject;
class SagaMapView;
struct LevelScriptableObject;

// How the player returns to the home screen. The fields have an effect only if the world map is the home screen.
struct HomeReturn {
  bool shouldShowWorldMap = false;  // shows the map of the world, not the player's country
  float progress = 0;               // percentage of a level that the country gains
  bool shouldIgnoreUpdate = false;  // the country gains nothing
  bool IsFail = false;              // the level was lost
};

// Changes between the map and the levels, and keeps one gameplay scene loaded for the next level. Lives in the map
// scene. Callbacks of an earlier change that arrive late do nothing.
class SceneLoader : public SingletonMB<SceneLoader> {
 public:
  // ---- set in the scene ----
  std::string sagaMapScene = "SagaMap", gamePlayScene = "MainScene", preloadScene = "Preload", navBarScene = "NavBar";
  std::string towerSceneName = "VortelTower";
  Ref<GameObject> sagaMapParent;
  Ref<GameObject> worldMap;  // replaces the saga map once the player has reached the world map
  Ref<SagaMapView> sagaMapView;
  std::vector<Ref<GameObject>> sagaMapObjects;  // shown and hidden with the map
  // The play buttons; each may be null. `playWithRVButton` is on the map, for levels that begin with a video. A smaller
  // navigation bar has one button with two icons: for levels with and without a video.
  Ref<GameObject> playWithRVButton, playIconSmallerNavBar, playWithRVIconSmallerNavBar;
  Ref<Rect> playSmallerNavBarButton;
  float playButtonBottomModifier = -225;  // added to Y of the small play button at the start
  Ref<Picture> fadeOut;                   // covers the screen during a change; if null, the last picture dissolves
  bool skipLegacyMenu = false;
  float gameplayPrewarmTimeout = 8;  // how many seconds the start waits at most for the gameplay scene
  float instantMapReturnRevealDelay = 0.3f;
  bool barComesWithMap = false;  // false: the bar appears when the map has been uncovered

  // ---- the next level ----
  int currentSelectedLevel = 0;  // index on the path; LevelChoice may replace the level
  Ref<SagaMapLevelObject> currentSelectedLevelObject;
  bool shouldSkipLegacyMainMenu = false;
  bool rvOnGameplayScene = false;  // the level begins with a video
  bool shouldAutoOpenShop = false, shouldAutoOpenSettings = false, shouldAutoOpenChallengesTab = false;
  bool shouldAutoOpenLeagueTab = false, shouldAutoOpenLeagueInfoTab = false;
  bool HasRequests() const;  // true if one of the `shouldAutoOpen` fields is set
  // True while a screen that the player opened from the home screen lies over the level. The next change of scenes
  // resets it.
  bool screenLeadsHome = false;
  bool IsForScreenOnly() const;  // true if the level is entered only to open such a screen

  // ---- events ----
  // sagaMapShowed: the map is completely visible. sagaMapHided: the player leaves it for a level or the second mode.
  Event<> sagaMapShowed, sagaMapHided;
  Event<bool> OnSagaMapActiveChanged;
  Event<> mapAppears, mapSettles;      // for SagaMapView, before OnSagaMapActiveChanged and sagaMapShowed
  inline static Event<> ChangeBegins;  // the player leaves a screen, or the game loads another scene
  Event<> OnLoadLevel;
  inline static Event<> GameplayPrewarmFinished;

  // ---- into a level ----
  void OnPlayClicked() { LoadSelectedLevel(); }
  void LoadSelectedLevel();
  void AutoLoadCurrentLevel();
  void GoOnFromHome();  // loads the current level, unless the player has left the home screen or has a popup open
  void LoadGameScene(int levelIndex, bool skippingLegacyMenu);
  void SelectedBonusLevel();
  void SelectedBossLevel();
  void UnSelectBonusLevel();
  // True if the next press of PLAY opens a bonus level.
  static bool selectedBonusLevel() { return LevelChoice::Selected() == LevelType::ASRM; }
  static bool selectedBossLevel() { return LevelChoice::Selected() == LevelType::BOSS; }

  // ---- out of a level ----
  // Leads to the map, to the world map, or directly into the next level. `lostProgress` is the percentage of a lost
  // level that the player's country gains. Without it, the country gains a whole level. With
  // `shouldIgnoreUpdate`, the country gains nothing.
  void LevelOver(bool shouldShowSagaMap, bool shouldShowWorldMap, bool shouldIgnoreUpdate,
                 std::optional<float> lostProgress = {});
  // Call when the player closes a screen that lies over the level. Returns to the home screen if the player opened the
  // screen from there. Otherwise returns false, and the player stays in the level.
  bool LeaveScreenForHome();
  void FadeToSagaMapOver(const HomeReturn& how);  // call when the cloud covers the screen
  void ReloadSagaMap(bool shouldBlockSkipOnStart);
  inline static Ref<Component> loadingScreen;  // covers the screen from the start until the first screen is ready
  static bool IsLoadingScreenShown() { return loadingScreen && loadingScreen->IsAwake(); }
  // True: the player has already pressed PLAY, so the next map leads directly into a level.
  inline static OfPlayer<bool> playsAtOnce;
  SceneLoad ReloadGame(const std::string& reason);
  void LoadTowerScene();    // enters the second mode from the map
  void RemoveTowerScene();  // returns from the second mode

  // ---- the steps of a change, for callers that lead it themselves ----
  // Suspends popups, and cancels callbacks of earlier changes. `destination` is the name of the next scene.
  void BeginPopupTransition(const std::string& destination);
  // Lets popups open again. Does nothing if `destination` is not that of the current change; "" always completes.
  void CompletePopupTransition(const std::string& destination);
  void BlockMapInput();
  void RestoreMapInput();
  void SetMode();                 // chooses the map of levels or the world map, depending on the player's progress
  void SetVisible(bool visible);  // shows or hides the home screen
  // Fades `fadeOut` to this opacity; 1 covers the screen. Calls `onComplete` even if the fade is stopped.
  Playback TweenFade(float targetValue, float duration, std::function<void()> onComplete = {});

  // ---- calls from the gameplay scene ----
  void CompleteGameplayPrewarm(Scene& scene);
  // Call when the gameplay scene is active. From then on, the player may leave it.
  void EndGameplayLoading() { gameplayLoadingInProgress_ = false; }
  void CompleteGameplayEntry();

  // ---- questions ----
  // true if the home screen is the map of levels, false if it is the world map
  bool IsSagaMap() const { return isSagaMap_; }
  bool IsInHomeView() const;
  // Also true on the way into a level.
  bool IsInLevel() const { return place_ == Place::Level || gameplayLoadingInProgress_; }
  bool IsInputBlocked() const { return mapInputBlocked_; }    // true during a change of scenes that nothing covers
  bool IsInTower() const { return place_ == Place::Tower; }   // also true on the way into the second mode
  bool IsAway() const { return IsInLevel() || IsInTower(); }  // true if the player is not at home
  bool BeginsInTower() const;                                 // true if the game would now start in the second mode
  bool IsWorldMapShown() const;
  static bool IsWithinSkipSagaMapLevels();
  bool ShouldSkipSagaMapOnFirstLevels() const { return IsWithinSkipSagaMapLevels(); }
  bool IsSagaMapAppearLevelPassed() const { return true; }
  const std::string& GetNavBarScene() const { return navBarScene; }
  static bool WillSkipSagaMapOnStart();
  static bool IsInstantGameplayEntryConfigured();
  static bool IsInstantGameplayEntryEnabled();
  static bool IsGameplayPrewarming();
  bool CanEnterGameplayInstantly() const;
  bool CanReturnToMapInstantly() const;
  bool SkipsMapWithoutCloud() const;
  bool CanChainLevelWithoutCloud() const;
  bool IsMainSceneReloadInProgress() const;
  // The loaded gameplay scene if the next level can use it, or null.
  Ref<GameplaySceneLifecycle> ReusableGameplayScene() const;

  // ---- for callers outside this game ----
  void PlayWithRVClicked() { LoadSelectedLevel(); }
  void AutoLoadLevelOnStart();
  const LevelScriptableObject* SpecificLevelObject() const;
  void SetSpecificLevelObject(const LevelScriptableObject* level);
  // The caller keeps `level` alive as long as the game runs.
  void LoadLevelSpecific(const LevelScriptableObject& level);
  void ShowNavBarForTower();

 protected:
  void OnStart() override;
  void OnQuit() override;
  void OnDestroyed() override;

 private:
  enum class Place { Home, Level, Tower };

  Routine Start();
  void ConvertOldUserToSagaMap();
  struct Arrival {
    bool withBar = true;   // false: the navigation bar comes when the map has been uncovered
    bool instant = false;  // true: no cloud and no fade have covered the screen
  };
  void ArriveHome(Arrival how);
  void CheckShouldShowSagaMap(Scene& current, Scene& next);
  void CheckForNavBar();
  void ShowMapInterface();
  void SettleMap();
  Routine WatchReload(SceneLoad load);
  void EnterBehindCover();
  void EnterGameplay(bool instant);  // instant: the map stays visible until the level is ready
  void LeaveForTower();
  Routine EnterTower();
  Routine BeginInTower();
  Routine PrepareTower();
  void StayOnMap();  // call if the next scene could not be loaded

  void GiveUpPreparedLevel();
  void OnSceneLoaded(Scene& scene);
  void Uncover();  // shows the new screen after Graphics::HoldPicture or a fade

  // The gameplay scene that is kept. These functions are in SceneLoaderGameplay.cpp.
  Routine PrewarmGameplayScene();
  void GiveUpPrewarm();
  bool CanPrewarmGameplayScene() const;
  bool PrepareRetainedGameplayScene(bool instant);
  void OnRetainedSceneReady(Ref<GameplaySceneLifecycle> lifecycle, bool instant);
  void OnRetainedSceneFailed(std::exception_ptr failure, bool instant);
  bool SuspendRetainedGameplayScene();
  void ActivateHome(bool instant);
  void LoadColdGameplayScene(bool instant);
  Routine LoadGameplaySceneAfter(std::vector<Wait> unloads);
  std::vector<Wait> CheckForMultipleGamePlayScene(bool retainGameplay);
  void LeaveToMap(const HomeReturn& how);
  void GoHome(const HomeReturn& how);
  void ShowInWorld(const HomeReturn& how);
  void GoOnToNextLevel();

  bool isSagaMap_ = true;
  bool isFirstTimeLoading_ = true;  // true until the first level begins; used only if the map is switched off
  Place place_ = Place::Home;       // where the player is; Tower also on the way there
  bool gameplayLoadingInProgress_ = false;
  bool isPrewarming_ = false;
  SceneLoad prewarmLoad_;
  bool instantMapReturn_ = false;  // true while ActivateHome returns to the map without a cloud
  bool mapInputBlocked_ = false;
  // Copy of GameManager::mainSceneReloadInProgress. Used when the old gameplay scene, with its GameManager, is already
  // unloaded, and the new one is not loaded yet.
  bool reloadInProgressDuringSequentialLoad_ = false;
  Turn transition_;
  Playback fade_;
  std::string popupTransitionDestination_;
};

}  // namespace game
