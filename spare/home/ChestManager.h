#pragma once

namespace game {

// The player's keys for the ChestPanelView.
class ChestManager {
 public:
  static int Keys();
  static void RewardKey();
  static void ConsumeKeys();  // uses all keys
};

}  // namespace game
