#pragma once
#include <string>

#include "game/save/DevicePlayers.h"

namespace game {

// Decides what happens when an account's progress comes to this device, which may have progress already.
struct ProgressArrival {
  std::string account = {}, login = {}, progressId = {};  // see DevicePlayers::Player
  bool hasProgress = false;                               // the account has progress
  bool isOther = false;                                   // the account's progress differs from the local one
  bool isLoginOfPhone = false;                            // somebody has signed in with this login on this phone

  enum class Outcome {
    Merge,         // both are merged
    Replace,       // the account's progress replaces the local one
    Keep,          // the local progress replaces the account's
    ChangePlayer,  // the local progress waits for its owner: another player, or a guest who has given way
    Ask,           // the player has to say which progress counts
  };
  // Never asks the player about another person's progress, and never replaces progress without an answer.
  Outcome Decide() const;
  // Returns the player who plays after ChangePlayer.
  DevicePlayers::Player NextPlayer() const;
  // Returns true if the account's progress and the one that `player` has left here are the same. Each may be further.
  bool IsProgressOf(const DevicePlayers::Player& player) const;
};

}  // namespace game
