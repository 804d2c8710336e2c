#include <gtest/gtest.h>

#include "base/Log.h"
#include "debugger/AccessProcess.h"
#include "debugger/DynamicDifficultyOverrides.h"

using debugger::AccessProcess;
using Overrides = debugger::DynamicDifficultyOverrides;
using game::VTL_DynamicDifficultyConfig;

TEST(Access, IsForTestersOnly) {
  using enum AccessProcess::Answer;
  const struct {
    const char* who;
    AccessProcess::Facts facts;
    AccessProcess::Answer answer;
  } cases[] = {
      {"a developer", {.installMode = "DeveloperBuild"}, Open},
      {"a tester of the next version", {.installMode = "Adhoc"}, Open},
      {"a player", {.installMode = "Store", .version = "1.9", .publishedVersion = "1.9"}, Unregistered},
      {"a player without internet", {.installMode = "Store", .version = "1.9", .isOnline = false}, Offline},
      {"a registered device", {.installMode = "Store", .isTestDevice = true}, Open},
      {"a game without tuning", {.installMode = "Store", .isTuned = false}, Open},
      {"a version to come", {.installMode = "Store", .version = "1.10", .publishedVersion = "1.9.3"}, Open},
      {"an old version", {.installMode = "Store", .version = "1.9", .publishedVersion = "1.10"}, Unregistered},
  };
  for (const auto& one : cases) EXPECT_EQ(AccessProcess::Ask(one.facts), one.answer) << one.who;
}

TEST(DifficultyOverrides, TakeWhatFitsAndGiveItBack) {
  const base::LogCapture log;
  const struct {
    const char *field, *value, *expected;
    bool fits;
  } cases[] = {
      {"isEnabled", "TRUE", "true", true},    {"isEnabled", "1", "true", false}, {"fromLevel", " +5 ", "5", true},
      {"fromLevel", "2.5", "5", false},       {"fromLevel", "", "5", false},     {"easyTarget1", "0,25", "0.25", true},
      {"easyTarget1", "1e99", "0.25", false}, {"mode", "a,b", "a,b", true},      {"nothing", "1", "", false},
  };
  for (const auto& one : cases) {
    EXPECT_EQ(Overrides::Set<VTL_DynamicDifficultyConfig>(one.field, one.value), one.fits) << one.field << one.value;
    EXPECT_EQ(Overrides::Get<VTL_DynamicDifficultyConfig>(one.field), one.expected);
  }
  EXPECT_EQ(Overrides::Count(), 4);
  Overrides::ResetToRemote();
  EXPECT_EQ(Overrides::Count(), 0);
  EXPECT_EQ(game::Config<VTL_DynamicDifficultyConfig>().fromLevel, VTL_DynamicDifficultyConfig().fromLevel);
}
