#pragma once
#include <map>
#include <string>
#include <vector>

#include "sdk/analytics/Properties.h"

namespace server {

// Converts amounts by item to the list format of the live features' analytics events.
inline std::vector<sdk::Properties> RewardItems(const std::map<std::string, int>& amounts) {
  std::vector<sdk::Properties> items;
  for (const auto& [item, amount] : amounts) items.push_back({{"item", item}, {"nb_units", amount}});
  return items;
}

}  // namespace server
