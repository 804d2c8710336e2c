#pragma once

namespace game {

// Starts the client of the game's server, and signs this device in, when the settings name a server. The game never
// waits for it.
class NakamaInitializer {
 public:
  static void RegisterPackage();  // before the packages of the SDK start
  static void AutoStart();        // once the SDK has started

 private:
  inline static bool isWanted = false;
};

}  // namespace game
