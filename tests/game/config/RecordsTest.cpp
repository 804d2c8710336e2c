#include <gtest/gtest.h>

#include "game/config/EconomyConfig.h"
#include "game/config/LevelConfigs.h"
#include "game/config/MetaConfigs.h"
#include "game/config/RunConfigs.h"
#include "game/config/ServiceConfigs.h"
#include "game/config/VTL_SeasonalSkinEvents.h"

namespace game {

// A field that its record does not list would silently keep its default, whatever the remote configuration says.
TEST(Records, ListAllTheirFields) {
  const RemoteConfigsData data;
#define CHECK_RECORD(Type, field) EXPECT_EQ(UnlistedFields(*data.field), "") << #Type;
#define CHECK_NAMED_LIKE_ITS_CLASS(Type) CHECK_RECORD(Type, Type)
  REMOTE_CONFIGS(CHECK_NAMED_LIKE_ITS_CLASS)
  LOCAL_CONFIGS(CHECK_RECORD)
}

}  // namespace game
