// New levels of ready-made rings.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/Log.h"
#include "base/Text.h"
#include "game/levels/LevelGeneratorSettings.h"
#include "game/levels/RingBands.h"
#include "game/levels/making/LevelMaker.h"
#include "game/levels/making/LevelTemplateScriptableObject.h"
#include "scenes/run/Rings.h"
#include "tests/scenes/levels/AddAllOnce.h"

namespace game {
namespace {

struct LevelMakerTest : testing::Test {
  static void SetUpTestSuite() { AddAllOnce(); }
  LevelMaker maker{scenes::RingPools(), scenes::RingBands()};
};

TEST_F(LevelMakerTest, MixesRingsByTemplate) {
  LevelTemplateScriptableObject wanted;
  wanted.rules = {{.pool = 2, .chances = 1}};
  wanted.minLevelLength = wanted.maxLevelLength = 30;
  wanted.boostChances = wanted.rewardChances = 100;
  wanted.maxBoostsPerLevel = 2;
  wanted.minPlatformsBetweenBoosts = 7;
  wanted.rewardAfter = 5;
  wanted.maxRewardPerLevel = 2;
  const LevelScriptableObject level = maker.FromTemplate(wanted);
  EXPECT_EQ(level.GetPlatforms().size(), 30u) << "runs of rings must count for the length of the level";
  EXPECT_EQ(level.GetBoosts().size(), 2u);
  int inRuns = 0;
  for (const PlatformData& ring : level.GetPlatforms()) inRuns += ring.PlatformDifficulty() == 0;
  EXPECT_GE(inRuns, 2 * wanted.rewardMinLength);
  EXPECT_LE(inRuns, 2 * wanted.rewardMaxLength);
}

TEST_F(LevelMakerTest, LegacyLevelsHaveTheRingsOfTheTower) {
  for (const auto& [index, run] : {std::pair(5, 0), std::pair(6, 10), std::pair(200, 0)}) {
    const int rings = RingBands::RingsOfLevel(scenes::RingBands(), std::min(index, 90))->Total();
    EXPECT_EQ(maker.Legacy(index).GetPlatforms().size(), static_cast<std::size_t>(rings + run)) << index;
  }
  EXPECT_EQ(maker.Boss().GetPlatforms().size(), 6 * 10 + 5u);
}

TEST_F(LevelMakerTest, NumbersTheLevelsOfABatch) {
  const auto names = [](const LevelMaker::Batch& batch) {
    std::string all = batch.folderName + ":";
    for (const LevelScriptableObject& level : batch.levels) {
      EXPECT_FALSE(level.GetPlatforms().empty()) << level.name;
      all += " " + level.name + (level.isBonus ? "*" : "");
    }
    return all;
  };
  const LogCapture log;
  maker.groupName = "New";
  maker.fileNameStartAt = 7;
  maker.numberOfLevels = 3;
  EXPECT_TRUE(maker.GenerateLevelsFromTemplate().levels.empty());
  maker.templatesComposition = {{.name = "slow", .rules = {{.pool = 0}}}, {.name = "fast", .rules = {{.pool = 1}}}};
  EXPECT_EQ(names(maker.GenerateLevelsFromTemplate()), "LevelGroup_New: slow7 fast8 slow9");
  EXPECT_EQ(names(maker.GenerateLegacyLevels()), "Legacy_New: Legacy_New10* Legacy_New11 Legacy_New12*");
  EXPECT_EQ(names(maker.GenerateBossLevels()), "Boss_New: Boss_New13 Boss_New14 Boss_New15");
  EXPECT_EQ(names(maker.GenerateASMRLevels()), "ASMR_New: ASMR_New16* ASMR_New17* ASMR_New18*");
  EXPECT_EQ(maker.GetCurrentLevel().name, "ASMR_New18");
  maker.groupName = "";
  EXPECT_TRUE(maker.GenerateLevelsFromTemplate().levels.empty());
  EXPECT_EQ(maker.fileNameStartAt, 19);
  EXPECT_EQ(log.text,
            "Error: Level Template is missing ! Please Assign a Template in LevelGenerator\n"
            "Error: Incorrect Inputs\n");
}

TEST_F(LevelMakerTest, BuildsALevelRingByRing) {
  maker.GenerateNewLevel("old");
  maker.GenerateStairs(4, 0, 2, 15, 1, -4.5f, -15);
  maker.GenerateNewLevel("new");
  maker.AddPlatform(1, 2, 200, -15);
  maker.GenerateStairs(4, 1, 3, 10, -1, -4.5f, -15);
  maker.AddBoost({0, -10, 0}, Rotation::Yaw(90));
  const LevelScriptableObject& level = maker.GetCurrentLevel();
  EXPECT_EQ(level.name, "new");
  EXPECT_EQ(level.GetBoosts().size(), 1u);
  std::string rings;
  for (const PlatformData& ring : level.GetPlatforms()) {
    rings += Format("{}/{} {} {}, ", ring.PlatformDifficulty(), ring.PlatformID(), ring.platformAngle, ring.offset);
  }
  EXPECT_EQ(rings, "1/2 200 -15, 4/1 30 -4.5, 4/1 20 -4.5, 4/1 10 -15, ")
      << "stairs must continue where the previous stairs ended";

  for (const auto& [pool, type] : {std::pair(-1, PlatformType::Special), std::pair(0, PlatformType::Begin),
                                   std::pair(5, PlatformType::Boss), std::pair(6, PlatformType::Special)}) {
    EXPECT_EQ(LevelMaker::PoolIdToPlatformType(pool), type) << pool;
  }
  EXPECT_FALSE(LevelMaker::FrequencyChance(0));
  EXPECT_TRUE(LevelMaker::FrequencyChance(1.01f));
}

TEST_F(LevelMakerTest, LogsWhichRingsAreMissing) {
  const PlatformsPoolScriptableObject one{.ID = 5, .platforms = {scenes::RingPools()[5]->platforms[0]}};
  const std::vector<const PlatformsPoolScriptableObject*> few = {nullptr, nullptr, nullptr, nullptr, nullptr, &one};
  LevelMaker poor(few, scenes::RingBands());
  const LogCapture log;
  EXPECT_TRUE(poor.Bonus().GetPlatforms().empty());
  EXPECT_TRUE(poor.Boss().GetPlatforms().empty());
  EXPECT_TRUE(maker.FromTemplate({.name = "bare", .rules = {}}).GetPlatforms().empty());
  EXPECT_FALSE(maker.FromTemplate({.name = "half", .rules = {{.pool = 99}, {.pool = 1}}}).GetPlatforms().empty());
  EXPECT_EQ(
      log.text,
      "Error: Cannot make a bonus level: it needs two kinds of rings in pool 5.\nError: Cannot make a level: pool 2 "
      "has no rings.\nError: The template 'bare' names no rings.\nError: Cannot make a level: pool 99 has no rings.\n");
  EXPECT_GT(maker.Bonus().GetPlatforms().size(), 200u);
}

}  // namespace
}  // namespace game
