#include "game/run/flow/IWorldMap.h"

#include "engine/platform/Preferences.h"
#include "game/common/config/Config.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"

namespace game {

bool IWorldMap::IsReached() {
  const VortelWorldMapConfig& config = Config<VortelWorldMapConfig>();
  return !isBroken && config.IsWorldMapEnabled && Config<WorldV3Config>().isEnabled &&
         Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 0) >= config.worldMapUnlockLevel;
}

bool IWorldMap::IsAtFirstLevel() {
  return Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 0) ==
         Config<VortelWorldMapConfig>().worldMapUnlockLevel;
}

bool IWorldMap::IsNew() {
  return IsReached() && IsAtFirstLevel() && Preferences::GetInt(PlayerPrefsKeys::WORLD_NEWS_SHOWED) == 0;
}

}  // namespace game
