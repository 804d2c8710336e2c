#pragma once
#include <string>

#include "game/master/data/Economy.h"

namespace game {

// The reward that the player has not received yet for a round or a revenge. Stored, so that the second mode can make up
// for an interruption when it opens again: a fight begins again, and a drawn reward is paid.
struct OwedRound {
  std::string from;      // "luck" for the wheel, "attack", "steal" or "revenge"; empty: nothing is owed
  bool isDrawn = false;  // the reward is final
  int bet = 1;
  DiskLuckReward reward = {};  // not multiplied by `bet` yet; for a running steal, the content of the open safes
  int most = 0;                // for a steal: the cash that fills the bar on the screen
  std::string rival = {};      // for a revenge: the name of the rival

  static OwedRound Load();
  static void Settle();  // call when the player has the reward
  void Save() const;

  static const base::Record& Fields();
};

}  // namespace game
