#pragma once
#include "base/Log.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

enum class NavBarButtonType {
  Shop = 0,
  Skins = 1,
  Center = 2,
  Leaderboard = 3,
  Settings = 4,
  Play = 5,
  Map = 6,
  Challenges = 7,
  League = 8,
  Tower = 9,
  World = 10,
};

// The bar at the bottom of the screen, and the cloud that covers the way from scene to scene.
class NavBarManager : public SingletonMB<NavBarManager> {
 public:
  Ref<Group> bar;
  bool useLateralAnimation = false;    // scenes change behind the cloud, not behind the fade
  bool skipDefaultTransition = false;  // no fade on the way into a level
  int currentCloudXPos = 1;            // 1: beside the screen, 0: over it, -1: beside it for a level

  void ShowNavBar();
  void HideNavBar();

  // While anybody holds a block, the bar is hidden; ShowNavBar then only counts for later.
  static void BlockNavBarVisibility(const Referable* owner);
  static void UnblockNavBarVisibility(const Referable* owner, bool showNavBar);  // false: it stays hidden until asked

  void SetFocusOn(NavBarButtonType, bool = false) {}
  void HideRVIcon() {}

  // All of these do nothing without the cloud.
  void ParkCloudForGameplay() { currentCloudXPos = -1; }
  void FadeToPlayStart() {}
  void FadeToPlayEnd() {}
  void FadeToTowerStart() {}
  void FadeToTowerEnd() {}
  void FadeToSagaMapStart(bool, float, bool, bool) {}
  void FadeToSagaMapEnd(bool) {}

 private:
  void HideNavBarImmediately();
  inline static bool navBarVisibilityRequested = false;
};

}  // namespace game
