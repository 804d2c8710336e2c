#pragma once
#include <string>
#include <utility>
#include <vector>

#include "base/Record.h"

namespace game {

// What a round can bring.
struct DiskLuckReward {
  enum class RewardType { ATTACK, STEAL, ENERGY, CASH, TOKEN, SHIELD, SYMBOL };
  int amount = 0;
  RewardType rewardType = RewardType::CASH;
  static const base::Record& Fields();
};
const base::EnumNames& NamesOf(DiskLuckReward::RewardType);
using FixedDiskLuckReward = DiskLuckReward;  // of the first rounds

struct DiskRewardDistribution {  // chances of the luck disk; what is left to 1 is 100 cash
  float steal = 0, attack = 0, cash = 0, shield = 0, energy = 0, token = 0, symbol = 0;
  static const base::Record& Fields();
};

// Of an island.
struct TowerReward {
  int cash = 0, energy = 0;        // for completing it
  float rewardCashMultiplier = 1;  // of all cash that is won while it is built
  int segmentRewardEnergy = 0;     // for the last level of a building
  int eachSegmentRewardStar = 0;   // for each level
  float energyToCoinRatio = 1;     // cash worth of one energy
  static const base::Record& Fields();
};

struct SegmentCost {       // of a building
  std::vector<int> costs;  // of each level
  static const base::Record& Fields();
};
struct Segments {  // of an island
  std::vector<SegmentCost> segments;
  static const base::Record& Fields();
};

struct PayTableItem {
  float percent = 0;  // 0 to 1; all of a table add up to 1
  int amount = 0;
  static const base::Record& Fields();
};

// A step of the symbol event: cash, or energy when there is any.
struct SymbolEventReward {
  int energy = 0, cash = 0;
  int effort = 0;  // symbols
  DiskLuckReward::RewardType GetRewardType() const;
  int GetRewardAmount() const;
  static const base::Record& Fields();
};

struct TowerRewardInfo {
  int upgradeCost = 0, rewardEnergy = 0, rewardStar = 0, rewardToken = 0, rewardCash = 0, rewardShield = 0;
};

// All prices and rewards of the second mode, from "tables/economy.json". Levels are islands, from 0.
class Economy {
 public:
  static Economy& Current();  // EconomyAdaptor has chosen it

  std::string name;
  float attackFailRate = 0.5f;  // how often a rival's shield blocks the player
  int initialStar = 0, initialToken = 0, initialCash = 0, initialEnergy = 50;
  int energyMax = 50, energyFillAmount = 5, energyTime = 60;    // so much comes each `energyTime` minutes
  std::vector<DiskRewardDistribution> diskRewardDistributions;  // of each island; the last one goes on
  std::vector<TowerReward> towerRewards;
  std::vector<Segments> towers;
  std::vector<PayTableItem> cashPayTable, tokenPayTable, energyPayTable, attackPayTable, stealPayTable, shieldPayTable,
      symbolPayTable;
  std::vector<FixedDiskLuckReward> fixedDiskLuckReward;        // on the first island
  std::vector<int> energyWorthCashPacks = {1, 1, 1, 1, 1, 1};  // of the shop
  int timeSymbolEvent = 0;                                     // hours; 0: 48
  std::vector<SymbolEventReward> symbolEventRewards;           // the last two, for energy and for cash, go on growing
  float cashSeriesEffort = 0, cashSeriesReward = 0, energySeriesEffort = 0, energySeriesReward = 0;  // growth past them
  bool DEBUG_forceSymbolReward = false;

  // What the luck disk brings, and the amount before the island's multiplier; 0 for one of the fixed first rounds.
  std::pair<DiskLuckReward, int> GetDiskLuckReward(int level, int fixedRewardCount, int successfulPlayCount) const;
  static int GetAmountFromPayTable(const std::vector<PayTableItem>& payTable);

  const TowerReward& RewardOf(int level) const;  // also past the end of the list
  const std::vector<SegmentCost>& SegmentsOf(int level) const;
  const DiskRewardDistribution& DistributionOf(int level) const;
  TowerRewardInfo GetTowerReward(int level) const;          // for completing it
  TowerRewardInfo GetSegmentReward(int level) const;        // for a building's next level
  TowerRewardInfo GetSegmentFinishReward(int level) const;  // for its last one
  TowerRewardInfo GetAttackReward(int level) const;
  TowerRewardInfo GetStealReward(int level) const;
  bool IsForceAttackFail(int level, int fixedRewardCount) const;  // an attack of the first rounds that has to miss
  void DEBUGForceSymbolRewardToggle() { DEBUG_forceSymbolReward = !DEBUG_forceSymbolReward; }

  static const base::Record& Fields();

  void Mend();  // once it was read

 private:
  int CashOn(int level, int amount) const;  // with the multiplier of that island
};

}  // namespace game
