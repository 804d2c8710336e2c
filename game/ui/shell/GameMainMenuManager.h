#pragma once
#include "game/kits/SingletonMB.h"

namespace game {

// Decides what stands beside a level that waits for the first touch.
class GameMainMenuManager : public KnownFromStart<GameMainMenuManager> {
 public:
  Ref<GameObject> CoinCounterObject, settingsSimplerObject;  // each may be missing

  void ResetForNewLevel();  // for the HUD, from level to level in the same scene

 private:
  void OnStart() override;
  bool isLevelStartUIEnabled_ = false;  // as the configuration said at the start
};

}  // namespace game
