#pragma once
#include <map>
#include <string>

#include "base/Record.h"
#include "game/save/players/DevicePlayers.h"

namespace game {

// Changes of the player's progress that wait for the next start: erasing it, applying what the cloud has brought, or
// changing the player. Each request is tried once.
class PendingLocalReset {
 public:
  static bool IsPending();
  static void RequestWipe();  // call it when the account was deleted
  // The next start replaces the progress with the save's sections as they are now. Throws if their copy cannot be
  // stored.
  static void RequestApplyCurrent();

  // The cloud's copy of a player's save.
  struct CloudSave {
    std::string account = {}, device = {};             // the player's account, and the id of this device in it
    std::string progressId = {};                       // see CloudWallet
    std::map<std::string, std::string> sections = {};  // JSON by section name
    static const base::Record& Fields();
  };
  // The next start hands the device over to the player `next`, with all data that this player has left on the device
  // earlier, and with this save.
  static void RequestPlayer(const DevicePlayer& next, const CloudSave& save);

  // Carries out the requests. Call it at every start, also at a restart within the program, before the save is loaded.
  static void ApplyIfPending();
};

}  // namespace game
