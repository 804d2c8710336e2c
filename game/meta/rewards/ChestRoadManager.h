#pragma once
#include "base/Log.h"
#include "engine/platform/Preferences.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Decides what is in the chests of the map, and presents each once when the player gets there.
class ChestRoadManager : public SingletonMB<ChestRoadManager> {
 public:
  void ShowChest(int) { NotBuilt("the chests of the map"); }
  static bool IsCoinChest(int, bool) { return false; }
  static bool IsDeclinedChest(int levelIndex) { return Preferences::GetInt("SagaMapDeclinedChest", -1) == levelIndex; }
};

}  // namespace game
