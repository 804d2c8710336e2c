#pragma once
#include <map>
#include <string>

#include "base/Record.h"
#include "game/save/DevicePlayers.h"

namespace game {

// Changes of the player's progress that wait for the next start: erasing it, what the cloud has brought back, or
// another player. Each request is tried once.
class PendingLocalReset {
 public:
  static bool IsPending();
  static void RequestWipe();          // the account was deleted
  static void RequestApplyCurrent();  // the sections as they are now come back; throws when no copy of them can be kept

  // What the cloud has of a player's save.
  struct CloudSave {
    std::string account = {}, device = {};             // of the player, and the id of this device there
    std::string progressId = {};                       // see CloudWallet
    std::map<std::string, std::string> sections = {};  // JSON by name
    static const base::Record& Fields();
  };
  // Another player plays from the next start on, with everything that waits here for them, and with this save.
  static void RequestPlayer(const DevicePlayers::Player& next, const CloudSave& save);

  // At every start, also within the program, before anybody loads the save.
  static void ApplyIfPending();
};

}  // namespace game
