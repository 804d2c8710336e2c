#pragma once
#include <string>
#include <vector>

namespace game {

// Erases everything that the player has reached on this device, but not his settings. Other accounts of the same device
// begin anew then.
struct LocalProgressWipe {
  static void Run();
  static const std::vector<std::string>& StaticKeys();  // what has a name of its own, without a number in it
};

}  // namespace game
