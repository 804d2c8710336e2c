#include <gtest/gtest.h>

#include "engine/platform/Files.h"
#include "game/Game.h"
#include "game/config/BallConfigs.h"
#include "game/config/CollectionConfigs.h"
#include "game/config/EconomyConfig.h"
#include "game/config/LeagueConfigs.h"
#include "game/config/LevelConfigs.h"
#include "game/config/LevelEndConfigs.h"
#include "game/config/LookConfigs.h"
#include "game/config/MapConfigs.h"
#include "game/config/MasterConfigs.h"
#include "game/config/MissionConfigs.h"
#include "game/config/ModeConfigs.h"
#include "game/config/RaceConfigs.h"
#include "game/config/RemoteConfigsData.h"
#include "game/config/ServiceConfigs.h"
#include "game/config/SkinConfigs.h"
#include "game/config/SoundConfigs.h"
#include "game/config/TowerConfigs.h"
#include "game/config/VTL_SeasonalSkinEvents.h"
#include "game/config/WorldConfigs.h"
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
