#include "game/config/RemoteConfigsData.h"

#include "game/config/EconomyConfig.h"
#include "game/config/LevelConfigs.h"
#include "game/config/MetaConfigs.h"
#include "game/config/RunConfigs.h"
#include "game/config/ServiceConfigs.h"
#include "game/config/VTL_SeasonalSkinEvents.h"

namespace game {

RemoteConfigsData::RemoteConfigsData() {
#define CREATE(Type, name) name = std::make_shared<const game::Type>();
  ALL_CONFIGS(CREATE)
#undef CREATE
}

}  // namespace game
