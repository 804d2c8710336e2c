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
#include "game/Game.h"
#include "game/kits/SingletonMB.h"
#include "game/levels/LevelChoice.h"

namespace game {
class GameplaySceneLifecycle;
class SagaMapLevelObject;
class SagaMapView;
struct LevelScriptableObject;

// How the player returns to the home screen. The first three concern the home screen of the world map only.
struct HomeReturn {
  bool shouldShowWorldMap = false;  // the map of the world, not the player's country
  float progress = 0;               // percentage of a level that the country gains
  bool shouldIgnoreUpdate = false;  // the country gains nothing
  bool IsFail = false;              // the level was lost
};

// Leads from the map into levels and back, and keeps one gameplay scene loaded for the next level. Lives in the map
// scene. Late callbacks of an earlier move do nothing.
class SceneLoader : public SingletonMB<SceneLoader> {
 public:
  // ---- set in the scene ----
  std::string sagaMapScene = "SagaMap", gamePlayScene = "MainScene", preloadScene = "Preload", navBarScene = "NavBar";
  std::string towerSceneName = "VortelTower";
  Ref<GameObject> sagaMapParent;
  Ref<GameObject> worldMap;  // replaces the saga map once the player has reached the world map
  Ref<SagaMapView> sagaMapView;
  std::vector<Ref<GameObject>> sagaMapObjects;  // shown and hidden with the map
  // The play buttons, which may be missing: the map's own with a video, and that of a smaller navigation bar with a
  // picture for either way.
  Ref<GameObject> playWithRVButton, playIconSmallerNavBar, playWithRVIconSmallerNavBar;
  Ref<Rect> playSmallerNavBarButton;
  float playButtonBottomModifier = -225;  // applied once
  Ref<Picture> fadeOut;                   // covers the screen during a move; if null, the last picture dissolves
  bool skipLegacyMenu = false;
  float gameplayPrewarmTimeout = 8;  // seconds
  float instantMapReturnRevealDelay = 0.3f;
  bool barComesWithMap = false;  // false: the bar appears when the map has been uncovered

  // ---- what the next level is ----
  int currentSelectedLevel = 0;  // on the path; LevelChoice may replace it
  Ref<SagaMapLevelObject> currentSelectedLevelObject;
  bool shouldSkipLegacyMainMenu = false;
  bool rvOnGameplayScene = false;  // it begins with a video
  bool shouldAutoOpenShop = false, shouldAutoOpenSettings = false, shouldAutoOpenChallengesTab = false;
  bool shouldAutoOpenLeagueTab = false, shouldAutoOpenLeagueInfoTab = false;
  bool HasRequests() const;
  bool screenLeadsHome = false;  // a screen that was opened on the way lies over the level; reset by the next move
  bool IsForScreenOnly() const;  // true if the level is entered only for such a screen

  // ---- events ----
  Event<> sagaMapShowed, sagaMapHided;  // the map has settled; a level begins
  Event<bool> OnSagaMapActiveChanged;
  Event<> OnLoadLevel;
  inline static Event<> GameplayPrewarmFinished;

  // ---- into a level ----
  void OnPlayClicked() { LoadSelectedLevel(); }
  void PlayWithRVClicked() { LoadSelectedLevel(); }
  void LoadSelectedLevel();
  void AutoLoadCurrentLevel();
  void GoOnFromHome();  // the same, unless the player has opened something else on the home screen
  void AutoLoadLevelOnStart();
  const LevelScriptableObject* SpecificLevelObject() const;
  void SetSpecificLevelObject(const LevelScriptableObject* level);
  void LoadLevelSpecific(const LevelScriptableObject& level);  // lives as long as the game
  void LoadGameScene(int levelIndex, bool skippingLegacyMenu);
  void SelectedBonusLevel();
  void SelectedBossLevel();
  void UnSelectBonusLevel();
  static bool selectedBonusLevel() { return LevelChoice::Selected() == LevelType::ASRM; }  // for the next press of PLAY
  static bool selectedBossLevel() { return LevelChoice::Selected() == LevelType::BOSS; }

  // ---- out of it ----
  // To the map, to the world map, or straight into the next level. `lostProgress` is the percentage of a lost level
  // that the player's country gains; without it, the country gains a whole level.
  void LevelOver(bool shouldShowSagaMap, bool shouldShowWorldMap, bool shouldIgnoreUpdate,
                 std::optional<float> lostProgress = {});
  // Call when the player closes the screen; false if it was opened in the level, which goes on.
  bool LeaveScreenForHome();
  void FadeToSagaMapOver(const HomeReturn& how);  // call when the cloud covers the screen
  void ReloadSagaMap(bool shouldBlockSkipOnStart);
  inline static bool playsAtOnce = false;  // skips the next map: the player has pressed PLAY already
  SceneLoad ReloadGame(const std::string& reason);
  void LoadTowerScene();    // the second mode, from the map
  void RemoveTowerScene();  // back from the second mode
  void ShowNavBarForTower();

  // ---- the steps of a move, for callers that lead one themselves ----
  void BeginPopupTransition(const std::string& destination);  // holds back popups, and invalidates earlier moves
  // does nothing if `destination` is not the current one; "" always completes
  void CompletePopupTransition(const std::string& destination);
  void BlockMapInput();
  void RestoreMapInput();
  void SetMode();                 // the map of levels or the world map, depending on the player's progress
  void SetVisible(bool visible);  // the home screen
  // Fades fadeOut; 1 covers the screen. Calls back even if the fade is stopped.
  Playback TweenFade(float targetValue, float duration, std::function<void()> onComplete = {});

  // ---- the gameplay scene reports ----
  void CompleteGameplayPrewarm(Scene& scene);
  // The gameplay scene is active: the player may leave it.
  void EndGameplayLoading() { gameplayLoadingInProgress_ = false; }
  void CompleteGameplayEntry();

  // ---- questions ----
  bool IsSagaMap() const { return isSagaMap_; }  // the home screen is the map of levels, not the world
  bool IsInHomeView() const;
  bool IsInLevel() const { return place_ == Place::Level || gameplayLoadingInProgress_; }  // or on the way into one
  bool IsInputBlocked() const { return mapInputBlocked_; }    // between two screens, without a cover
  bool IsInTower() const { return place_ == Place::Tower; }   // or on the way there
  bool IsAway() const { return IsInLevel() || IsInTower(); }  // from home
  bool BeginsInTower() const;                                 // the game, when it starts now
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
  Ref<GameplaySceneLifecycle> ReusableGameplayScene() const;  // the one that is kept for the next level

 protected:
  void OnStart() override;
  void OnQuit() override;
  void OnDestroyed() override;

 private:
  enum class Place { Home, Level, Tower };
  enum class Prewarm { None, Loading, Abandoned };  // Abandoned: it comes too late, and is unloaded then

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
  void EnterGameplay(bool instant);  // instant: the map stays until the level is there
  void LeaveForTower();
  Routine EnterTower();
  Routine BeginInTower();
  Routine PrepareTower();
  void StayOnMap();  // the scene that was to come could not be loaded

  void GiveUpPreparedLevel();
  void OnSceneLoaded(Scene& scene);
  void Uncover();  // after a Graphics::HoldPicture, or from the latest picture

  // The gameplay scene that is kept, in SceneLoaderGameplay.cpp.
  Routine PrewarmGameplayScene();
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
  bool isFirstTimeLoading_ = true;  // into a level without a map
  Place place_ = Place::Home;       // of the player; Tower already on the way there
  bool gameplayLoadingInProgress_ = false;
  Prewarm prewarm_ = Prewarm::None;
  SceneLoad prewarmLoad_;
  bool instantMapReturn_ = false;  // while ActivateHome tells of it
  bool mapInputBlocked_ = false;
  bool reloadInProgressDuringSequentialLoad_ = false;  // stands in for the GameManager, which is unloaded first
  Turn transition_;
  Playback fade_;
  std::string popupTransitionDestination_;
};

}  // namespace game
