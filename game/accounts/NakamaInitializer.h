#pragma once
#include <vector>

#include "server/core/INakamaApiService.h"
#include "server/storage/StorageObject.h"

namespace game {

// Starts the client of the game's server, and signs this device in, when the settings name a server and NakamaGate lets
// it. The game never waits for it.
class NakamaInitializer {
 public:
  // While the first scene is being built: the log tells how long that took. Gets everything that the synced storage
  // keeps.
  static void RegisterPackage(std::vector<server::StorageObjectDefinition> storedObjects);
  static void AutoStart();
  static void ForgetLogins();  // whoever signs in next is asked for anew: it may be somebody else

 private:
  static void TryStart();
  static base::SharedTask<> Initialize(std::shared_ptr<server::INakamaApiService> api);
  inline static bool isWanted = false, isStarted = false;
};

}  // namespace game
