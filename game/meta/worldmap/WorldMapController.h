#pragma once
#include <string>

#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Shows the world map in place of the saga map, and takes in the levels that were won. The rest of the game reaches it
// by IWorldMap. Lies on SceneLoader::worldMap.
class WorldMapController : public SingletonMB<WorldMapController> {
 public:
  // ---- placed by the author ----
  Ref<GameObject> homeCamera;  // sees the home screen

  static int GetCompletedCountryCount();
  static void StoreWin();  // a level was won that SetMainViewProgress will hear of, unless the game ends before

  void ShowMainView();                         // the home screen; a country that is full is taken first
  void SetMainViewProgress(float percentage);  // a level has ended, so much of it was done: 0 to 100
  void TakeInForgottenWin();                   // one after which he did not come home
  void LeaveLevel();                           // he is back before it began: the next one is for no quest
  void ShowWorldMapView();                     // the map of the world, to look around
  void ShowSagaMap();
  void ShowUI();  // buttons of the home screen
  void HideUI();
  void ShowWMUI();  // what lies over the map of the world, and the screen after a level
  void HideWMUI();
  float GetMainViewProgress() const;
  bool IsWorldMap() const { return isWorldMap_; }  // the map of the world is shown, to look around

 private:
  void OnCreated() override;
  void OnFrame() override;  // the back key leaves the map
  void HideAll();
  void LeaveHome();
  void OnAnimationStart();
  void OnAnimationComplete();
  bool isWorldMap_ = false;
};

}  // namespace game
