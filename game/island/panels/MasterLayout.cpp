#include "game/island/panels/MasterLayout.h"

#include "game/common/config/Config.h"
#include "game/common/config/MasterConfigs.h"
#include "game/run/adverts/VortelAdsManager.h"

namespace game {

std::optional<MasterLayout> MasterLayoutOf(const std::string& mode) {
  if (mode == "lobby") return MasterLayout::Lobby;
  if (mode == "ingame") return MasterLayout::InGame;
  if (mode == "shop") return MasterLayout::Shop;
  if (mode == "build") return MasterLayout::Base;
  if (mode == "attack" || mode == "steal") return MasterLayout::Attack;
  return std::nullopt;
}

float RoomForBanner() {
  return Config<VortelMasterADConfig>().IsMasterBannerEnabled ? VortelAdsManager::bannerHeight : 0;
}

}  // namespace game
