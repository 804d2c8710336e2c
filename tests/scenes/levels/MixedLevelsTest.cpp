// Levels that are shuffled for each attempt.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/Log.h"
#include "base/MainThread.h"
#include "engine/Loop.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/Scene.h"
#include "game/common/config/Config.h"
#include "game/common/config/LevelConfigs.h"
#include "game/levels/LevelLibrary.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/levels/rings/TowerConfig.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/ClassicPoolsRuntimeLevelRandomizer.h"
#include "game/run/tower/LevelGenerator.h"
#include "game/run/tower/LevelManager.h"
#include "tests/scenes/levels/AddAllOnce.h"

namespace game {
namespace {
using testing::HasSubstr;

const std::string control = "LevelGroup_ClassicPools", walls = "LevelGroup_ClassicPoolsWalls";

class MixedLevels : public testing::Test {
 protected:
  static void SetUpTestSuite() { AddAllOnce(); }
  MixedLevels() {
    MainThread::Adopt();
    Files::SetPlayerFolder(testing::TempDir() + "mixed levels");
    Preferences::DeleteAll();
    Scenes::Load("MainScene");
    while (!LevelManager::Instance() || !LevelManager::Instance()->CurrentLevelSO()) Loop::RunFrame(1.0 / 60);
    for (const auto& [counts, three] : {std::pair(&curve_.beginCount, 9), std::pair(&curve_.easyCount, 12),
                                        std::pair(&curve_.midCount, 15), std::pair(&curve_.hardCount, 6)}) {
      counts->assign(37, three);  // the last one is for level 37
    }
    Base::Instance()->config = &curve_;
  }
  ~MixedLevels() override { Loop::Quit(); }

  static std::unique_ptr<const LevelScriptableObject> Make(const std::string& group, int index) {
    const LevelGroupScriptableObject& all = LevelLibrary::Group(group);
    return ClassicPoolsRuntimeLevelRandomizer::TryCreate(all, all.GetLevelByIndex(index), index);
  }
  TowerConfig curve_;
};

TEST_F(MixedLevels, FollowTheConfiguredDifficultyCurve) {
  EXPECT_EQ(Make(control, 6), nullptr) << "levels must be mixed only if the configuration enables it";
  EXPECT_EQ(Make("classic", 6), nullptr);
  const struct {
    ClassicPoolsDifficultyConfig config;
    std::array<int, 4> rings;
  } cases[] = {
      {{.Enabled = true}, {3, 4, 5, 2}},
      {{.Enabled = true, .LengthMultiplier = 2}, {4, 6, 8, 3}},
      {{.Enabled = true, .HardRingMultiplier = 2}, {3, 4, 3, 4}},
      {{.Enabled = true, .HardRingMultiplier = 9, .MinimumEasyRingShare = 9}, {3, 11, 0, 0}},
  };
  for (const auto& [config, rings] : cases) {
    const ConfigOverride bent(config);
    const auto level = Make(control, 6);
    ASSERT_TRUE(level);
    EXPECT_EQ(level->name, control + "_Runtime_07");
    std::array<int, 4> made{};
    for (const PlatformData& ring : level->GetPlatforms()) {
      ++made.at(static_cast<std::size_t>(ring.PlatformDifficulty()));
      EXPECT_TRUE(LevelGenerator::Instance()->TryGetPlatformPrefab(ring));
    }
    EXPECT_EQ(made, rings);
  }
}

TEST_F(MixedLevels, LevelsWithWallsAreAlwaysShuffled) {
  const auto level = Make(walls, 6);
  ASSERT_TRUE(level);
  ASSERT_EQ(level->GetPlatforms().size(), 14u);
  EXPECT_EQ(level->GetPlatforms().front().platformAngle, -20);
  EXPECT_EQ(level->GetPlatforms().back().offset, -18);
  for (const PlatformData& ring : level->GetPlatforms()) EXPECT_TRUE(ring.PlatformPrefab());
  const auto again = Make(walls, 6);
  const auto angles = [](const LevelScriptableObject& one) {
    std::vector<float> all;
    for (const PlatformData& ring : one.GetPlatforms()) all.push_back(ring.platformAngle);
    return all;
  };
  EXPECT_NE(angles(*level), angles(*again));
  const auto unauthored = ClassicPoolsRuntimeLevelRandomizer::TryCreate(LevelLibrary::Group(walls), nullptr, 6);
  ASSERT_TRUE(unauthored);
  EXPECT_EQ(unauthored->GetPlatforms().size(), 14u);
}

TEST_F(MixedLevels, AuthoredLevelsAreUsedWhenSomethingIsMissing) {
  // Has the effect of 30.
  const ConfigOverride on(ClassicPoolsDifficultyConfig{.Enabled = true, .CurveLevelOffset = 50});
  EXPECT_TRUE(Make(control, 6));
  const LogCapture log;
  EXPECT_EQ(Make(control, 7), nullptr);
  EXPECT_THAT(log.text, HasSubstr("difficulty curve has no entry for 37. Falling back to the baked level."));

  LevelGroupScriptableObject few = LevelLibrary::Group(walls);
  few.levels.resize(1);
  EXPECT_EQ(ClassicPoolsRuntimeLevelRandomizer::TryCreate(few, few.levels[0], 0), nullptr);
  EXPECT_THAT(log.text, HasSubstr("ClassicPoolsWalls: group is missing APK prefab '"));
}

// The rings of all players of this group.
TEST_F(MixedLevels, AreBuiltInTheTower) {
  const ConfigOverride group(KWZRemoteConfig{.SagaMapLevelGroupIndex = 2});
  Scenes::Load("MainScene");
  Loop::RunFrame(1.0 / 60);
  while (!LevelManager::Instance() || !LevelManager::Instance()->CurrentLevelSO()) Loop::RunFrame(1.0 / 60);
  EXPECT_EQ(LevelManager::Instance()->CurrentLevelSO()->name, walls + "_Runtime_01");
  EXPECT_GT(Base::PlatformCount(), 8);

  LevelChoice::Specific = LevelManager::Instance()->CurrentLevelSO();
  LevelManager::Instance()->PrepareForNewLevel();
  EXPECT_EQ(*LevelChoice::Specific, nullptr) << "a deleted level must not stay chosen";
}

}  // namespace
}  // namespace game
