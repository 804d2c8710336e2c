#include <gtest/gtest.h>

#include "engine/platform/Files.h"
#include "game/common/Game.h"
#include "game/common/config/BallConfigs.h"
#include "game/common/config/CollectionConfigs.h"
#include "game/common/config/EconomyConfig.h"
#include "game/common/config/LeagueConfigs.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/config/LevelEndConfigs.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/config/MapConfigs.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/config/RaceConfigs.h"
#include "game/common/config/RemoteConfigsData.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/config/SkinConfigs.h"
#include "game/common/config/SoundConfigs.h"
#include "game/common/config/TowerConfigs.h"
#include "game/common/config/VTL_SeasonalSkinEvents.h"
#include "game/common/config/WorldConfigs.h"
#include "sdk/ads/AdDisplayConditions.h"

namespace game {
using sdk::AdFrequencyConfiguration;

// The tuning cannot change a field that is missing in the list of its record.
TEST(Records, ListAllTheirFields) {
  const RemoteConfigsData data;
#define CHECK(Type, name) EXPECT_EQ(UnlistedFields(*data.name), "") << #Type;
  ALL_CONFIGS(CHECK)
}

template <class Type>
void ExpectTaken(const std::string& json) {
  Type record;
  for (const auto& [field, value] : base::JsonMembers(json)) EXPECT_TRUE(base::WriteMember(record, field, value));
}

// The game ignores unknown names, so a mistake in this file would go unnoticed.
TEST(Records, AcceptEveryValueOfTheLiveTuning) {
  const auto items = base::JsonMembers(engine::Files::ReadAsset("tuning/live.json"));
  EXPECT_FALSE(items.empty());
  for (const auto& [className, json] : items) {
#define TAKE(Type, name)     \
  if (className == #Type) {  \
    ExpectTaken<Type>(json); \
    continue;                \
  }
    REMOTE_CONFIGS(TAKE)
    TAKE(AdFrequencyConfiguration, )
    ADD_FAILURE() << "the live tuning has an unknown record: " << className;
  }
}

}  // namespace game
