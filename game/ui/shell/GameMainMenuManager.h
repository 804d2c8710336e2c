#pragma once
#include "game/Game.h"

namespace game {

// Decides what stands beside a level that waits for the first touch.
class GameMainMenuManager : public Component {
 public:
  static Ref<GameMainMenuManager> Instance();  // the latest one, also while it is not shown

  Ref<GameObject> CoinCounterObject, settingsSimplerObject;  // each may be missing

  void ResetForNewLevel();  // for the HUD, from level to level in the same scene

 private:
  void OnCreated() override { instance_ = this; }
  void OnStart() override;
  inline static Ref<GameMainMenuManager> instance_;
  bool isLevelStartUIEnabled_ = false;  // as the configuration said at the start
};

}  // namespace game
