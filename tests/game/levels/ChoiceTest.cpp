#include "game/levels/nextlevel/LevelChoice.h"
#include "game/save/sections/CollectionsData.h"
#include "game/save/sections/LeagueData.h"
#include "game/save/sections/MissionsData.h"
#include "game/save/sections/OnboardingData.h"
#include "game/save/sections/ProfileData.h"
#include "game/save/sections/ProgressData.h"
#include "game/save/sections/RaceData.h"
#include "game/save/sections/SkinsData.h"
#include "game/save/sections/StatsData.h"
#include "game/save/sections/WalletData.h"
#include "tests/game/save/SaveTest.h"

namespace game {
namespace {

// The preference must be deleted. A stored 0 would request a mission.
TEST_F(SaveTest, AMissionEndedOnAnotherPhoneIsNotRequestedHere) {
  Preferences::Set("Mission", 1);
  ProgressData progress, cloud;
  ASSERT_TRUE(progress.ReadJson(R"({"MaxLevel":30,"Mission":true})") && cloud.ReadJson(R"({"MaxLevel":33})"));
  progress.MergeWith(&cloud);
  progress.WriteToPlayerPrefs();
  EXPECT_EQ(LevelChoice::Mission(), MissionChoice::None);
}

}  // namespace
}  // namespace game
