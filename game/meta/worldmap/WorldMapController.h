#pragma once
#include <string>

#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Shows the world map in place of the saga map, and counts won levels for it. The rest of the game uses IWorldMap.
// Belongs on SceneLoader::worldMap.
class WorldMapController : public SingletonMB<WorldMapController> {
 public:
  // ---- placed by the author ----
  Ref<GameObject> homeCamera;  // shows the home screen

  static int GetCompletedCountryCount();
  // Call once for each won level. The win waits until SetMainViewProgress or TakeInForgottenWin adds it to the country,
  // also when the player plays on without coming home, or the game ends before.
  static void StoreWin();

  void ShowMainView();  // the home screen; a country that is full is taken first
  // The player comes home from a level, of which so much was done: 0 to 100. Adds the level and all waiting wins to the
  // country. Wins that the country does not need any more wait for the next one.
  void SetMainViewProgress(float percentage);
  void TakeInForgottenWin();  // the player is at home: adds the waiting wins, if there are any
  void LeaveLevel();          // he is back before it began: the next one is for no quest
  void ShowWorldMapView();    // the map of the world, to look around
  void ShowUI();              // the buttons of the home screen
  void HideUI();
  void ShowWMUI();  // the panels over the map of the world and over the fill screen
  void HideWMUI();
  float GetMainViewProgress() const;
  bool IsWorldMap() const { return isWorldMap_; }  // true while the map of the world is open for looking around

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
