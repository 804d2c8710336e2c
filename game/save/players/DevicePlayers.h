#pragma once
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "game/save/players/DevicePlayer.h"

namespace game {

// The players who have data on this device. One of them is the current player; the data of the others waits until they
// return.
//
// All preferences belong to the current player, except for those that IsOfDevice names; so do the save and the world
// map. The keys of a waiting player's preferences begin with the player's number, such as "player 2/". Files do not
// move: those of player 2 always lie in folders named "player 2", and those of player 1 beside these folders. Main
// thread only.
class DevicePlayers {
 public:
  static DevicePlayer Current();
  // Stores what is known about the player, and does not switch players. For the start of the program and for tests:
  // while the game runs, call CurrentPlayer.
  static void SetCurrent(const DevicePlayer& player);
  // Returns the waiting player with this login, or else the one with this account. Empty if no such player waits.
  static std::optional<DevicePlayer> FindWaiting(const std::string& login, const std::string& account);

  // Returns the resident, see RequestResident, if that is a guest who waits while another player plays.
  static std::optional<DevicePlayer> WaitingGuest();

  // Returns true if the player has won a level since the account took over the local progress, or since choosing
  // between the two. Otherwise this may have been a mistake. Also true if this is unknown. Works for waiting players,
  // too.
  static bool HasWonWithAccount(const DevicePlayer& player);
  static int HighestLevel(const DevicePlayer& player);  // 0 for the first level; works for waiting players, too

  // ---- another player ----
  // Requests that `next` plays from the next start on. The current player waits from then on, or is forgotten if there
  // is nothing to keep: no progress, no coins and no login. `news` are preferences to add to the data of `next`.
  using Preference = std::pair<std::string, std::string>;
  static void RequestChange(DevicePlayer next, const std::vector<Preference>& news = {});
  static DevicePlayer New();  // a player without data on this device
  // Lets a copy of the current player wait on this device, with all data. If the current player is the resident, the
  // copy becomes the resident. The current player goes on at once, as `current`. Call SaveData::FlushLocal before.
  static void LeaveCopy(const DevicePlayer& current);
  // Requests that the resident plays from the next start on. The resident is the player who gets the device back after
  // a sign-out. At first, this is the device's first player. Later, a player whose number of starts exceeds the
  // resident's by more than three becomes the resident. A resident without an account, or who has signed out, stays the
  // resident. If the resident is the current player, and has an account, a waiting guest becomes the resident now.
  // Returns false if nobody takes over.
  static bool RequestResident();
  static bool IsResidentAway();
  static void StayResident();  // makes the current player the resident
  static void CountStart();
  static void ForgetRequest();
  static bool IsChangeRequested();
  // Carries out a requested change, all of it or nothing. Call it only while no game runs. Returns true if another
  // player plays now. At most twenty players with accounts wait besides the resident: beyond that, those who left first
  // are forgotten. Guests are never forgotten, since their progress exists only here.
  static bool ApplyRequest();

  // ---- what belongs to whom ----
  static bool IsOfDevice(const std::string& key);
  // Returns the folder with the current player's files: `folder` itself for player 1, and a subfolder for all others.
  static std::string PlaceIn(const std::string& folder);
  // Returns the beginning of a waiting player's keys, such as "player 2/", if `isMeant` returns true for it, otherwise
  // an empty text. Asks first for the player who left last.
  static std::string PlaceOfWaiting(const std::function<bool(const std::string& place)>& isMeant);
  // Deletes all preferences of the current player. If the resident or a guest waits, that player plays from the next
  // start on.
  static void Erase();

  // ---- for EarlierOwners ----
  static bool IsKnown();      // the current player has been stored
  static int LatestNumber();  // the player with the newest files; for use when all preferences are lost
  static std::string KeyOfWaiting(const std::string& account, const std::string& key);  // creates the player if needed
};

}  // namespace game
