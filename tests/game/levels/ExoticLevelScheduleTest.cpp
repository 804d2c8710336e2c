#include <gtest/gtest.h>

#include <algorithm>

#include "base/Log.h"
#include "game/common/Game.h"
#include "game/common/config/LevelConfigs.h"
#include "game/levels/nextlevel/ExoticLevelSchedule.h"

namespace game {
namespace {

// Lists the exotic levels up to index 25, such as "10 bonus, 15 boss".
std::string Schedule() {
  std::string text;
  for (int index = 0; index <= 25; ++index) {
    if (ExoticLevelSchedule::IsScheduled(index, LevelType::ASRM)) text += std::to_string(index) + " bonus, ";
    if (ExoticLevelSchedule::IsScheduled(index, LevelType::BOSS)) text += std::to_string(index) + " boss, ";
    EXPECT_FALSE(ExoticLevelSchedule::IsScheduled(index, LevelType::NORMAL));
  }
  return text.substr(0, text.size() - std::min<std::size_t>(text.size(), 2));
}

struct Case {
  KWZRemoteConfig kinds;
  KWZExoticLevelsRemoteConfig levels;
  std::string expected;
};

TEST(ExoticLevelSchedule, AlternatesBossAndBonusLevels) {
  const Case cases[] = {
      {{}, {}, "10 bonus, 15 boss, 20 bonus, 25 boss"},
      {{.BonusLevels = false}, {}, "10 boss, 15 boss, 20 boss, 25 boss"},
      {{.BossLevels = false, .BonusLevels = false}, {}, ""},
      {{}, {.ExoticLevelsStart = 3}, "2 bonus, 5 boss, 10 bonus, 15 boss, 20 bonus, 25 boss"},
      {{}, {.BossMinimumLevel = 18}, "10 bonus, 20 bonus, 25 boss"},
      {{}, {.BossMinimumLevel = 0}, "10 bonus, 15 boss, 20 bonus, 25 boss"},
  };
  for (const Case& test : cases) {
    const ConfigOverride kinds(test.kinds);
    const ConfigOverride levels(test.levels);
    EXPECT_EQ(Schedule(), test.expected);
  }
}

TEST(ExoticLevelSchedule, IsEmptyWithAnInvalidSeparation) {
  const ConfigOverride levels(KWZExoticLevelsRemoteConfig{.ExoticLevelsSeparation = 0});
  const LogCapture log;
  EXPECT_EQ(Schedule(), "");
  EXPECT_TRUE(log.Has("[ExoticLevelSchedule] Invalid ExoticLevelsSeparation=0. Skipping BOSS at level 16."));
  const LogCapture counted;
  EXPECT_EQ(ExoticLevelSchedule::CountBefore(343, LevelType::BOSS), 0);
  EXPECT_EQ(std::ranges::count(counted.text, '\n'), 1) << "the error must be logged once, not for each level";
}

}  // namespace
}  // namespace game
