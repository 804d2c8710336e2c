#pragma once
#include <vector>

#include "server/core/INakamaApiService.h"
#include "server/storage/StorageObject.h"

namespace game {

// Starts the client of the game's server and signs this device in, if the settings name a server and NakamaGate allows
// it. The game never waits for it.
class NakamaInitializer {
 public:
  // Call it while the first scene is being built: the log says how long that took. `storedObjects` are all objects that
  // the synced storage keeps.
  static void RegisterPackage(std::vector<server::StorageObjectDefinition> storedObjects);
  static void AutoStart();
  static void ForgetLogins();  // the next sign-in asks for a login again: it may be another player's

 private:
  static void TryStart();
  static base::SharedTask<> Initialize(std::shared_ptr<server::INakamaApiService> api);
  inline static bool isWanted = false, isStarted = false;
};

}  // namespace game
