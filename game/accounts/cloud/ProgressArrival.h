#pragma once
#include <string>

#include "game/save/DevicePlayers.h"

namespace game {

// Decides what happens when an account's progress comes to this device, which may have progress already.
struct ProgressArrival {
  std::string account = {}, login = {}, progressId = {};  // see DevicePlayers::Player
  bool hasProgress = false;                               // the account has progress
  bool isOther = false;                                   // its levels or its wallet differ from those here
  bool isLoginOfPhone = false;                            // the latest sign-in on this phone was with this login

  enum class Outcome {
    Merge,         // both are merged
    Replace,       // the account's progress replaces the local one
    Keep,          // the local progress replaces the account's
    ChangePlayer,  // the local progress waits here for its owner, and another player begins
    Ask,           // the player has to say which progress counts
  };
  // Returns Replace or Keep only if ProgressChoice has the answer that this progress counts.
  Outcome Decide() const;
  // Returns the player who plays after ChangePlayer.
  DevicePlayers::Player NextPlayer() const;
  // Returns true if the progress of `player` on this device is that of the account, even if one of the two is newer.
  bool IsProgressOf(const DevicePlayers::Player& player) const;
};

}  // namespace game
