#pragma once
#include "game/Game.h"
#include "game/kits/BaseSceneManager.h"

namespace game {

// The interface of a level as a whole.
class UI : public BaseSceneManager<UI> {
 public:
  bool isNewCative = false;  // the player has never played before

  bool IsChoosingMode() const { return false; }  // the slider of the screen before the start still moves
  void HideTopBar() {}
};

}  // namespace game
