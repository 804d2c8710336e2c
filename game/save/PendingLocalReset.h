#pragma once

namespace game {

// Changes to the player's progress that wait for the next start: erasing it, or putting back what the cloud had.
class PendingLocalReset {
 public:
  static bool IsPending();
  static void ApplyIfPending();  // before the save is loaded
};

}  // namespace game
