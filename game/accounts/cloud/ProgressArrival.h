#pragma once
#include <string>

#include "game/save/DevicePlayers.h"

namespace game {

// The progress of an account has come to this device, where there may be some already.
struct ProgressArrival {
  std::string account = {}, login = {}, progressId = {};  // see DevicePlayers::Player
  bool hasProgress = false;                               // the account has any
  bool isOther = false;                                   // and another one than this device
  bool isLoginOfPhone = false;                            // somebody has signed in with this login on the phone itself

  enum class Outcome {
    Merge,         // both become one
    Replace,       // the account's takes the place of what is here
    Keep,          // what is here takes the place of the account's
    ChangePlayer,  // what is here is somebody else's, or a guest's who has given way, and waits for them
    Ask,           // the player has to say which progress counts
  };
  // Nobody is asked about what is another person's, and nothing is replaced unasked.
  Outcome Decide() const;
  // Who plays after ChangePlayer.
  DevicePlayers::Player NextPlayer() const;
  // What is here and what this player has left are the same progress, of which each may have more.
  bool IsProgressOf(const DevicePlayers::Player& player) const;
};

}  // namespace game
