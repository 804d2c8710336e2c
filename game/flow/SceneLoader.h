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

// Leads from the map into levels and back, and keeps one gameplay scene loaded for the next level. Lives in the map
// scene. What comes late from an earlier move does nothing.
class SceneLoader : public SingletonMB<SceneLoader> {
 public:
  // ---- placed by the author ----
  std::string sagaMapScene = "SagaMap", gamePlayScene = "MainScene", preloadScene = "Preload", navBarScene = "NavBar";
  std::string towerSceneName = "VortelTower";
  Ref<GameObject> sagaMapParent;
  Ref<GameObject> worldMap;  // in its place for players who have come that far
  Ref<SagaMapView> sagaMapView;
  std::vector<Ref<GameObject>> sagaMapObjects;  // come and go with the map
  // The play buttons, which may be missing: the map's own with a video, and that of a smaller navigation bar with a
  // picture for either way.
  Ref<GameObject> playWithRVButton, playIconSmallerNavBar, playWithRVIconSmallerNavBar;
  Ref<Rect> playSmallerNavBarButton;
  float playButtonBottomModifier = -225;  // moves it once
  Ref<Picture> fadeOut;                   // covers the screen on the way; without it the last picture dissolves
  bool skipLegacyMenu = false;
  float gameplayPrewarmTimeout = 8;  // seconds
  float instantMapReturnRevealDelay = 0.3f;
  bool barComesWithMap = false;  // otherwise when the map has been uncovered

  // ---- what the next level is ----
  int currentSelectedLevel = 0;  // on the path; LevelChoice knows what comes in its place
  Ref<SagaMapLevelObject> currentSelectedLevelObject;
  bool shouldSkipLegacyMainMenu = false;
  bool rvOnGameplayScene = false;  // it begins with a video
  bool shouldAutoOpenShop = false, shouldAutoOpenSettings = false, shouldAutoOpenChallengesTab = false;
  bool shouldAutoOpenLeagueTab = false, shouldAutoOpenLeagueInfoTab = false;
  bool HasRequests() const;
  bool screenLeadsHome = false;  // one that was opened there lies over the level; until the next move
  bool IsForScreenOnly() const;  // the level is entered for such a screen, and offers nothing by itself

  // ---- who wants to know ----
  Event<> sagaMapShowed, sagaMapHided;  // the map has settled; a level begins
  Event<bool> OnSagaMapActiveChanged;
  Event<> OnLoadLevel;
  inline static Event<> GameplayPrewarmFinished;

  // ---- into a level ----
  void OnPlayClicked() { LoadSelectedLevel(); }
  void PlayWithRVClicked() { LoadSelectedLevel(); }
  void LoadSelectedLevel();
  void AutoLoadCurrentLevel();
  void GoOnFromHome();  // the same, unless the player has turned to something else on the home screen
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
  // To the map, to the world map, or straight into the next level. The player's country takes in what was done of a
  // lost level, in percent, or else a whole one.
  void LevelOver(bool shouldShowSagaMap, bool shouldShowWorldMap, bool shouldIgnoreUpdate,
                 std::optional<float> lostProgress = {});
  bool LeaveScreenForHome();  // the player closes it; false when it was opened in the level, which goes on
  void FadeToSagaMapOver(bool shouldShowWorldMap, float progress, bool shouldIgnoreUpdate, bool IsFail);
  void ReloadSagaMap(bool shouldBlockSkipOnStart);
  inline static bool playsAtOnce = false;  // the next map, without being seen: PLAY was pressed already
  SceneLoad ReloadGame(const std::string& reason);
  void LoadTowerScene();    // the second mode, from the map
  void RemoveTowerScene();  // and back
  void ShowNavBarForTower();

  // ---- the steps of a move, for who leads one himself ----
  void BeginPopupTransition(const std::string& destination);     // popups wait, and earlier moves do nothing more
  void CompletePopupTransition(const std::string& destination);  // unless it is another one; "": in any case
  void BlockMapInput();
  void RestoreMapInput();
  void SetMode();                 // the map of levels or the world, as far as the player has come
  void SetVisible(bool visible);  // the home screen
  // Of fadeOut; 1: covered. Who stops it is called all the same.
  Playback TweenFade(float targetValue, float duration, std::function<void()> onComplete = {});

  // ---- the gameplay scene reports ----
  void CompleteGameplayPrewarm(Scene& scene);
  void EndGameplayLoading() { gameplayLoadingInProgress_ = false; }  // it is the active one: the player may leave it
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
  void ArriveHome(bool withBar, bool instant);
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
  void LeaveToMap(bool shouldShowWorldMap, bool shouldIgnoreUpdate, std::optional<float> lostProgress);
  void GoHome(bool shouldShowWorldMap, float progress, bool shouldIgnoreUpdate, bool IsFail);
  void ShowInWorld(bool shouldShowWorldMap, float progress, bool shouldIgnoreUpdate, bool IsFail);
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
