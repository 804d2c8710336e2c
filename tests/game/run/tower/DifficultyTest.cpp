#include "game/common/config/Config.h"
#include "game/common/config/LevelConfigs.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/LevelScriptableObject.h"
#include "game/levels/making/LevelDataGenerator.h"
#include "game/levels/making/LevelDataGeneratorSettings.h"
#include "game/run/tower/DynamicDifficulty.h"
#include "game/run/tower/LevelManager.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

TEST_F(KitTest, OnlyOrdinaryLevelsAdaptToThePlayer) {
  VTL_DynamicDifficultyConfig config;
  config.isEnabled = true;
  const ConfigOverride on(config);
  const LevelDataGeneratorSettings making;
  LevelDataSettings settings;
  settings.generator = &making;
  const LevelDataGenerator maker(making, making.CreateBallModel(), settings.CreateEstimator());
  const LevelData level = maker.Generate({.difficulty = 0.35f, .seed = 2});
  const LevelScriptableObject source;
  const auto build = [&] { return ToJson(DynamicDifficulty::Apply(level, &source, 7, settings)); };

  LevelManager& manager = AddObject("Levels").Add<LevelManager>();
  EXPECT_EQ(build(), ToJson(level));
  EXPECT_EQ(DynamicDifficulty::AnalyticsValue(), R"({"seg":"new","on":1,"a":0,"t":0,"p":0,"f":0,"lv":"","bn":0})");
  DynamicDifficulty::Record(7, false, 0.4f, 27);
  EXPECT_EQ(DynamicDifficulty::State().lastDeathRing, 2)
      << "the tower repeats its 25 rings, so ring 27 is ring 2 of the level";
  EXPECT_NE(build(), ToJson(level));
  EXPECT_TRUE(IsJsonObject(*DynamicDifficulty::AnalyticsValue())) << *DynamicDifficulty::AnalyticsValue();
  const LevelData again = DynamicDifficulty::Apply(DynamicDifficulty::CurrentLevel(), &source, 7, settings);
  EXPECT_EQ(again.rings.size(), level.rings.size()) << "applying the help again must not add rings";
  EXPECT_EQ(ToJson(DynamicDifficulty::Apply(level, nullptr, 7, settings)), ToJson(level))
      << "a level of unknown kind must not be adapted";

  manager.levelType = LevelType::MISSION;
  EXPECT_EQ(build(), ToJson(level));
  DynamicDifficulty::Record(7, false, 0.4f, 3);
  manager.levelType = LevelType::NORMAL;
  EXPECT_EQ(DynamicDifficulty::State().failsOnLevel, 1);

  // A player who closes the game at the offer to continue has lost. Any answer counts only once.
  DynamicDifficulty::RecordOpenLoss(7, 0.4f, 3);
  EXPECT_EQ(DynamicDifficulty::State().failsOnLevel, 2);
  DynamicDifficulty::Record(7, false, 0.4f, 3);
  EXPECT_EQ(DynamicDifficulty::State().failsOnLevel, 2);
  DynamicDifficulty::RecordOpenLoss(7, 0.4f, 3);
  DynamicDifficulty::Record(7, true, 1, -1);
  EXPECT_EQ(DynamicDifficulty::State().history, (std::vector{-1, -1, 1}));
  DynamicDifficulty::RecordOpenLoss(7, 0.4f, 3);
  build();
  DynamicDifficulty::Record(7, false, 0.4f, 3);
  EXPECT_EQ(DynamicDifficulty::State().failsOnLevel, 2)
      << "a loss without an answer and a loss in the next attempt must count twice";
  for (int death = 0; death < 3; ++death) DynamicDifficulty::RecordOpenLoss(7, 0.4f, 3);
  EXPECT_EQ(DynamicDifficulty::State().failsOnLevel, 3) << "several losses in one attempt must count once";
  DynamicDifficulty::TakeBackOpenLoss();
  EXPECT_EQ(DynamicDifficulty::State().failsOnLevel, 2) << "a revived player has not lost yet";
  DynamicDifficulty::Record(7, true, 1, -1);
  EXPECT_EQ(DynamicDifficulty::State().history, (std::vector{-1, -1, 1, -1, -1, 1}));

  // A new player stays new, even if the first recorded loss is taken back.
  DynamicDifficulty::ResetState();
  DynamicDifficulty::RecordOpenLoss(1, 0.4f, 3);
  DynamicDifficulty::TakeBackOpenLoss();
  Preferences::Set("currentMaxLevel", 1);
  DynamicDifficulty::Record(1, true, 1, -1);
  EXPECT_EQ(DynamicDifficulty::State().segment, "new");
  Preferences::Delete("currentMaxLevel");

  // Damaged state is reset. State from a configuration with other rules is reset as well.
  {
    const LogCapture log;
    Preferences::Set(DynamicDifficulty::StateKey, std::string("{\"history\":"));
    EXPECT_EQ(build(), ToJson(level));
  }
  Preferences::Set(DynamicDifficulty::StateKey, std::string(R"({"trendAssist":2147483647,"failsOnLevel":2147483647})"));
  EXPECT_LE(DynamicDifficulty::State().trendAssist, 1000) << "the sum with the help for fails must not overflow";
  DynamicDifficulty::ResetState();
  DynamicDifficulty::Record(7, false, 0.4f, 3);
  config.nearMissProgress = 0.5f;
  const ConfigOverride changed(config);
  EXPECT_EQ(build(), ToJson(level));
  EXPECT_EQ(DynamicDifficulty::State().segment, "new");
  manager.Object().Destroy();
}

}  // namespace
}  // namespace game
