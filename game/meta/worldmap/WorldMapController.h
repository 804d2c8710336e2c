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
  static void StoreWin();  // stores a won level in case the program ends before SetMainViewProgress

  void ShowMainView();                         // the home screen; first takes over a full country
  void SetMainViewProgress(float percentage);  // call after a level; `percentage`: how much of it was done, 0 to 100
  void TakeInForgottenWin();                   // counts a stored win if the player did not return home after it
  void LeaveLevel();        // call if the player leaves a level before it begins: ends a quest's level
  void ShowWorldMapView();  // the map of the world, for looking around
  void ShowSagaMap();
  void ShowUI();  // the buttons of the home screen
  void HideUI();
  void ShowWMUI();  // the panels over the map of the world and over the fill screen
  void HideWMUI();
  float GetMainViewProgress() const;
  bool IsWorldMap() const { return isWorldMap_; }  // true while the map of the world is open for looking around

 private:
  void OnCreated() override;
  void OnFrame() override;  // the back key closes the map
  void HideAll();
  void LeaveHome();
  void OnAnimationStart();
  void OnAnimationComplete();
  bool isWorldMap_ = false;
};

}  // namespace game
