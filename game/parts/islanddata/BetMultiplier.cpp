#include "game/parts/islanddata/BetMultiplier.h"

#include <algorithm>

#include "game/common/helpers/Table.h"

namespace game {

RECORD_FIELDS(BetMultiplier, currentMultiplierIndex, savedEnergyIndex)

namespace {
struct BetTable {
  std::vector<int> _energy;  // upper limit of each range
  std::vector<std::vector<int>> _multipliers;
  static const base::Record& Fields();
};
RECORD_FIELDS(BetTable, _energy, _multipliers)

const BetTable& Bets() {
  static const BetTable& table = ReadTable<BetTable>("tables/island/bets.json");
  return table;
}

const std::vector<int>& Row(int index) {
  static const std::vector<int> single = {1};
  const auto& rows = Bets()._multipliers;
  if (rows.empty()) return single;
  const std::vector<int>& row = rows[static_cast<std::size_t>(std::clamp(index, 0, static_cast<int>(rows.size()) - 1))];
  return row.empty() ? single : row;
}

int LastIndex(const std::vector<int>& row) { return static_cast<int>(row.size()) - 1; }

// Returns the index of the last multiplier that is not above `value`, or 0.
int PlaceOf(const std::vector<int>& row, int value) {
  const auto above = std::ranges::find_if(row, [value](int multiplier) { return multiplier > value; });
  return std::max(static_cast<int>(above - row.begin()) - 1, 0);
}
}  // namespace

int BetMultiplier::GetCurrentEnergyIndex(int currentEnergy) {
  const std::vector<int>& ends = Bets()._energy;
  return static_cast<int>(std::ranges::find_if(ends, [=](int end) { return end >= currentEnergy; }) - ends.begin());
}

int BetMultiplier::SetNextMultiplier(int currentEnergy) {
  savedEnergyIndex = GetCurrentEnergyIndex(currentEnergy);
  const std::vector<int>& row = Row(savedEnergyIndex);
  const bool isInRow = ++currentMultiplierIndex >= 0 && currentMultiplierIndex <= LastIndex(row);
  if (!isInRow || row[static_cast<std::size_t>(currentMultiplierIndex)] > currentEnergy) currentMultiplierIndex = 0;
  return actualBetMultiplier_ = row[static_cast<std::size_t>(currentMultiplierIndex)];
}

int BetMultiplier::GetMultiplier() {
  const std::vector<int>& row = Row(savedEnergyIndex);
  if (currentMultiplierIndex > LastIndex(row) || currentMultiplierIndex < 0) currentMultiplierIndex = 0;
  return row[static_cast<std::size_t>(currentMultiplierIndex)];
}

void BetMultiplier::UpdateMultiplier(int currentEnergy) {
  UpdateActualMultiplier();
  if (currentEnergy >= actualBetMultiplier_) return;
  const int before = currentMultiplierIndex;
  currentMultiplierIndex = PlaceOf(Row(savedEnergyIndex), currentEnergy);
  if (currentMultiplierIndex != before) OnChange.Raise();
}

bool BetMultiplier::IsLastBetMultiplier(int currentEnergy) const {
  return currentMultiplierIndex >= PlaceOf(Row(GetCurrentEnergyIndex(currentEnergy)), currentEnergy);
}
bool BetMultiplier::IsLastBetMultiplier() const { return actualBetMultiplier_ >= Row(savedEnergyIndex).back(); }

}  // namespace game
