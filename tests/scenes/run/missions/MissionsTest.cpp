/*
 * Checks the authored missions against the data they depend on: their level, look and reward,
 * their texts, and the keys under which progress is saved. Both tests first collect the keys that
 * MissionsData lists, then walk through the missions and expect a matching key for each. A mission
 * that is added without its text or key fails here under its own name or event.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <set>

#include "base/Text.h"
#include "engine/Loop.h"
#include "engine/platform/Files.h"
#include "game/levels/LevelScriptableObject.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/missions/MissionsDatas.h"
#include "game/run/missions/SingularMissionsConfiguration.h"
#include "game/save/sections/MissionsData.h"
#include "scenes/Authored.h"
#include "scenes/run/missions/MissionTemplates.h"

namespace {

// Checks what is easily forgotten in a new mission.
TEST(Missions, AreComplete) {
  engine::Files::SetPlayerFolder(testing::TempDir() + "missions");
  scenes::AddAll();
  const std::vector<std::string> saved = game::MissionsData().PlayerPrefsKeys();
  std::set<int> ids;
  for (const game::Mission& mission : scenes::AllMissions().allMissions) {
    SCOPED_TRACE(mission.missionName);
    // This one is an assertion because the level is dereferenced below.
    ASSERT_TRUE(mission.level);
    EXPECT_TRUE(mission.missionColorTheme);
    EXPECT_TRUE(mission.levelEndPlatformPrefab);
    EXPECT_GT(mission.rewardQuantity, 0);
    EXPECT_EQ(game::LocalizationManager::GetStringOr(mission.TitleKey(), ""), mission.missionName);
    std::vector<float> heights;
    for (const game::BoostData& boost : mission.level->GetBoosts()) {
      if (boost.BoostPrefab().Name() == "Mission pick-up") heights.push_back(boost.Position().y);
    }
    ASSERT_GE(heights.size(), 15u);
    std::ranges::sort(heights, std::greater());
    // The heights are sorted from top to bottom, so index 14 is the 15th pick-up on the way down
    // and the last entry is the lowest. With exactly 15 pick-ups both are the same and the
    // difference is 0.
    EXPECT_LT(heights[14] - heights.back(), 20)
        << "the 15th pick-up is so high that the mission is complete long before the finish";
    EXPECT_TRUE(ids.insert(mission.uniqueID).second) << "another mission has the same id";
    EXPECT_THAT(saved, testing::Contains(base::Format("MissionsCompleted_{}", mission.uniqueID)));
  }
  // An empty list of missions would skip all the checks in the loop.
  EXPECT_FALSE(ids.empty());
  engine::Loop::Quit();
}

TEST(Missions, SmallMissionsAreComplete) {
  engine::Files::SetPlayerFolder(testing::TempDir() + "missions");
  const std::vector<std::string> saved = game::MissionsData().PlayerPrefsKeys();
  // The loop takes a copy because Initialize works on the mission itself.
  for (game::SingularMissionConfig mission : scenes::SmallMissions().Missions) {
    SCOPED_TRACE(mission.Event);
    mission.Initialize(75);
    EXPECT_FALSE(mission.IsComplete()) << "the mission needs a target above 0";
    EXPECT_EQ(game::LocalizationManager::GetStringOr("MISSION_" + mission.Event, ""), mission.Description);
    EXPECT_THAT(saved, testing::Contains(mission.MissionProgressPrefKey + mission.Event))
        << "add this event to MissionsData::KnownSingularEvents";
  }
  engine::Loop::Quit();
}

}  // namespace
