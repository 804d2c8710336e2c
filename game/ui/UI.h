#pragma once
#include "base/Log.h"
#include "game/Game.h"
#include "game/kits/BaseSceneManager.h"

namespace game {

// The interface of a level as a whole.
class UI : public BaseSceneManager<UI> {
 public:
  bool isNewCative = false;  // the player has never played before

  bool IsChoosingMode() const { return false; }  // the slider of the screen before the start still moves
  void HideTopBar() {}
  void SettingsClicked() { NotBuilt("the settings"); }
  void SuspendForLevelTransition() {}
  void ResetForNewLevel() {}
  void ResumeAfterLevelTransition() {}
};

}  // namespace game
