#pragma once
#include <optional>
#include <string>

#include "game/save/players/CurrentPlayer.h"

namespace game {

// What this device knows about the progress on it when an account comes.
struct ProgressHere {
  DevicePlayer player = {};                  // who plays now
  std::optional<DevicePlayer> waiting = {};  // who waits on this device, and has used the account or its login here
  bool hasWaitingWon = false;                // see DevicePlayers::HasWonWithAccount
  bool isWaitingNew = false;                 // has never won a level
  ProgressPlan chosen = ProgressPlan::None;  // see CurrentPlayer::Chosen
  bool isFresh = false;                      // nothing was won here yet
};

// An account that comes to this device, which may have progress already. Decide is the only place that says whose
// progress counts. It is called three times, each time with what is known by then: before a login is linked that
// belongs to another account, when a login was linked, and when the account's progress is here.
struct ProgressArrival {
  std::string account = {}, login = {}, progressId = {};  // see DevicePlayer
  bool hasProgress = false;                               // the account has progress
  bool isOther = false;                                   // its levels or its wallet differ from those here
  bool isKnown = true;                                    // false: the account's progress could not be read
  bool isLoginOfPhone = false;  // the phone has a stored session of `login`: its player has signed in here before
  bool isSigningIn = false;     // the player signs in right now, and can be asked if there is a doubt

  // Returns Keep or TakeAlong only if the player has already chosen the local progress. Returns Replace only if the
  // player has chosen the account's, or if nothing was won here. Reads and writes nothing.
  ProgressPlan Decide(const ProgressHere& here) const;
  ProgressPlan Decide() const { return Decide(Here()); }
  ProgressHere Here() const;  // reads what is stored on this device
  // Returns true if the local progress may go along into the account: the player has signed out, and the account's
  // login was never used here. It may be another login of the same person, or belong to somebody who has borrowed the
  // phone.
  bool MayTakeAlong(const ProgressHere& here) const;
  // Returns true if the local progress would not wait on this device after the player has chosen the account's.
  bool DeletesCurrent(ProgressHere here) const;
  // Returns the player who plays after ChangePlayer.
  DevicePlayer NextPlayer() const;
  // Returns true if the progress of `player` on this device is that of the account, even if one of the two is newer.
  bool IsProgressOf(const DevicePlayer& player) const;
};

}  // namespace game
