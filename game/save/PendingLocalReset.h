#pragma once

namespace game {

// Changes of the player's progress that wait for the next start: erasing it, or what the cloud has brought back. The
// latest request counts, and it is tried once.
class PendingLocalReset {
 public:
  static bool IsPending();
  static void RequestWipe();          // the account was deleted
  static void RequestApplyCurrent();  // the sections as they are now come back; throws when they cannot be kept

  // At every start, also within the program, before anybody loads the save.
  static void ApplyIfPending();
};

}  // namespace game
