#pragma once
#include <vector>

#include "server/storage/StorageObject.h"

namespace game {

// Starts the client of the game's server, and signs this device in, when the settings name a server. The game never
// waits for it.
class NakamaInitializer {
 public:
  // Before the packages of the SDK start. Gets everything that the synced storage keeps.
  static void RegisterPackage(std::vector<server::StorageObjectDefinition> storedObjects);
  static void AutoStart();  // once the SDK has started

 private:
  inline static bool isWanted = false;
};

}  // namespace game
