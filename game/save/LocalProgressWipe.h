#pragma once

namespace game {

// Erases everything that the present player has reached on this device, but not the settings. The next player begins
// anew. See DevicePlayers for what belongs to the device.
struct LocalProgressWipe {
  static void Run();  // throws when something can be neither deleted nor overwritten
};

}  // namespace game
