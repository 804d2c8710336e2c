#pragma once
#include <string>

#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

// Shows the player's country as the home screen, in place of the saga map, and adds won levels to this country. Also
// opens the map of the world. The rest of the game uses IWorldMap. Place it on SceneLoader::worldMap.
class WorldMapController : public SingletonMB<WorldMapController> {
 public:
  // ---- set in the scene ----
  Ref<GameObject> homeCamera;  // shows the home screen

  static int GetCompletedCountryCount();
  // Call once for each won level. The win waits until SetMainViewProgress or TakeInForgottenWin adds it to the country,
  // even if the player plays on without coming home, or if the game ends before.
  static void StoreWin();
  // Call when the ball has fallen. The completed part waits like a win, until the next loss. 0: the ball was revived.
  static void StoreLoss(float percentage);

  void ShowMainView();  // shows the home screen; if the country is full, celebrates that instead
  // Call when the player comes home from a level. `percentage` is how much of the level was completed, 0 to 100. Adds
  // the waiting wins, and the completed part of a lost level, to the country. Wins that the country does not need wait
  // for the next country.
  void SetMainViewProgress(float percentage);
  void TakeInForgottenWin();  // call when the player is at home; adds waiting wins and a waiting loss
  void LeaveLevel();          // call when the player leaves a level before it begins; a quest stays open
  void ShowWorldMapView();    // opens the map of the world; waiting wins go on waiting
  void ShowUI();              // shows the buttons of the home screen
  void HideUI();
  void ShowWMUI();  // opens "PanelWorldMapDetail" over the map of the world or the fill screen; our scenes lack it
  void HideWMUI();
  float GetMainViewProgress() const;
  // True while the map of the world is open, except while the player has to choose a country on it.
  bool IsWorldMap() const { return isWorldMap_; }

  // ---- for callers outside this game ----
  void ShowSagaMap();

 private:
  void OnCreated() override;
  void OnFrame() override;  // the back key leaves the map
  float TakePoints(float percentage);
  void HideAll();
  void LeaveHome();
  void OnAnimationStart();
  void OnAnimationComplete();
  bool isWorldMap_ = false;
};

}  // namespace game
