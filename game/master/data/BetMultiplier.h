#pragma once
#include <vector>

#include "base/Event.h"
#include "base/Record.h"
#include "game/Game.h"

namespace game {

// By how much the player multiplies the cost and the rewards of a round. The more energy he has, the more he may
// choose: "tables/bets.json" has a row of multipliers for each band of energy, and each row has all of the row before.
class BetMultiplier {
 public:
  int currentMultiplierIndex = 0;  // in its row
  int savedEnergyIndex = 0;        // the row in which it was chosen
  Event<> OnChange;                // less energy has moved the choice down

  int SetNextMultiplier(int currentEnergy);  // the next one of the row that the energy pays, and round again
  int GetMultiplier();                       // what is chosen: the energy that a round costs
  void UpdateMultiplier(int currentEnergy);  // after energy was spent

  int GetActualMultiplier() const { return actualBetMultiplier_; }  // of the round in play, or about to be played
  void SetActualMultiplier(int multiplier) { actualBetMultiplier_ = multiplier; }
  void UpdateActualMultiplier() { actualBetMultiplier_ = GetMultiplier(); }

  bool IsLastBetMultiplier(int currentEnergy) const;  // more energy would be needed for a higher one
  bool IsLastBetMultiplier() const;                   // the same for the round in play
  static int GetCurrentEnergyIndex(int currentEnergy);

  static const base::Record& Fields();

 private:
  int actualBetMultiplier_ = 1;
};

}  // namespace game
