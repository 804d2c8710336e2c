#include "game/parts/islanddata/EconomyAdaptor.h"

#include <string_view>
#include <utility>

#include "base/Log.h"
#include "game/common/Game.h"
#include "game/common/helpers/Table.h"
#include "game/parts/islanddata/Economy.h"

namespace game {

// The default table, and tables that contain only their differences.
static constexpr const char* usualFile = "tables/island/economy.json";
static constexpr const char* files[] = {"tables/island/economy-generous.json"};

EconomyAdaptor& EconomyAdaptor::Instance() {
  static EconomyAdaptor& adaptor = *new EconomyAdaptor;
  return adaptor;
}

EconomyAdaptor::EconomyAdaptor() {
  economies.push_back(&ReadTable<Economy>(usualFile));
  for (const char* file : files) economies.push_back(&ReadTable(file, *economies.front()));
  for (Economy* const one : economies) one->Mend();
  economy = economies.front();
  SetCurrentEconomy(defaultEconomy);
}

// Returns a copy of the table with cash in place of tokens. In the fixed rewards of the first rounds, the amount is
// that of the last cash reward before.
static Economy& WithoutTokens(const Economy& usual, const std::string& name) {
  using enum DiskLuckReward::RewardType;
  auto& table = *new Economy(usual);
  table.name = name;
  for (DiskRewardDistribution& chances : table.diskRewardDistributions) chances.cash += std::exchange(chances.token, 0);
  int cash = 100;
  for (FixedDiskLuckReward& reward : table.fixedDiskLuckReward) {
    if (reward.rewardType == CASH) cash = reward.amount;
    if (reward.rewardType == TOKEN) reward = {.amount = cash, .rewardType = CASH};
  }
  return table;
}

void EconomyAdaptor::SetCurrentEconomy(const std::string& key) {
  constexpr std::string_view withoutTokens = "_no";
  Economy* wanted = FindTable(economies, key);
  const bool isMissing = !wanted && key.ends_with(withoutTokens);
  if (isMissing) wanted = FindTable(economies, key.substr(0, key.size() - withoutTokens.size()));
  if (!wanted) wanted = FindTable(economies, defaultEconomy);
  if (!wanted) LogError("Neither the price table {} nor {} exists; the present table stays", key, defaultEconomy);
  if (wanted) economy = wanted;
  if (isMissing) economy = economies.emplace_back(&WithoutTokens(*economy, key));
}

}  // namespace game
