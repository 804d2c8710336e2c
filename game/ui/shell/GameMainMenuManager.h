#pragma once
#include "game/kits/BaseSceneManager.h"

namespace game {

// Decides what stands beside a level that waits for the first touch.
class GameMainMenuManager : public BaseSceneManager<GameMainMenuManager> {
 public:
  Ref<GameObject> CoinCounterObject, settingsSimplerObject;  // each may be missing

  void ResetForNewLevel();  // for the HUD, from level to level in the same scene

 private:
  void OnCreated() override { instance_ = this; }  // the latest one counts, also while it is not shown
  void OnStart() override;
  bool isLevelStartUIEnabled_ = false;  // as the configuration said at the start
};

}  // namespace game
