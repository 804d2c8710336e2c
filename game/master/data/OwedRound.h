#pragma once
#include <string>

#include "game/master/data/Economy.h"

namespace game {

// The reward that the player has not received yet for a round or a revenge. Stored, so that the second mode can make up
// for an interruption when it opens again: an attack begins again, a steal keeps the cash of the open safes and begins
// with closed ones, and a reward that is final is paid.
struct OwedRound {
  std::string from;      // "luck" for the wheel, "attack", "steal" or "revenge"; empty: nothing is owed
  bool isDrawn = false;  // the reward is final
  int bet = 1;
  // Not multiplied by `bet` yet. For a running steal: the cash of the safes that were opened.
  DiskLuckReward reward = {};
  int most = 0;            // for a steal: the cash that fills the bar on the screen
  std::string rival = {};  // for a revenge: the name of the rival

  static OwedRound Load();
  static void Settle();  // call when the player has the reward
  void Save() const;

  static const base::Record& Fields();
};

}  // namespace game
