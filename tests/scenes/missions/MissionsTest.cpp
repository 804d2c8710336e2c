#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "base/Text.h"
#include "engine/Loop.h"
#include "engine/platform/Files.h"
#include "game/levels/LevelScriptableObject.h"
#include "game/meta/saga/missions/MissionsDatas.h"
#include "game/save/MissionsData.h"
#include "game/texts/LocalizationManager.h"
#include "scenes/Authored.h"
#include "scenes/missions/Missions.h"

namespace {

// What an author of a new mission may forget.
TEST(Missions, AreComplete) {
  engine::Files::SetPlayerFolder(testing::TempDir() + "missions");
  scenes::AddAll();
  const std::vector<std::string> saved = game::MissionsData().PlayerPrefsKeys();
  std::set<int> ids;
  for (const game::Mission& mission : scenes::AllMissions().allMissions) {
    SCOPED_TRACE(mission.missionName);
    ASSERT_TRUE(mission.level);
    EXPECT_TRUE(mission.missionColorTheme);
    EXPECT_TRUE(mission.levelEndPlatformPrefab);
    EXPECT_GT(mission.rewardQuantity, 0);
    EXPECT_EQ(mission.Title(), mission.missionName);
    const auto isPickUp = [](const game::BoostData& boost) { return boost.BoostPrefab().Name() == "Mission pick-up"; };
    EXPECT_GE(std::ranges::count_if(mission.level->GetBoosts(), isPickUp), 15);
    EXPECT_TRUE(ids.insert(mission.uniqueID).second) << "the id belongs to another one";
    EXPECT_THAT(saved, testing::Contains(base::Format("MissionsCompleted_{}", mission.uniqueID)));
  }
  EXPECT_FALSE(ids.empty());
  engine::Loop::Quit();
}

}  // namespace
