#pragma once
#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/run/navbarandclouds/NavBarButtonType.h"

namespace engine {
class Canvas;
}

namespace game {
class BouncingBallSpriteTween;
class GSEvents;
struct HomeReturn;
class MissionNavBarButton;
class NavBarCanvasSwitcher;
class PlayerInfo;
enum class GamePhase;

// The bar at the bottom of the screen, and the cloud that covers changes of scenes. Has a scene of its own beside the
// map.
class NavBarManager : public SingletonMB<NavBarManager> {
 public:
  // ---- placed in the scene; all but the first may be null ----
  Ref<NavBarCanvasSwitcher> canvasSwitcher;  // holds the bar
  Ref<Rect> cloudTransition;       // covers the screen at x = 0 of its parent, and is beside the screen at 2200
  Ref<Canvas> lateralFade;         // canvas of the cloud
  Ref<GameObject> pressPlayIntro;  // a hand that points at the play button
  Ref<Group> loadingVisual;
  Ref<BouncingBallSpriteTween> loadingAnimationTween;
  Ref<MissionNavBarButton> missionNavBarButton;
  bool useLateralAnimation = true;     // false: scenes change behind a fade, without the cloud
  bool skipDefaultTransition = false;  // true: no fade before a level
  Ease cloudTransitionEase = Ease::OutSine;

  // ---- the bar ----
  void ShowNavBar();
  void HideNavBar();
  // Both hide the bar without a fade, until ShowNavBar. After HideNavBarImmediately, UnblockNavBarVisibility can also
  // show the bar again.
  void HideNavBarImmediately();
  void CheatHideNavBar();
  Event<> onNavBarShowed, onNavBarHided, onNavBarManualRefresh;

  // The bar is hidden while at least one block exists; ShowNavBar then takes effect later. A block ends when its owner
  // is destroyed, but the bar then stays hidden until the next ShowNavBar.
  static void BlockNavBarVisibility(const Referable* owner);
  // `showNavBar` only counts when the last block ends. False: the bar stays hidden until ShowNavBar.
  static void UnblockNavBarVisibility(const Referable* owner, bool showNavBar);

  // ---- its tabs ----
  void SetFocusOn(NavBarButtonType type, bool force = false);  // force: also if the tab already has the focus
  void SetAllButtonUnfocus();
  // Call when a screen closes that a tab has opened. In a level, no visible tab is selected then. At home, this does
  // nothing.
  void GiveFocusBack();
  void ManualRefresh() { onNavBarManualRefresh.Raise(); }  // updates the badge for new balls
  NavBarButtonType currentlySelected = NavBarButtonType::Leaderboard;
  void ShowRVIcon();
  void HideRVIcon();
  void ShowRaceOverIcon();
  void HideRaceOverIcon();
  void HideIntroPlayHand();

  // ---- the entrance to the second mode ----
  static GSEvents& GetGSEvents();
  static PlayerInfo& GetPlayerInfo();
  // Does nothing until the player has reached the mode. Also opens the introduction, unless the player has
  // seen it or other screens come first.
  void ShowMasterButton();
  static bool IsMasterKnown();  // true if the player has reached the mode and its introduction was shown
  static bool IsMasterNew();  // true if the player has reached the mode, but the map has not shown its introduction yet
  void HideMasterButton();
  void ShowMasterPopup();

  // ---- the cloud, for the scene flow ----
  // Start: the cloud covers the screen. End: the cloud leaves. None of these has an effect without useLateralAnimation.
  void FadeToPlayStart();
  void FadeToPlayEnd();
  void FadeToTowerStart();
  void FadeToTowerEnd();
  // Moves the cloud over the screen and then calls SceneLoader::FadeToSagaMapOver. Calls it at once if the return needs
  // no cloud. Does nothing if the cloud covers the screen already.
  void FadeToSagaMapStart(const HomeReturn& how);
  void FadeToSagaMapEnd(bool instant);
  void ParkCloudOffScreen();
  void ParkCloudForGameplay();
  int currentCloudXPos = 1;  // 1: beside the map, 0: over the screen, -1: beside a level
  bool isInTransition() const { return inTransition_; }
  bool IsCovered() const { return currentCloudXPos == 0 && !cloudTransitionTween_.IsPlaying(); }  // and no cloud moves

  // ---- for callers outside this game ----
  void ShowIntroPlayHand();
  bool IsOnSagaMap() const;
  void UpdateCenterButtonVisual() {}  // no effect: the centre button always looks the same

 private:
  void OnCreated() override;
  void OnStart() override;
  // Runs at the start. Enables the map's camera and, unless `skipsMap`, removes the cloud.
  Routine UncoverMap(bool skipsMap);
  bool IsCloudThere();
  bool IsCloudComing() const { return isCloudComing_ && cloudTransitionTween_.IsPlaying(); }
  void SetInTransition(bool is);
  void ShowCloud(GamePhase phase);
  void SlideCloud(float from, float to, float delay, std::function<void()> arrived);

  Ref<Group> navBarCanvas_;
  Playback showHideTweener_, cloudTransitionTween_;
  bool navBarVisibilityRequested_ = false;
  bool inTransition_ = false, isCloudComing_ = false;
};

}  // namespace game
