#pragma once
#include <string>

#include "game/parts/islanddata/Economy.h"

namespace game {

// The reward that the player has not received yet for a round or a revenge. Stored, so that the second mode can make up
// for an interruption when it opens again: a fall and an attack begin again, a steal keeps the cash of the open safes
// and begins with closed ones, and a reward that is final is paid.
struct OwedRound {
  // "fall" until the ball reaches the rewards, "luck" for the wheel, "attack", "steal" or "revenge"; empty: nothing is
  // owed
  std::string from;
  bool isDrawn = false;  // the reward is final
  int bet = 1;
  // Not multiplied by `bet` yet. For a running steal: the cash of the safes that were opened.
  DiskLuckReward reward = {};
  int most = 0;            // for a steal: the cash that fills the bar on the screen
  std::string rival = {};  // for a revenge: the name of the rival
  // For a fall:
  bool isAutoPlayed = false;  // the tokens for automatic play are paid
  // The player's cash and tokens at the start. Whatever was added since then, the ball has collected on its way, and a
  // repeated fall does not pay it again.
  int cash = 0, tokens = 0;

  static OwedRound Load();
  static void Settle();  // call when the player has the reward
  void Save() const;

  static const base::Record& Fields();
};

}  // namespace game
