/*
 * Compares the stored level with the configured one. The comparison is strict: if 5 is configured,
 * 5 gives false and 6 true.
 */
#include "game/run/ballskins/IBallShop.h"

#include "engine/platform/Preferences.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"

namespace game {
ENUM_NAMES(ETrackingEventActionFrom, MAINVIEW, WINVIEW, WHEELOFFORTUNE, SHOPPAGE2, WINBALL)

bool IBallShop::IsShopIntroduced() {
  return Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL) > Config<GeneralConfig>().ShopIntroductionLevel;
}

}  // namespace game
