#pragma once
#include <string>

#include "game/master/data/Economy.h"

namespace game {

// What a round that was paid for still has to bring. Stored until the player has it, so that it comes at the next start
// when the game was closed meanwhile: a fight begins again, a reward that was drawn already is paid.
struct OwedRound {
  std::string from;      // "luck": the wheel; "attack", "steal" or "revenge"; empty: nothing is owed
  bool isDrawn = false;  // nothing that the player does changes the reward any more
  int bet = 1;
  DiskLuckReward reward = {};  // without the bet; of a steal that goes on: what the open safes had
  int most = 0;                // of a steal: what the full bar holds
  std::string rival = {};      // of a revenge, for which the player has watched a video

  static OwedRound Load();
  static void Settle();  // the player has it
  void Save() const;

  static const base::Record& Fields();
};

}  // namespace game
