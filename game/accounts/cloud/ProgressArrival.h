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
  // Returns Keep only if the player has already chosen the local progress. Returns Replace only if the player has
  // chosen the account's, or if nothing was won here.
  Outcome Decide() const;
  // Returns the player who plays after ChangePlayer.
  DevicePlayers::Player NextPlayer() const;
  // Returns true if the progress that `player` has left here is that of the account, even if one of the two is newer.
  bool IsProgressOf(const DevicePlayers::Player& player) const;
};

}  // namespace game
