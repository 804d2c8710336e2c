#include "game/config/RemoteConfigsData.h"

#include "game/config/EconomyConfig.h"
#include "game/config/LevelConfigs.h"
#include "game/config/MetaConfigs.h"
#include "game/config/RunConfigs.h"
#include "game/config/ServiceConfigs.h"
#include "game/config/VTL_SeasonalSkinEvents.h"

namespace game {

RemoteConfigsData::RemoteConfigsData() {
#define CREATE(Type, field) field = std::make_shared<const game::Type>();
#define CREATE_NAMED_LIKE_ITS_CLASS(Type) CREATE(Type, Type)
  REMOTE_CONFIGS(CREATE_NAMED_LIKE_ITS_CLASS)
  LOCAL_CONFIGS(CREATE)
#undef CREATE_NAMED_LIKE_ITS_CLASS
#undef CREATE
}

}  // namespace game
