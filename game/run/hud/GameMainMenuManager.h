#pragma once
#include "game/common/helpers/BaseSceneManager.h"

namespace game {

// Decides what is shown beside a level that waits for the first touch.
class GameMainMenuManager : public BaseSceneManager<GameMainMenuManager> {
 public:
  Ref<GameObject> CoinCounterObject, settingsSimplerObject;  // each may be null

  void ResetForNewLevel();  // called by the HUD between levels of the same scene

 private:
  void OnCreated() override { instance_ = this; }  // the latest instance, even if it is not shown
  void OnStart() override;
  bool isLevelStartUIEnabled_ = false;  // the configured value at the start
};

}  // namespace game
