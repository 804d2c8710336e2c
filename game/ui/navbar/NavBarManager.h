#pragma once
#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"
#include "game/ui/navbar/NavBarButtonType.h"

namespace engine {
class Canvas;
}

namespace game {
class BouncingBallSpriteTween;
class GSEvents;
class MissionNavBarButton;
class NavBarCanvasSwitcher;
class PlayerInfo;
enum class GamePhase;

// The bar at the bottom of the screen, and the cloud that covers the way from scene to scene. Lives in a scene of its
// own beside the map.
class NavBarManager : public SingletonMB<NavBarManager> {
 public:
  // ---- placed by the author; all but the first may be missing ----
  Ref<NavBarCanvasSwitcher> canvasSwitcher;  // has the bar
  Ref<Rect> cloudTransition;       // covers the screen in the middle of its parent, and lies beside it at 2200
  Ref<Canvas> lateralFade;         // carries the cloud
  Ref<GameObject> pressPlayIntro;  // a hand that points at the play button
  Ref<Group> loadingVisual;
  Ref<BouncingBallSpriteTween> loadingAnimationTween;
  Ref<MissionNavBarButton> missionNavBarButton;
  bool useLateralAnimation = true;     // off: no cloud; scenes change behind a fade
  bool skipDefaultTransition = false;  // no fade on the way into a level
  Ease cloudTransitionEase = Ease::OutSine;

  // ---- the bar ----
  void ShowNavBar();
  void HideNavBar();
  void HideNavBarImmediately();  // it comes back with the last block
  void CheatHideNavBar();        // it does not
  Event<> onNavBarShowed, onNavBarHided, onNavBarManualRefresh;

  // While anybody holds a block, the bar is hidden; ShowNavBar then only counts for later. A block goes with its owner.
  static void BlockNavBarVisibility(const Referable* owner);
  static void UnblockNavBarVisibility(const Referable* owner, bool showNavBar);  // false: it stays hidden until asked

  // ---- its tabs ----
  void SetFocusOn(NavBarButtonType type, bool force = false);  // force: also when it has the focus already
  void SetAllButtonUnfocus();
  void GiveFocusBack();  // a screen over the level closes: no tab has it, unless the player leaves for the map
  void ManualRefresh() { onNavBarManualRefresh.Raise(); }  // for badges
  NavBarButtonType currentlySelected = NavBarButtonType::Leaderboard;
  void ShowRVIcon();
  void HideRVIcon();
  void ShowRaceOverIcon();
  void HideRaceOverIcon();
  void ShowIntroPlayHand();
  void HideIntroPlayHand();
  bool IsOnSagaMap() const;

  void UpdateCenterButtonVisual() {}  // the centre looks always the same

  // ---- the way into the second mode ----
  static GSEvents& GetGSEvents();
  static PlayerInfo& GetPlayerInfo();
  void ShowMasterButton();      // when the player has come so far
  static bool IsMasterKnown();  // he has been there
  static bool IsMasterNew();    // he has, and does not know the second mode: the map introduces it
  void HideMasterButton();
  void ShowMasterPopup();

  // ---- the cloud, for the scene flow ----
  // Start: it comes and covers the screen. End: it leaves. All of these do nothing without useLateralAnimation.
  void FadeToPlayStart();
  void FadeToPlayEnd();
  void FadeToTowerStart();
  void FadeToTowerEnd();
  void FadeToSagaMapStart(bool shouldShowWorldMap, float progress, bool shouldIgnoreUpdate, bool IsFail);
  void FadeToSagaMapEnd(bool instant);
  void ParkCloudOffScreen();
  void ParkCloudForGameplay();
  int currentCloudXPos = 1;  // 1: beside the map, 0: over the screen, -1: beside a level
  bool isInTransition() const { return inTransition_; }

 private:
  void OnCreated() override;
  void OnStart() override;
  Routine UncoverMap(bool skipsMap);  // at the start: its camera, and the cloud if the author has put it there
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
