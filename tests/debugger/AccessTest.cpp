#include <gtest/gtest.h>

#include "debugger/AccessProcess.h"

using debugger::AccessProcess;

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
      {"a player", {.installMode = "Store", .version = "1.9.0", .publishedVersion = "1.9"}, Unregistered},
      {"a player without internet", {.installMode = "Store", .version = "1.9", .isOnline = false}, Offline},
      {"a registered device", {.installMode = "Store", .isTestDevice = true}, Open},
      {"a game without tuning", {.installMode = "Store", .isTuned = false}, Open},
      {"a version to come", {.installMode = "Store", .version = "1.10", .publishedVersion = "1.9.3"}, Open},
      {"an old version", {.installMode = "Store", .version = "1.9", .publishedVersion = "1.10"}, Unregistered},
  };
  for (const auto& one : cases) EXPECT_EQ(AccessProcess::Ask(one.facts), one.answer) << one.who;
}
