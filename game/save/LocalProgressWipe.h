#pragma once

namespace game {

// Erases all progress of the current player on this device, but not the settings. The next player begins anew.
// DevicePlayers says which preferences belong to the device.
struct LocalProgressWipe {
  static void Run();  // throws if something can be neither deleted nor overwritten
};

}  // namespace game
