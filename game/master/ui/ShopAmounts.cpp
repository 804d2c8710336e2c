#include "game/master/ui/ShopAmounts.h"

#include <vector>

#include "game/config/Config.h"
#include "game/config/MasterConfigs.h"
#include "game/master/data/Economy.h"
#include "game/master/data/PlayerInfo.h"

namespace game {

// From 0; -1 when it is none of these packs.
static int PackIndex(const std::string& productId, const std::string& kind, const std::vector<int>& packs) {
  for (std::size_t i = 0; i < packs.size(); ++i) {
    if (productId.ends_with(kind + std::to_string(i + 1))) return static_cast<int>(i);
  }
  return -1;
}

int ShopAmount(const std::string& productId) {
  const auto& config = Config<VortelMasterConfig>();
  const Economy& economy = Economy::Current();
  const int energy = PackIndex(productId, "hammerpack", config.energyPacks);
  if (energy >= 0) return config.energyPacks[static_cast<std::size_t>(energy)];
  const int cash = PackIndex(productId, "cashpack", economy.energyWorthCashPacks);
  if (cash < 0) return config.amountEnergyReward;
  const int ratio = static_cast<int>(economy.RewardOf(PlayerInfo::Instance().currentTowerLevel).energyToCoinRatio);
  return economy.energyWorthCashPacks[static_cast<std::size_t>(cash)] * ratio;
}

}  // namespace game
