#pragma once

namespace game {

// Erases the save, the preferences and the map of the world of the current player on this device. Preferences of the
// device itself stay, such as the settings (DevicePlayers::IsOfDevice).
struct LocalProgressWipe {
  static void Run();  // throws if the map of the world can be neither deleted nor overwritten
};

}  // namespace game
