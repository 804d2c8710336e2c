#pragma once
#include "game/flow/SurvivesLevelChange.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Decides what stands beside a level that waits for the first touch.
class GameMainMenuManager : public SingletonMB<GameMainMenuManager>, public SurvivesLevelChange {
 public:
  Ref<GameObject> CoinCounterObject, settingsSimplerObject;  // each may be missing

  void PrepareForNewLevel() override { Refresh(); }

 private:
  void OnStart() override { Refresh(); }
  void Refresh();
};

}  // namespace game
