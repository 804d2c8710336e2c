#include "game/common/save/CollectionsData.h"
#include "game/common/save/LeagueData.h"
#include "game/common/save/MissionsData.h"
#include "game/common/save/OnboardingData.h"
#include "game/common/save/ProfileData.h"
#include "game/common/save/ProgressData.h"
#include "game/common/save/RaceData.h"
#include "game/common/save/SkinsData.h"
#include "game/common/save/StatsData.h"
#include "game/common/save/WalletData.h"
#include "game/levels/LevelChoice.h"
#include "tests/game/common/save/SaveTest.h"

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
