// Levels that adapt to the player: how results earn help, and how levels are edited.
#include <gtest/gtest.h>

#include "base/Log.h"
#include "base/MainThread.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/common/config/Config.h"
#include "game/common/config/LevelConfigs.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/LevelFile.h"
#include "game/levels/LevelScriptableObject.h"
#include "game/levels/difficulty/LevelAssist.h"
#include "game/levels/difficulty/StruggleTracker.h"
#include "game/levels/making/LevelDataGenerator.h"
#include "game/levels/making/LevelDataGeneratorSettings.h"
#include "game/levels/making/RingGaps.h"

namespace game {
namespace {

StruggleState After(int level, int fails, int trend) {
  StruggleState state;
  state.level = level;
  state.failsOnLevel = fails;
  state.trendAssist = trend;
  return state;
}

TEST(Struggle, FailsAndTrendDecideTheHelp) {
  VTL_DynamicDifficultyConfig config;
  config.maxChallenge = 2;
  const struct {
    int level, fails, trend, assist;
  } cases[] = {{5, 0, 0, 0},   {5, 2, 0, 2},  {5, 2, 2, 3},    {25, 1, 0, 0}, {25, 5, 0, 2},
               {12, 2, -1, 2}, {9, 0, -1, 0}, {12, 0, -1, -1}, {1, 3, 3, 0}};
  for (const auto& expected : cases) {
    const StruggleState state = After(expected.level, expected.fails, expected.trend);
    EXPECT_EQ(StruggleTracker::Decide(state, expected.level, config).assist, expected.assist)
        << expected.level << " after " << expected.fails << " fails";
  }
  EXPECT_EQ(StruggleTracker::Decide(After(4, 3, 0), 5, config).assist, 0) << "failures on another level must not count";

  config.staticAssist = 1;
  EXPECT_EQ(StruggleTracker::Decide(After(12, 0, -1), 12, config).assist, 1);
  EXPECT_EQ(StruggleTracker::Decide(After(12, 2, 0), 12, config).assist, 2);
}

TEST(Struggle, RecordsTheLastResults) {
  VTL_DynamicDifficultyConfig config;
  config.maxChallenge = 1;
  StruggleState state;
  for (int level = 1; level <= 3; ++level) StruggleTracker::Record(state, level, true, 1, -1, config);
  EXPECT_EQ(state.trendAssist, 0) << "three results are too few for a trend";
  for (int level = 4; level <= 9; ++level) StruggleTracker::Record(state, level, true, 1, -1, config);
  EXPECT_EQ(state.trendAssist, -1);
  EXPECT_EQ(state.history.size(), 8u);

  StruggleTracker::Record(state, 10, false, 0.75f, 20, config);
  StruggleTracker::Record(state, 10, false, 0.74f, 18, config);
  EXPECT_EQ(std::vector(state.history.end() - 2, state.history.end()), (std::vector{0, -1}));
  EXPECT_EQ(state.failsOnLevel, 2);
  EXPECT_EQ(state.lastDeathRing, 18);
  StruggleTracker::Record(state, 10, true, 1, -1, config);
  EXPECT_EQ(state.failsOnLevel, 0);
  EXPECT_EQ(state.lastDeathRing, -1);
}

// ---- edits of rings ----

RingData Ring(const std::string& pieces) {
  RingFile file;
  file.pieces = pieces;
  return file.Read();
}
std::string Drawn(const LevelAssist::Edit& edit) { return edit ? RingFile::Draw(*edit).pieces : "none"; }

class AdaptingTest : public testing::Test {
 protected:
  AdaptingTest() { settings_.generator = &making_; }

  LevelData Level(float difficulty, int seed) const {
    const LevelDataGenerator maker(making_, making_.CreateBallModel(), settings_.CreateEstimator());
    return maker.Generate({.difficulty = difficulty, .seed = seed});
  }

  const LevelDataGeneratorSettings making_;
  LevelDataSettings settings_;  // without a list of meshes, each piece has a mesh
};

TEST_F(AdaptingTest, EditsMakeRingsEasier) {
  const RingData ring = Ring("....xx######xx####xx####");
  EXPECT_EQ(LevelAssist::EdgePieces(ring, SegmentType::Fail).size(), 1u);
  const int edge = LevelAssist::EdgePieces(ring, SegmentType::Fail).front();
  EXPECT_EQ(Drawn(LevelAssist::EdgeToSafe(ring, edge, settings_)), "....########xx####xx####");
  EXPECT_EQ(Drawn(LevelAssist::EdgeToSafe(ring, edge + 1, settings_)), "none")
      << "this piece is not deadly, so there is nothing to change";
  EXPECT_EQ(Drawn(LevelAssist::WithoutRed(ring, settings_)), "....####################");
  EXPECT_EQ(Drawn(LevelAssist::WithoutRed(Ring("....####################"), settings_)), "none");

  LevelAssist::Result result;
  EXPECT_EQ(Drawn(LevelAssist::ResizeGap(Ring("....####xxxxxxxxxxxxxxxx"), 15, settings_, result)),
            ".....###xxxxxxxxxxxxxxxx");
  EXPECT_EQ(Drawn(LevelAssist::ResizeGap(Ring("..xxxxxxxxxxxxxxxxxxxx##"), 15, settings_, result)), "none")
      << "the safe piece would be too short";
}

TEST_F(AdaptingTest, SpikesAreAddedOnlyWhereTheyAreFair) {
  const RingData wide = Ring("......##################"), above = Ring("############......######");
  const float halfBall = making_.ballWidth / 2;
  for (const bool atEdge : {false, true}) {
    const LevelAssist::Edit edit = LevelAssist::Slice(wide, above, halfBall, settings_, atEdge);
    ASSERT_TRUE(edit);
    EXPECT_EQ(LevelAssist::EdgePieces(*edit, SegmentType::Fail).size(), atEdge ? 1u : 0u);
  }
  RingData obstacle = above;
  Templates().Add("Obstacle", [](GameObject&) {});
  obstacle.prefab = Template::Named("Obstacle");
  EXPECT_FALSE(LevelAssist::Slice(wide, obstacle, halfBall, settings_, false))
      << "below an obstacle, the ball may arrive anywhere, so no spike is fair";
  EXPECT_FALSE(LevelAssist::Slice(Ring("......xxxx######xxxx####"), above, halfBall, settings_, false))
      << "the ring already has enough deadly pieces";
}

TEST_F(AdaptingTest, NewSpikesStartInTheMiddleOrBesideGaps) {
  using Offsets = std::vector<float>;
  const std::vector<Arc> gaps = {{300, 360}, {60, 90}};
  EXPECT_EQ(LevelAssist::SliceOffsets({.arc = 120, .style = ""}, 30, gaps, false), (Offsets{45, 30, 60}));
  EXPECT_EQ(LevelAssist::SliceOffsets({.arc = 60, .style = ""}, 30, gaps, false), Offsets());
  EXPECT_EQ(LevelAssist::SliceOffsets({.arc = 60, .style = ""}, 30, gaps, true), (Offsets{0, 30}));
}

TEST_F(AdaptingTest, AdjacentShortPiecesAreJoinedForASpike) {
  RingData ring;
  ring.segments = {{.arc = 45, .style = ""}, {.start = 45, .arc = 45, .style = ""}};
  const RingData above = Ring("############......######");
  const float halfBall = making_.ballWidth / 2;
  EXPECT_EQ(Drawn(LevelAssist::Slice(ring, above, halfBall, settings_, false)), "##xx##..................");
  EXPECT_EQ(Drawn(LevelAssist::Slice(ring, above, halfBall, settings_, true)), "xx####..................");
}

// ---- whole levels ----

TEST_F(AdaptingTest, HelpStartsAtTheRingWhereThePlayerDied) {
  Templates().Add("Moving ring", [](GameObject&) {});
  LevelDataGeneratorSettings making;
  const FeatureVariant variant = {.prefab = Template::Named("Moving ring"), .label = "moving"};
  making.features = {{.kind = FeatureKind::Moving, .score = 0.9f, .variants = {variant}}};
  settings_.generator = &making;
  RingData moving;
  moving.prefab = variant.prefab;
  moving.sourceId = "seventh";
  const RingData spiked = Ring("....xx######xx##########");

  const BallModel ball = making.CreateBallModel();
  const DifficultyEstimator estimator = settings_.CreateEstimator();
  VTL_DynamicDifficultyConfig config;
  for (const char* lever : {"obstacles", "edgeSpikes", "gap", "spikes"}) {
    config.easyOrder = lever;
    LevelData level;
    level.rings.assign(12, spiked);
    if (config.easyOrder == "obstacles") level.rings[2] = level.rings[7] = moving;
    const LevelData before = level;
    LevelAssist::Scorer scorer(level.rings, ball, estimator);
    LevelAssist::Search search(level.rings, scorer);
    search.easier = true;
    search.maxSteps = 1;
    LevelAssist::Result result;
    LevelAssist::Ease(search, level, 7, config, settings_, ball, estimator, result);
    for (std::size_t i = 0; i < level.rings.size(); ++i) {
      EXPECT_EQ(ToJson(level.rings[i]) != ToJson(before.rings[i]), i == 7) << lever << " at " << i;
    }
    EXPECT_FALSE(level.rings[7].prefab);
    EXPECT_EQ(level.rings[7].sourceId, before.rings[7].sourceId);
  }
}

TEST_F(AdaptingTest, LevelsGetCloserToTheirTargetAndStayBeatable) {
  VTL_DynamicDifficultyConfig config;
  for (const char* mode : {"priority", " Balanced "}) {
    config.mode = mode;
    for (const int assist : {-2, -1, 1, 3}) {
      for (int seed = 1; seed <= 5; ++seed) {
        const LevelData level = Level(0.35f, seed);
        AssistDecision decision;
        decision.assist = assist;
        decision.deathRing = 10;
        const LevelAssist::Result result = LevelAssist::Apply(level, decision, config, settings_);
        SCOPED_TRACE(testing::Message() << mode << " " << assist << " seed " << seed);
        if (assist > 0) EXPECT_LT(result.reachedFail, result.baseFail);
        if (assist < 0) EXPECT_GT(result.reachedFail, result.baseFail);
        EXPECT_LE(result.steps, LevelAssist::Search::MaxSteps + 1);
        EXPECT_FALSE(result.levers.empty());
        EXPECT_EQ(result.level.rings.size(), level.rings.size());
        EXPECT_EQ(ToJson(LevelAssist::Apply(level, decision, config, settings_).level), ToJson(result.level));

        const LevelCheck check = LevelDataValidator::Check(result.level, making_.CreateBallModel());
        EXPECT_TRUE(check.beatable);
        EXPECT_FLOAT_EQ(settings_.CreateEstimator().ScoreLevel(check).predictedFailRate, result.reachedFail)
            << "the reported rate must equal that of the complete level";
      }
    }
  }
}

TEST_F(AdaptingTest, BalancedModeTakesTheBestEditOfAllLeversFirst) {
  const BallModel ball = making_.CreateBallModel();
  const struct {
    int deathRing, edited;
    const char* why;
  } cases[] = {{-1, 3, "both gain the same: the first lever"},
               {9, 8, "beside the death"},
               {2, 3, "the first lever, beside the death"}};
  for (const auto& expected : cases) {
    std::vector<RingData> rings(12, Ring("....xx######xx##########"));
    const std::vector<RingData> before = rings;
    LevelAssist::Scorer scorer(rings, ball, settings_.CreateEstimator());
    LevelAssist::Search search(rings, scorer);
    search.easier = true;
    search.maxSteps = 3;  // tries each edit, and makes one of them
    LevelAssist::Result result;
    const auto candidates = [&](const std::string& lever) {
      const LevelAssist::Candidate calm = {lever == "spikes" ? 3 : 8, [] { return Ring("....####################"); }};
      return LevelAssist::Rounds(1, [calm] { return std::vector{calm}; }, result.steps);
    };
    const auto isAllowed = [](const LevelAssist::Scorer& now) { return now.Beatable(); };
    LevelAssist::Balance(search, {"spikes", "fever"}, candidates, expected.deathRing, 1.5f, isAllowed, result);
    for (int i = 0; i < 12; ++i) {
      const std::size_t at = static_cast<std::size_t>(i);
      EXPECT_EQ(ToJson(rings[at]) != ToJson(before[at]), i == expected.edited) << i << ": " << expected.why;
    }
    EXPECT_EQ(result.spikes, expected.edited == 3 ? 1 : 0);
    EXPECT_EQ(result.fever, 0) << "a single ring is no run of rings in line";
  }
}

TEST_F(AdaptingTest, HarderLevelsStayFair) {
  Templates().Add("Turning wall", [](GameObject&) {});
  LevelDataGeneratorSettings making;
  const FeatureVariant wall = {.prefab = Template::Named("Turning wall"), .label = "wall"};
  making.features = {{.kind = FeatureKind::TurningWall, .score = 0.7f, .variants = {wall}}};
  settings_.generator = &making;
  VTL_DynamicDifficultyConfig config;
  config.hardOrder = config.bonusHardOrder = "spikes,obstacles";
  config.hardPoints2 = config.bonusHardPoints2 = 0.5f;  // more than can be reached
  const auto reds = [](const RingData& ring) {
    return std::ranges::count(ring.segments, SegmentType::Fail, &SegmentData::type);
  };

  for (const bool isBonus : {false, true}) {
    for (const char* mode : {"priority", "balanced"}) {
      config.mode = mode;
      int spikes = 0, obstacles = 0;
      for (int seed = 1; seed <= 5; ++seed) {
        LevelData level = Level(0.2f, seed);
        level.rings[12].prefab = wall.prefab;
        const std::vector<bool> inFeverRun = LevelAssist::FeverRuns(level.rings);
        const LevelAssist::Result result = LevelAssist::Apply(level, {.assist = -2}, config, settings_, isBonus);
        spikes += result.spikes;
        obstacles += result.obstacles;
        const std::vector<RingData>&before = level.rings, &now = result.level.rings;
        for (std::size_t i = 0; i < now.size(); ++i) {
          SCOPED_TRACE(testing::Message() << mode << " seed " << seed << " ring " << i);
          if (i == 0 || i + 1 == now.size() || inFeverRun[i] || before[i].prefab) {
            EXPECT_EQ(ToJson(now[i]), ToJson(before[i]));
          } else if (now[i].prefab) {
            EXPECT_FALSE(now[i - 1].prefab || now[i + 1].prefab) << "there are two obstacles in a row";
            EXPECT_EQ(reds(now[i + 1]), reds(before[i + 1])) << "a spike below an obstacle is hidden from the player";
          }
        }
        const LevelCheck check = LevelDataValidator::Check(result.level, making.CreateBallModel());
        EXPECT_LE(settings_.CreateEstimator().ScoreLevel(check).score, config.challengeMaxScore);
      }
      EXPECT_GT(spikes, 0);
      EXPECT_GT(obstacles, 0);
    }
  }

  making.features[0].variants[0].enabled = false;
  config.hardOrder = "obstacles";
  EXPECT_EQ(LevelAssist::Apply(Level(0.2f, 1), {.assist = -2}, config, settings_).steps, 0);
}

TEST_F(AdaptingTest, ObstaclesAreAddedOnlyBetweenPlainRings) {
  Templates().Add("Paddle", [](GameObject&) {});
  const FeatureVariant paddle = {.prefab = Template::Named("Paddle"), .label = "paddle"};
  std::vector<RingData> rings(6, Ring("....####################"));
  rings[5].prefab = paddle.prefab;
  const std::vector<bool> isPossible = {false, true, true, true, false, false};
  for (int i = 0; i < 6; ++i) {
    EXPECT_EQ(LevelAssist::Obstacle(rings, i, {&paddle}).has_value(), isPossible[static_cast<std::size_t>(i)]) << i;
  }
  EXPECT_FALSE(LevelAssist::Obstacle(rings, 2, {})) << "there is no obstacle to place";
}

TEST_F(AdaptingTest, MissingRingSettingsMeanTheDefaults) {
  const LevelData level = Level(0.35f, 1);
  const VTL_DynamicDifficultyConfig config;
  for (const int assist : {-2, 2}) {
    const LevelAssist::Result result = LevelAssist::Apply(level, {.assist = assist}, config, LevelDataSettings());
    EXPECT_EQ(ToJson(result.level), ToJson(LevelAssist::Apply(level, {.assist = assist}, config, settings_).level));
    EXPECT_NE(ToJson(result.level), ToJson(level));
  }
}

TEST_F(AdaptingTest, TheLastDeadlyPieceIsKeptIfRequired) {
  LevelData level;
  level.rings.assign(8, Ring("....####################"));
  level.rings[4] = Ring("....######xx############");
  VTL_DynamicDifficultyConfig config;
  config.easyOrder = "spikes";
  for (const bool keeps : {false, true}) {
    settings_.keepsLastDanger = keeps;
    EXPECT_EQ(LevelAssist::Apply(level, {.assist = 3}, config, settings_).spikes, keeps ? 0 : 1);
  }
}

TEST_F(AdaptingTest, GapsOpenAboveDeadlyPiecesUnlessForbidden) {
  VTL_DynamicDifficultyConfig config;
  for (const char* lever : {"gap", "fever"}) {
    config.easyOrder = lever;
    const auto opened = [&](bool mustNot) {
      settings_.opensNoDanger = mustNot;
      int rings = 0;
      for (int seed = 1; seed <= 10; ++seed) {
        const std::vector<RingData> before = Level(0.5f, seed).rings;
        const std::vector<RingData> now =
            LevelAssist::Apply({before, {}}, {.assist = 3}, config, settings_).level.rings;
        for (std::size_t i = 1; i < now.size(); ++i) {
          rings += RedBelow(now[i - 1], now[i]) > RedBelow(before[i - 1], before[i]) + 1 ? 1 : 0;
        }
      }
      return rings;
    };
    EXPECT_GT(opened(false), 0) << lever;
    EXPECT_EQ(opened(true), 0) << lever;
  }
}

TEST_F(AdaptingTest, GapsNarrowOnlyOnTheDeadlySideIfLevelsMustStayFair) {
  VTL_DynamicDifficultyConfig config;
  config.hardOrder = "gap";
  config.challengeMaxScore = 1;
  const auto safeWay = [](const RingData& ring, const RingData& below) {
    float open = -RedBelow(ring, below);
    for (const Arc& gap : ring.GetGaps()) open += gap.Width();
    return open;
  };
  for (const bool mustBeFair : {false, true}) {
    settings_.opensNoDanger = mustBeFair;
    int narrower = 0, unfair = 0;
    for (int seed = 1; seed <= 10; ++seed) {
      const std::vector<RingData> before = Level(0.5f, seed).rings;
      const LevelAssist::Result result = LevelAssist::Apply({before, {}}, {.assist = -3}, config, settings_);
      const std::vector<RingData>& now = result.level.rings;
      narrower += result.gaps;
      for (std::size_t i = 1; i < now.size(); ++i) {
        const bool leadsOntoDanger = RedBelow(now[i - 1], now[i]) > 1;
        const bool isShut = safeWay(now[i - 1], now[i]) < safeWay(before[i - 1], before[i]) - 1;
        unfair += leadsOntoDanger && isShut ? 1 : 0;
      }
    }
    EXPECT_GT(narrower, 0);
    EXPECT_EQ(unfair == 0, mustBeFair);
  }
}

TEST_F(AdaptingTest, TargetsFollowTheConfiguration) {
  const VTL_DynamicDifficultyConfig config;
  EXPECT_FLOAT_EQ(LevelAssist::TargetShare(2, config), -0.3f);
  EXPECT_FLOAT_EQ(LevelAssist::TargetShare(5, config), -0.5f);
  EXPECT_FLOAT_EQ(LevelAssist::HardPoints(-1, config), 0.05f);
  EXPECT_EQ(LevelAssist::Levers("gap, GAP ,fever,others"), (std::vector<std::string>{"gap", "fever"}));

  const LevelData level = Level(0.3f, 1);
  const LevelAssist::Result bonus = LevelAssist::Apply(level, {.assist = 2}, config, settings_, true);
  EXPECT_EQ(bonus.steps, 0) << "bonus levels must never become easier";
  EXPECT_EQ(ToJson(bonus.level), ToJson(level));
}

TEST_F(AdaptingTest, AddedFeverRingsLieInLine) {
  LevelData level = Level(0.3f, 3);
  const VTL_DynamicDifficultyConfig config;
  const int first = LevelAssist::AddFeverWindow(level.rings, config);
  ASSERT_EQ(first, 2);
  const std::vector<bool> runs = LevelAssist::FeverRuns(level.rings);
  for (int i = first; i < first + config.feverRings; ++i) EXPECT_TRUE(runs[static_cast<std::size_t>(i)]) << i;
  level.rings.resize(5);
  EXPECT_EQ(LevelAssist::AddFeverWindow(level.rings, config), -1);
}

TEST_F(AdaptingTest, ABoostStaysBelowTheGapOfAnAddedFeverRing) {
  const VTL_DynamicDifficultyConfig config{.easyOrder = "fever"};
  int turned = 0;
  for (int seed = 1; seed <= 10; ++seed) {
    LevelData level = Level(0.6f, seed);
    float height = -8;
    for (std::size_t i = 0; i < 4; ++i) height -= level.rings[i].spacing;
    const auto inGap = [height](const LevelData& of) {
      return Rotation::Yaw(MainGapCenter(of.rings[4])) * Vec3{8, height, 0};
    };
    level.boosts = {BoostData(0, inGap(level), {})};
    const LevelData eased = LevelAssist::Apply(level, {.assist = 3}, config, settings_).level;
    EXPECT_LT((eased.boosts.front().Position() - inGap(eased)).Length(), 0.01f) << "seed " << seed;
    turned += (inGap(eased) - inGap(level)).Length() > 1 ? 1 : 0;
  }
  EXPECT_GT(turned, 0);
}

}  // namespace
}  // namespace game
