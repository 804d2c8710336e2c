#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/Record.h"

namespace game {

// The players who have something on this device. One of them plays; what belongs to the others waits until they are
// back.
//
// All preferences belong to the player who plays, except for those that IsOfDevice names; so do the save and the world
// map. The preferences of a waiting player have keys that begin with "player 2/", and the files lie in folders of that
// name. Main thread only.
class DevicePlayers {
 public:
  struct Player {
    int number = 1;
    std::string login = {};  // fingerprint of what the player signs in with; empty for a guest, and while it is unknown
    std::string account = {};     // on the server: its copy of the save and the one here are in step; empty for none
    std::string progressId = {};  // which progress of that account, see CloudWallet
    bool isGuest = false;     // known to be in no account: one that is linked without this player's doing is not joined
    std::int64_t starts = 0;  // of the game, while this player was here
    std::int64_t left = 0;    // counts the changes of player; the highest number is who left last

    bool IsKnownAs(const std::string& otherLogin) const { return !login.empty() && login == otherLogin; }
    bool IsNot(const std::string& otherLogin) const {
      return !login.empty() && !otherLogin.empty() && login != otherLogin;
    }
    static const base::Record& Fields();
  };

  static Player Current();
  static void SetCurrent(const Player& player);  // what is known of the player; does not change who plays
  // Who signs in with this login, or had this account while no login was known. None when nothing waits for them.
  static std::optional<Player> FindWaiting(const std::string& login, const std::string& account);

  // The resident, see below, when that is a guest who waits while somebody else plays.
  static std::optional<Player> WaitingGuest();

  // ---- another player ----
  // The next start is this player's. The present player waits from then on, or is forgotten if there is nothing to
  // keep: no progress, no coins and no login. `news` are preferences that the next player finds.
  using Preference = std::pair<std::string, std::string>;
  static void RequestChange(const Player& next, const std::vector<Preference>& news = {});
  static Player New();  // with nothing on this device yet
  // The resident is who has the device again after a sign-out: who was there first, until another player has begun the
  // game there more often. False when that is the present player.
  static bool RequestResident();
  static bool IsResidentAway();
  static void StayResident();  // the present player is the resident from now on
  static void CountStart();
  static void ForgetRequest();
  static bool IsChangeRequested();
  static bool
  ApplyRequest();  // only while no game runs; all of it or nothing happens. True when somebody else plays now

  // ---- what belongs to whom ----
  static bool IsOfDevice(const std::string& key);
  static std::string PlaceIn(const std::string& folder);  // the part of it that has the files of who plays
  // Deletes all preferences of the present player. If the resident waits, the device is the resident's from the next
  // start on.
  static void Erase();

  // ---- for EarlierOwners ----
  static bool IsKnown();      // who plays has been noted
  static int LatestNumber();  // by the files, when all preferences are lost
  static std::string KeyOfWaiting(const std::string& account, const std::string& key);  // adds the player if needed
};

}  // namespace game
