#pragma once
#include <vector>

#include "base/Event.h"
#include "base/Record.h"
#include "game/common/Game.h"

namespace game {

// The multiplier for the cost and rewards of a round. More energy allows higher multipliers: "tables/island/bets.json"
// has a row of multipliers for each range of energy. Each row includes the previous one.
class BetMultiplier {
 public:
  int currentMultiplierIndex = 0;  // index in its row
  int savedEnergyIndex = 0;        // the row of the selection
  Event<> OnChange;                // the selection was lowered, since there is less energy

  int SetNextMultiplier(int currentEnergy);  // selects and returns the next one that the energy allows, or the first
  int GetMultiplier();                       // the selected multiplier, which is also the energy cost of a round
  void UpdateMultiplier(int currentEnergy);  // call after energy is spent

  // The multiplier of the current round. Spending energy may lower the selected multiplier, but not the current one.
  int GetActualMultiplier() const { return actualBetMultiplier_; }
  void SetActualMultiplier(int multiplier) { actualBetMultiplier_ = multiplier; }
  void UpdateActualMultiplier() { actualBetMultiplier_ = GetMultiplier(); }

  bool IsLastBetMultiplier(int currentEnergy) const;  // true if this energy allows no higher multiplier
  bool IsLastBetMultiplier() const;                   // true if the current round has the highest multiplier of its row
  static int GetCurrentEnergyIndex(int currentEnergy);

  static const base::Record& Fields();

 private:
  int actualBetMultiplier_ = 1;
};

}  // namespace game
