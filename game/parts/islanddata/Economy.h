#pragma once
#include <string>
#include <utility>
#include <vector>

#include "base/Record.h"

namespace game {

// A reward of the luck disk, the wheel at the end of a round.
struct DiskLuckReward {
  enum class RewardType { ATTACK, STEAL, ENERGY, CASH, TOKEN, SHIELD, SYMBOL };
  int amount = 0;
  RewardType rewardType = RewardType::CASH;
  static const base::Record& Fields();
};
const base::EnumNames& NamesOf(DiskLuckReward::RewardType);
using FixedDiskLuckReward = DiskLuckReward;  // for the first rounds

struct DiskRewardDistribution {  // probabilities of the luck disk's rewards; the rest up to 1 gives 100 cash
  float steal = 0, attack = 0, cash = 0, shield = 0, energy = 0, token = 0, symbol = 0;
  static const base::Record& Fields();
};

// The rewards of an island.
struct TowerReward {
  int cash = 0, energy = 0;        // for completing the island
  float rewardCashMultiplier = 1;  // for cash from the luck disk, from attacks and from thefts
  int segmentRewardEnergy = 0;     // for the last level of a building
  int eachSegmentRewardStar = 0;   // for each level
  float energyToCoinRatio = 1;     // cash value of one energy
  static const base::Record& Fields();
};

struct SegmentCost {       // costs of a building
  std::vector<int> costs;  // for each level
  static const base::Record& Fields();
};
struct Segments {  // buildings of an island
  std::vector<SegmentCost> segments;
  static const base::Record& Fields();
};

struct PayTableItem {
  float percent = 0;  // probability, 0 to 1; the sum of a table is 1
  int amount = 0;
  static const base::Record& Fields();
};

// A step of the symbol event. Pays energy if that is above 0, otherwise cash.
struct SymbolEventReward {
  int energy = 0, cash = 0;
  int effort = 0;  // symbols to collect for this step alone
  DiskLuckReward::RewardType GetRewardType() const;
  int GetRewardAmount() const;
  static const base::Record& Fields();
};

struct TowerRewardInfo {
  int upgradeCost = 0, rewardEnergy = 0, rewardStar = 0, rewardToken = 0, rewardCash = 0, rewardShield = 0;
};

// Prices and rewards of the second mode, from "tables/island/economy.json". `level` is the number of an island, from 0.
class Economy {
 public:
  static Economy& Current();  // selected by EconomyAdaptor

  std::string name;
  float attackFailRate = 0.5f;  // probability that a rival's shield blocks an attack
  int initialStar = 0, initialToken = 0, initialCash = 0, initialEnergy = 50;
  int energyMax = 50, energyFillAmount = 5, energyTime = 60;  // `energyFillAmount` is added every `energyTime` minutes
  // One for each island. All further islands use the last one.
  std::vector<DiskRewardDistribution> diskRewardDistributions;
  std::vector<TowerReward> towerRewards;
  std::vector<Segments> towers;
  std::vector<PayTableItem> cashPayTable, tokenPayTable, energyPayTable, attackPayTable, stealPayTable, shieldPayTable,
      symbolPayTable;
  std::vector<FixedDiskLuckReward> fixedDiskLuckReward;        // for the first rounds on the first island
  std::vector<int> energyWorthCashPacks = {1, 1, 1, 1, 1, 1};  // value of the shop's cash packs, in energy
  int timeSymbolEvent = 0;                                     // hours; 0 means 48
  std::vector<SymbolEventReward> symbolEventRewards;  // after the end, its last two steps repeat with growing values
  // Each repetition multiplies effort and reward of these two steps by these factors.
  float cashSeriesEffort = 0, cashSeriesReward = 0, energySeriesEffort = 0, energySeriesReward = 0;
  bool DEBUG_forceSymbolReward = false;

  // Draws the reward of the luck disk. Pass the values of PlayerInfo. The second value is the amount from the pay
  // table, which decides the picture of the reward; 0 for a fixed reward.
  std::pair<DiskLuckReward, int> GetDiskLuckReward(int level, int fixedRewardCount, int successfulPlayCount) const;
  static int GetAmountFromPayTable(const std::vector<PayTableItem>& payTable);

  const TowerReward& RewardOf(int level) const;  // like SegmentsOf and DistributionOf, clamps `level`
  const std::vector<SegmentCost>& SegmentsOf(int level) const;
  const DiskRewardDistribution& DistributionOf(int level) const;
  TowerRewardInfo GetTowerReward(int level) const;          // for completing an island
  TowerRewardInfo GetSegmentReward(int level) const;        // for the next level of a building
  TowerRewardInfo GetSegmentFinishReward(int level) const;  // for the last level of a building
  TowerRewardInfo GetAttackReward(int level) const;
  TowerRewardInfo GetStealReward(int level) const;
  bool IsForceAttackFail(int level, int fixedRewardCount) const;  // true: this attack must fail (fixedDiskLuckReward)
  void DEBUGForceSymbolRewardToggle() { DEBUG_forceSymbolReward = !DEBUG_forceSymbolReward; }

  static const base::Record& Fields();

  void Mend();  // call after reading: corrects invalid values

 private:
  int CashOn(int level, int amount) const;  // with the island's multiplier
};

}  // namespace game
