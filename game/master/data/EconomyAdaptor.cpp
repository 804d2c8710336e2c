#include "game/master/data/EconomyAdaptor.h"

#include <algorithm>
#include <ranges>
#include <string_view>
#include <utility>

#include "base/Log.h"
#include "game/Game.h"
#include "game/kits/Table.h"
#include "game/master/data/Economy.h"

namespace game {

// The usual table, and others that name only what they have otherwise.
static constexpr const char* usualFile = "tables/economy.json";
static constexpr const char* files[] = {"tables/economy-generous.json"};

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

Economy* EconomyAdaptor::Find(const std::string& name) const {
  const auto latestFirst = economies | std::views::reverse;
  const auto found = std::ranges::find(latestFirst, name, &Economy::name);
  return found == latestFirst.end() ? nullptr : *found;
}

void EconomyAdaptor::SetCurrentEconomy(const std::string& key) {
  constexpr std::string_view withoutTokens = "_no";
  if (Economy* const wanted = Find(key)) {
    economy = wanted;
    return;
  }
  if (Economy* const usual = Find(defaultEconomy)) {
    economy = usual;
  } else {
    LogError("There is neither a table of prices {} nor {}", key, defaultEconomy);
  }
  if (!key.ends_with(withoutTokens)) return;
  const Economy* const base = Find(key.substr(0, key.size() - withoutTokens.size()));
  auto& table = *new Economy(base ? *base : *economy);
  table.name = key;
  for (DiskRewardDistribution& chances : table.diskRewardDistributions) chances.cash += std::exchange(chances.token, 0);
  int cash = 100;
  for (FixedDiskLuckReward& reward : table.fixedDiskLuckReward) {
    using enum DiskLuckReward::RewardType;
    if (reward.rewardType == CASH) cash = reward.amount;
    if (reward.rewardType == TOKEN) reward = {.amount = cash, .rewardType = CASH};  // as much as the last time
  }
  economies.push_back(&table);
  economy = &table;
}

}  // namespace game
