#include "game/parts/islanddata/Economy.h"

#include <algorithm>

#include "base/Log.h"
#include "base/Maths.h"
#include "base/Random.h"
#include "game/common/Game.h"
#include "game/common/config/Config.h"
#include "game/common/config/MasterConfigs.h"
#include "game/parts/islanddata/EconomyAdaptor.h"

namespace game {
using Type = DiskLuckReward::RewardType;

ENUM_NAMES(DiskLuckReward::RewardType, ATTACK, STEAL, ENERGY, CASH, TOKEN, SHIELD, SYMBOL)
RECORD_FIELDS(DiskLuckReward, amount, rewardType)
RECORD_FIELDS(DiskRewardDistribution, steal, attack, cash, shield, energy, token, symbol)
RECORD_FIELDS(TowerReward, cash, energy, rewardCashMultiplier, segmentRewardEnergy, eachSegmentRewardStar,
              energyToCoinRatio)
RECORD_FIELDS(SegmentCost, costs)
RECORD_FIELDS(Segments, segments)
RECORD_FIELDS(PayTableItem, percent, amount)
RECORD_FIELDS(SymbolEventReward, energy, cash, effort)
RECORD_FIELDS(Economy, name, attackFailRate, initialStar, initialToken, initialCash, initialEnergy, energyMax,
              energyFillAmount, energyTime, diskRewardDistributions, towerRewards, towers, cashPayTable, tokenPayTable,
              energyPayTable, attackPayTable, stealPayTable, shieldPayTable, symbolPayTable, fixedDiskLuckReward,
              energyWorthCashPacks, timeSymbolEvent, symbolEventRewards, cashSeriesEffort, cashSeriesReward,
              energySeriesEffort, energySeriesReward)

Type SymbolEventReward::GetRewardType() const { return energy < 1 ? Type::CASH : Type::ENERGY; }
int SymbolEventReward::GetRewardAmount() const { return energy > 0 ? energy : std::max(cash, 0); }

// ---- tables ----

namespace {
// The entry at `index`, or the last one. T() if the list is empty.
template <class T>
const T& Entry(const std::vector<T>& list, int index) {
  static const T none;
  if (list.empty()) return none;
  return list[static_cast<std::size_t>(std::clamp<int>(index, 0, static_cast<int>(list.size()) - 1))];
}
}  // namespace

Economy& Economy::Current() { return *EconomyAdaptor::Instance().economy; }

// Corrects steps without effort, which would be completed without end, and buildings without costs, which could never
// be complete.
void Economy::Mend() {
  for (SymbolEventReward& step : symbolEventRewards) {
    if (step.effort < 1) LogError("{}: a step of the symbol event has no effort; 1 is used", name);
    step.effort = std::max(step.effort, 1);
  }
  for (Segments& tower : towers) {
    const bool whole = tower.segments.size() == 5 &&
                       std::ranges::none_of(tower.segments, [](const SegmentCost& s) { return s.costs.empty(); });
    if (whole) continue;
    LogError("{}: an island does not have five buildings with costs; missing costs are set to 1000", name);
    tower.segments.resize(5);
    for (SegmentCost& segment : tower.segments) {
      if (segment.costs.empty()) segment.costs = {1000};
    }
  }
  if (towers.empty() || towerRewards.size() != towers.size())
    LogError("{}: the number of islands and the number of their rewards differ", name);
}

// ---- queries ----

const TowerReward& Economy::RewardOf(int level) const { return Entry(towerRewards, level); }
const std::vector<SegmentCost>& Economy::SegmentsOf(int level) const { return Entry(towers, level).segments; }
const DiskRewardDistribution& Economy::DistributionOf(int level) const { return Entry(diskRewardDistributions, level); }

int Economy::GetAmountFromPayTable(const std::vector<PayTableItem>& payTable) {
  if (payTable.empty()) return 0;
  const double draw = Random::Shared().Real();
  float sum = 0;
  for (const PayTableItem& item : payTable) {
    sum += item.percent;
    if (draw <= sum) return item.amount;
  }
  return payTable.front().amount;
}

int Economy::CashOn(int level, int amount) const {
  return RoundToInt(static_cast<float>(amount) * RewardOf(level).rewardCashMultiplier);
}

std::pair<DiskLuckReward, int> Economy::GetDiskLuckReward(int level, int fixedRewardCount,
                                                          int successfulPlayCount) const {
  const auto plain = [](Type type, int amount) { return std::pair(DiskLuckReward{amount, type}, amount); };
  const float draw = static_cast<float>(Random::Shared().Real());
  if (DEBUG_forceSymbolReward) return plain(Type::SYMBOL, GetAmountFromPayTable(symbolPayTable));

  if (level == 0 && fixedRewardCount >= 0 && fixedRewardCount < std::ssize(fixedDiskLuckReward)) {
    DiskLuckReward fixed = fixedDiskLuckReward[static_cast<std::size_t>(fixedRewardCount)];
    if (fixed.rewardType == Type::CASH) fixed.amount = CashOn(level, fixed.amount);
    return {fixed, 0};
  }

  const VortelMasterConfig& config = Config<VortelMasterConfig>();
  const bool introducesSymbols = config.IsSymbolEventEnabled && config.symbolEventUnlockLevel == 2;
  if (introducesSymbols && successfulPlayCount == 2 && level == 1 && !symbolPayTable.empty()) {
    return plain(Type::SYMBOL, symbolPayTable.back().amount);
  }

  const DiskRewardDistribution& chances = DistributionOf(level);
  float sum = chances.cash;
  if (draw <= sum) {
    const int base = GetAmountFromPayTable(cashPayTable);
    return {{CashOn(level, base), Type::CASH}, base};
  }
  if (draw <= (sum += chances.energy)) return plain(Type::ENERGY, GetAmountFromPayTable(energyPayTable));
  if (draw <= (sum += chances.token)) return plain(Type::TOKEN, GetAmountFromPayTable(tokenPayTable));
  if (draw <= (sum += chances.attack)) return plain(Type::ATTACK, GetAttackReward(level).rewardCash);
  if (draw <= (sum += chances.steal)) return plain(Type::STEAL, GetStealReward(level).rewardCash);
  if (draw <= (sum += chances.shield)) return plain(Type::SHIELD, GetAmountFromPayTable(shieldPayTable));
  if (draw <= (sum += chances.symbol)) return plain(Type::SYMBOL, GetAmountFromPayTable(symbolPayTable));
  return plain(Type::CASH, 100);
}

TowerRewardInfo Economy::GetTowerReward(int level) const {
  return {.rewardEnergy = RewardOf(level).energy, .rewardCash = RewardOf(level).cash};
}
TowerRewardInfo Economy::GetSegmentReward(int level) const {
  return {.rewardStar = RewardOf(level).eachSegmentRewardStar};
}
TowerRewardInfo Economy::GetSegmentFinishReward(int level) const {
  return {.rewardEnergy = RewardOf(level).segmentRewardEnergy, .rewardStar = RewardOf(level).eachSegmentRewardStar};
}
TowerRewardInfo Economy::GetAttackReward(int level) const {
  return {.rewardCash = CashOn(level, GetAmountFromPayTable(attackPayTable))};
}
TowerRewardInfo Economy::GetStealReward(int level) const {
  return {.rewardCash = CashOn(level, GetAmountFromPayTable(stealPayTable))};
}

bool Economy::IsForceAttackFail(int level, int fixedRewardCount) const {
  return level == 0 && fixedRewardCount >= 0 && fixedRewardCount < std::ssize(fixedDiskLuckReward) &&
         fixedDiskLuckReward[static_cast<std::size_t>(fixedRewardCount)].amount == 0;
}

}  // namespace game
