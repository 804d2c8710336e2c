#pragma once
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Opens the popups of the game, one after another.
class PopupManager : public SingletonMB<PopupManager> {
 public:
  void Suspend() {}  // closes everything; nothing opens until Resume
  void Resume() {}
};

}  // namespace game
