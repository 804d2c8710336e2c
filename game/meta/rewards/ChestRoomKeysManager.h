#pragma once
#include <functional>

#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// The keys that are found in levels, and the room that they open.
class ChestRoomKeysManager : public SingletonMB<ChestRoomKeysManager> {
 public:
  bool CanOpenChestRoom() const { return false; }
  void CommitPendingKeys() {}
  void TryOpenChestRoom(std::function<void()> onClose) { onClose(); }  // at once when there are too few keys
};

}  // namespace game
