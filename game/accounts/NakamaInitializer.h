#pragma once
#include <vector>

#include "server/core/INakamaApiService.h"
#include "server/storage/StorageObject.h"

namespace game {

// Starts the client of the game's server and signs this device in, if the settings name a server and NakamaGate allows
// it. The game never waits for it.
class NakamaInitializer {
 public:
  // Registers the client with the SDK. Call it before the first scene is loaded: the log then tells how long the game
  // took to reach that scene. `storedObjects` are all objects that the synced storage keeps.
  static void RegisterPackage(std::vector<server::StorageObjectDefinition> storedObjects);
  // Call after RegisterPackage. Starts the client when the SDK and the tuning are ready, and the player has answered
  // the question for consent.
  static void AutoStart();
  static void ForgetLogins();  // the phone asks for a login at the next sign-in, in place of reusing the last one

 private:
  static void TryStart();
  static base::SharedTask<> Initialize(std::shared_ptr<server::INakamaApiService> api);
  inline static bool isWanted = false, isStarted = false;
};

}  // namespace game
