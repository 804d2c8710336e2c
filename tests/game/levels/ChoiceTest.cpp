#include "game/levels/nextlevel/LevelChoice.h"
#include "game/save/CollectionsData.h"
#include "game/save/LeagueData.h"
#include "game/save/MissionsData.h"
#include "game/save/OnboardingData.h"
#include "game/save/ProfileData.h"
#include "game/save/ProgressData.h"
#include "game/save/RaceData.h"
#include "game/save/SkinsData.h"
#include "game/save/StatsData.h"
#include "game/save/WalletData.h"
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
