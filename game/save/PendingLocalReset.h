#pragma once

namespace game {

// Changes of the player's progress that wait for the next start: erasing it, or what the cloud has brought back. The
// latest request counts, and it is tried once.
class PendingLocalReset {
 public:
  static bool IsPending();
  static void RequestWipe();  // the account was deleted
  // The sections as they are now come back; throws when no copy of them can be kept. With `erasesRest`, all that no
  // section holds goes, also then: it is somebody else's. See DeviceProgress for what he finds again.
  static void RequestApplyCurrent(bool erasesRest = false);

  // At every start, also within the program, before anybody loads the save.
  static void ApplyIfPending();
};

}  // namespace game
