#pragma once

namespace game {

// Erases everything that the player has reached on this device, but not his settings. Other accounts of the same device
// begin anew then.
struct LocalProgressWipe {
  static void Run();
};

}  // namespace game
