// Rings and levels that make themselves.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/Record.h"
#include "game/levels/LevelDataGenerator.h"
#include "game/levels/LevelDataGeneratorSettings.h"
#include "game/levels/RingGaps.h"

namespace game {
namespace {
using testing::ElementsAre;

class MakerTest : public testing::Test {
 protected:
  LevelDataGeneratorSettings settings;
  DifficultyEstimator estimator{{}, nullptr};
  BallModel ball = settings.CreateBallModel();
  Random random{1};

  LevelDataGenerator Maker() const { return LevelDataGenerator(settings, ball, estimator); }
  float FailRate(const LevelData& level) const {
    return estimator.ScoreLevel(LevelDataValidator::Check(level, ball)).predictedFailRate;
  }
};

std::vector<float> Arcs(const RingData& ring, SegmentType type) {
  std::vector<float> arcs;
  for (const SegmentData& segment : ring.segments) {
    if (segment.type == type) arcs.push_back(segment.arc);
  }
  return arcs;
}
std::string FeverRings(const std::vector<RingTarget>& targets) {
  std::string text;
  for (const RingTarget& target : targets) text += target.fever ? 'f' : '.';
  return text;
}

TEST(PieceSetTest, CutsRunsIntoFewPieces) {
  const PieceSet normal({30, 45, 60, 75, 90}, 6), spikes({30, 45, 60}, 6);
  EXPECT_THAT(normal.Cut(7), ElementsAre(4, 3));
  EXPECT_THAT(normal.Cut(13), ElementsAre(5, 4, 4));
  EXPECT_THAT(normal.Cut(22), ElementsAre(6, 6, 5, 5));
  EXPECT_THAT(normal.Cut(1), ElementsAre(1)) << "though no piece is that short";
  EXPECT_THAT(spikes.Cut(5), ElementsAre(3, 2));
  EXPECT_FALSE(normal.Fits(1));
  EXPECT_TRUE(normal.Fits(0));
  EXPECT_TRUE(normal.CanSplit(9, 3));
  EXPECT_FALSE(normal.CanSplit(5, 3));
}

// ---- one ring ----

TEST_F(MakerTest, EasyRingsHaveManyWideGaps) {
  const RingData ring = Maker().GenerateRing({.targetDifficulty = 0, .random = random});
  ASSERT_EQ(ring.GetGaps().size(), 3u);
  for (const Arc& gap : ring.GetGaps()) EXPECT_EQ(gap.Width(), 75);
}

TEST_F(MakerTest, HardRingsHaveOneNarrowGap) {
  const RingData ring = Maker().GenerateRing({.targetDifficulty = 1, .random = random, .spikes = false});
  ASSERT_EQ(ring.GetGaps().size(), 1u);
  EXPECT_EQ(ring.GetGaps()[0].Width(), 30);
  EXPECT_THAT(Arcs(ring, SegmentType::Safe), ElementsAre(90, 90, 75, 75));
}

TEST_F(MakerTest, RedKeepsOffGapsAndLandingPlacesOfEasyRings) {
  settings.failShare = Curve::Linear(0, 0.3f, 1, 0.3f);
  settings.trapChance = {};
  const RingData above = Maker().GenerateRing({.targetDifficulty = 0.5f, .random = random});
  for (int i = 0; i < 100; ++i) {
    const RingData ring = Maker().GenerateRing({.targetDifficulty = 0.5f, .previousRing = &above, .random = random});
    EXPECT_FALSE(Arcs(ring, SegmentType::Fail).empty());
    for (const SegmentData& red : ring.segments) {
      if (red.type != SegmentType::Fail) continue;
      const float middle = red.start + red.arc / 2;
      for (const Arc& gap : ring.GetGaps()) {
        EXPECT_GT(std::abs(AngleBetween(middle - gap.Center())), (red.arc + gap.Width()) / 2);
      }
      for (const Arc& gap : WorldGaps(above)) {
        EXPECT_GE(std::abs(AngleBetween(middle + ring.rotation - gap.Center())), (red.arc + gap.Width()) / 2);
      }
    }
  }
}

TEST_F(MakerTest, FirstRingOpensBeforeTheBallAndIsHarmless) {
  settings.failShare = Curve::Linear(0, 0.3f, 1, 0.3f);
  for (int i = 0; i < 50; ++i) {
    const RingData ring = Maker().GenerateRing({.targetDifficulty = 0.9f, .random = random, .first = true});
    EXPECT_NEAR(MainGapCenter(ring), settings.startGapAngle, settings.startGapRange);
    EXPECT_TRUE(Arcs(ring, SegmentType::Fail).empty());
  }
}

// ---- plans ----

TEST_F(MakerTest, PlansOneStretchForFever) {
  for (int seed = 1; seed < 40; ++seed) {
    const std::string plan = FeverRings(Maker().PlanLevel({.seed = seed, .include = {}}));
    const std::size_t start = plan.find("fff");
    EXPECT_GE(start, 2u);
    EXPECT_LE(start, 20u);
    EXPECT_EQ(std::count(plan.begin(), plan.end(), 'f'), 3) << plan;
  }
  EXPECT_EQ(FeverRings(Maker().PlanLevel({.ringCount = 6, .include = {}})), "......");
}

TEST_F(MakerTest, FeverStretchesKeepClearOfLockedRings) {
  const auto plan = Maker().PlanLevel({.include = {}}, [](int ring) { return ring < 9 || ring > 13; });
  EXPECT_EQ(FeverRings(plan), "..........fff............");
  EXPECT_EQ(FeverRings(Maker().PlanLevel({.include = {}}, [](int ring) { return ring % 4 == 0; })),
            std::string(25, '.'));
}

TEST_F(MakerTest, HardStretchesAndTheEndAreEased) {
  settings.feverWindows = 0;
  std::vector<float> plan;
  for (const RingTarget& target : Maker().PlanLevel({.ringCount = 6, .difficulty = 0.7f, .include = {}})) {
    plan.push_back(target.difficulty);
  }
  EXPECT_THAT(plan, ElementsAre(0.7f, 0.7f, 0.7f, 0.7f, 0.35f, testing::FloatEq(0.42f)));

  const auto rising = Maker().PlanLevel({.useCurve = true, .include = {}});
  EXPECT_FLOAT_EQ(rising.front().difficulty, 0.15f);
  EXPECT_FLOAT_EQ(rising.back().difficulty, 0.18f);
}

TEST_F(MakerTest, FindsTheFeverStretchesOfALevelAsItIs) {
  LevelData level;
  level.rings.resize(12, Maker().GenerateRing({.targetDifficulty = 0.5f, .random = random}));
  for (const int ring : {2, 3, 6, 7, 8, 9}) level.rings[static_cast<std::size_t>(ring)].fever = true;
  EXPECT_EQ(FeverRings(Maker().PlanAsBuilt(level, {.include = {}})), "......ffff..");
  for (RingData& ring : level.rings) ring.fever = false;
  level.rings[5].rotation += 50;
  EXPECT_EQ(FeverRings(Maker().PlanAsBuilt(level, {.include = {}})), ".ffff.ffffff") << "told by their gaps";
}

// ---- levels ----

TEST_F(MakerTest, EqualSeedsGiveEqualLevels) {
  const LevelRequest request{.seed = 7, .include = {}}, other{.seed = 8, .include = {}};
  EXPECT_EQ(ToJson(Maker().Generate(request)), ToJson(Maker().Generate(request)));
  EXPECT_NE(ToJson(Maker().Generate(request)), ToJson(Maker().Generate(other)));
}

TEST_F(MakerTest, LevelsCanBeWonAndAreAsHardAsWanted) {
  float before = 0;
  for (const float difficulty : {0.1f, 0.3f, 0.5f, 0.7f}) {
    float sum = 0;
    for (int seed = 1; seed <= 10; ++seed) {
      const LevelData level = Maker().Generate({.difficulty = difficulty, .seed = seed, .include = {}});
      ASSERT_EQ(level.rings.size(), 25u);
      EXPECT_TRUE(LevelDataValidator::Check(level, ball).beatable) << difficulty << ", seed " << seed;
      sum += FailRate(level);
    }
    EXPECT_GT(sum, before * 1.1f) << difficulty;
    before = sum;
  }
}

TEST_F(MakerTest, KeptRingsStay) {
  RingData mine = Maker().GenerateRing({.targetDifficulty = 0.2f, .random = random});
  mine.sourceId = "mine";
  const LevelData level = Maker().Generate({.include = {}}, [&](int ring) { return ring % 5 == 1 ? &mine : nullptr; });
  for (std::size_t i = 0; i < level.rings.size(); ++i) EXPECT_EQ(level.rings[i].sourceId == "mine", i % 5 == 1) << i;
  EXPECT_TRUE(LevelDataValidator::Check(level, ball).beatable);
}

TEST_F(MakerTest, RegeneratedRingsFitIntoTheirLevel) {
  LevelData level = Maker().Generate({.difficulty = 0.6f, .include = {}});
  const std::string before = ToJson(level);
  for (int ring = 0; ring < 25; ++ring) {
    LevelData changed = level;
    changed.rings[static_cast<std::size_t>(ring)] =
        Maker().RegenerateRing(level, ring, {.difficulty = 0.6f, .include = {}}, random);
    EXPECT_TRUE(LevelDataValidator::Check(changed, ball).beatable) << ring;
  }
  EXPECT_EQ(ToJson(level), before);
}

// ---- special rings ----

TEST_F(MakerTest, RestylesPiecesByTheirRules) {
  const std::string plain = ToJson(Maker().Generate({.include = {}}));
  settings.features = {{.kind = FeatureKind::SlimNormal,
                        .chance = Curve::Linear(0, 1, 1, 1),
                        .maxPerLevel = 3,
                        .minRingsApart = 4,
                        .arcs = {},
                        .share = 0.1f,
                        .variants = {}}};
  const LevelRequest request{.include = {FeatureKind::SlimNormal}};
  const LevelData level = Maker().Generate(request);
  std::vector<int> slim;
  for (int i = 0; i < 25; ++i) {
    const auto& segments = level.rings[static_cast<std::size_t>(i)].segments;
    const auto count = std::count_if(segments.begin(), segments.end(), [](const auto& s) { return s.style == "slim"; });
    EXPECT_LE(count, 1);
    if (count > 0) slim.push_back(i);
  }
  ASSERT_EQ(slim.size(), 3u);
  EXPECT_GE(slim[1] - slim[0], 4);
  EXPECT_GE(slim[2] - slim[1], 4);
  EXPECT_GE(slim[0], 1);

  const FeatureRule& rule = settings.features[0];
  EXPECT_EQ(rule.Cap(10), 1);
  EXPECT_EQ(rule.Cap(60), 7);
  EXPECT_EQ(ToJson(Maker().Generate({.include = {}})), plain) << "only those that were asked for";
}

}  // namespace
}  // namespace game
