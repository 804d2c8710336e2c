#include <gtest/gtest.h>

#include "base/Log.h"
#include "debugger/TuningOverrides.h"
#include "debugger/pages/DynamicDifficultyOverrides.h"
#include "game/common/config/Config.h"
#include "game/common/config/ConfigTexts.h"
#include "game/common/config/LevelConfigs.h"

using debugger::TuningOverrides;
using game::ConfigTexts;
using game::VTL_DynamicDifficultyConfig;

TEST(TuningOverrides, AcceptValidValuesAndCanBeReset) {
  const base::LogCapture log;
  const std::string name = "VTL_DynamicDifficultyConfig";
  const struct {
    const char *field, *value, *expected;
    bool fits;
  } cases[] = {
      {"isEnabled", "TRUE", "true", true},   {"isEnabled", "1", "true", false},
      {"fromLevel", "7.6", "2", false},      {"fromLevel", "100,000", "2", false},
      {"fromLevel", "1e3", "2", false},      {"easyTarget1", "1", "1", true},
      {"fromLevel", " +5 ", "5", true},      {"fromLevel", "", "5", false},
      {"easyTarget1", "0,25", "0.25", true}, {"easyTarget1", "1e99", "0.25", false},
      {"mode", "a,b", "a,b", true},          {"nothing", "1", "", false},
      {"easyTarget1", "0x1", "0.25", false}, {"fromLevel", "99999999999", "5", false},
  };
  for (const auto& one : cases) {
    EXPECT_EQ(TuningOverrides::Set(name, one.field, one.value), one.fits) << one.field << one.value;
    EXPECT_EQ(ConfigTexts::Read(name, one.field), one.expected);
  }
  EXPECT_EQ(TuningOverrides::Count(name), 4);
  EXPECT_TRUE(TuningOverrides::Set(name, "mode", "true"));
  EXPECT_FALSE(ConfigTexts::IsFlag(name, "mode")) << "a text field with the value true must not become a switch";
  EXPECT_TRUE(ConfigTexts::IsFlag(name, "isEnabled"));
  EXPECT_EQ(game::Config<VTL_DynamicDifficultyConfig>().fromLevel, 5);
  TuningOverrides::Reset(name);
  EXPECT_EQ(TuningOverrides::Count(name), 0);
  EXPECT_EQ(game::Config<VTL_DynamicDifficultyConfig>().fromLevel, VTL_DynamicDifficultyConfig().fromLevel);
  EXPECT_FALSE(TuningOverrides::Set("Nobody", "fromLevel", "1"));
}

TEST(TuningOverrides, ResetToRemoteRemovesAllDifficultyOverrides) {
  using Overrides = debugger::DynamicDifficultyOverrides;
  const std::string levels = Overrides::Get(Overrides::Data, "isEnabled");
  EXPECT_TRUE(Overrides::Set(Overrides::Data, "isEnabled", levels == "true" ? "false" : "true"));
  EXPECT_TRUE(Overrides::Set(Overrides::Difficulty, "toLevel", "7"));
  EXPECT_EQ(Overrides::Count(), 2);
  Overrides::ResetToRemote();
  EXPECT_EQ(Overrides::Count(), 0);
  EXPECT_EQ(Overrides::Get(Overrides::Data, "isEnabled"), levels);
}
