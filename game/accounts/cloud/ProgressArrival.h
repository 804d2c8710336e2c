#pragma once
#include <string>

#include "game/common/save/DevicePlayers.h"

namespace game {

// Decides what happens when an account's progress comes to this device, which may have progress already.
struct ProgressArrival {
  std::string account = {}, login = {}, progressId = {};  // see DevicePlayer
  bool hasProgress = false;                               // the account has progress
  bool isOther = false;                                   // its levels or its wallet differ from those here
  bool isLoginOfPhone = false;  // the phone has a stored session of `login`: its player has signed in here before

  enum class Outcome {
    Merge,         // both are merged
    Replace,       // the account's progress replaces the local one
    Keep,          // the local progress replaces the account's
    ChangePlayer,  // the local progress waits here for its owner, and another player begins
    Ask,           // the player has to say which progress counts
  };
  // Returns Keep only if the player has already chosen the local progress. Returns Replace only if the player has
  // chosen the account's, or if nothing was won here.
  Outcome Decide() const;
  // Returns the player who plays after ChangePlayer.
  DevicePlayer NextPlayer() const;
  // Returns true if the progress of `player` on this device is that of the account, even if one of the two is newer.
  bool IsProgressOf(const DevicePlayer& player) const;
};

}  // namespace game
