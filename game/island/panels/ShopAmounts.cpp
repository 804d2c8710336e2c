#include "game/island/panels/ShopAmounts.h"

#include <vector>

#include "game/common/config/Config.h"
#include "game/common/config/MasterConfigs.h"
#include "game/parts/islanddata/Economy.h"
#include "game/parts/islanddata/PlayerInfo.h"

namespace game {

// Index from 0; -1 for other products.
static int PackIndex(const std::string& productId, const std::string& kind) {
  constexpr int packs = 6;
  for (int i = 0; i < packs; ++i) {
    if (productId.ends_with(kind + std::to_string(i + 1))) return i;
  }
  return -1;
}

// A paid product must never be empty: uses the default amount if the list is too short or has no amount.
static int AmountAt(int pack, const std::vector<int>& amounts, const std::vector<int>& usual) {
  const auto place = static_cast<std::size_t>(pack);
  return place < amounts.size() && amounts[place] > 0 ? amounts[place] : usual.at(place);
}

int ShopAmount(const std::string& productId) {
  const auto& config = Config<VortelMasterConfig>();
  const Economy& economy = Economy::Current();
  const int energy = PackIndex(productId, "hammerpack"), cash = PackIndex(productId, "cashpack");
  if (energy >= 0) return AmountAt(energy, config.energyPacks, VortelMasterConfig().energyPacks);
  if (cash < 0) return config.amountEnergyReward;
  const int ratio = static_cast<int>(economy.RewardOf(PlayerInfo::Instance().currentTowerLevel).energyToCoinRatio);
  return AmountAt(cash, economy.energyWorthCashPacks, Economy().energyWorthCashPacks) * ratio;
}

}  // namespace game
