// How hard rings and levels are, and whether the ball gets through them.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/scene/Template.h"
#include "game/config/Config.h"
#include "game/config/RunConfigs.h"
#include "game/levels/DifficultyEstimator.h"
#include "game/levels/LevelData.h"
#include "game/levels/LevelDataGeneratorSettings.h"
#include "game/levels/LevelDataValidator.h"

namespace game {
namespace {
constexpr SegmentType Safe = SegmentType::Safe, Fail = SegmentType::Fail;

BallModel Ball(float width = 12.2f, float turnSpeed = 360) { return BallModel::FromConfigs(width, turnSpeed); }

RingData Ring(std::vector<SegmentData> segments, float rotation = 0) {
  RingData ring;
  ring.rotation = rotation;
  ring.segments = std::move(segments);
  return ring;
}
RingCheck CheckAlone(const RingData& ring, const BallModel& ball = Ball()) {
  return LevelDataValidator(ball).CheckRing(ring);
}

// ---- the ball ----

TEST(BallModelTest, FliesAsLongAsTheRealBall) {
  const BallModel ball = Ball();
  EXPECT_FLOAT_EQ(ball.TimeToHeight(1.8f, 0), 0.80f);
  EXPECT_FLOAT_EQ(ball.TimeToHeight(1.4f, 0), 0.84f);
  EXPECT_FLOAT_EQ(ball.BounceTurn(), 288);
  EXPECT_GE(ball.FallTurn(15), 108) << "a little less would cost the validator a degree";
  EXPECT_FLOAT_EQ(ball.TimeToHeight(1.8f, -100000), 10) << "no flight is longer";
}

// ---- scores ----

TEST(DifficultyEstimatorTest, ScoresWhatMakesARingHard) {
  const DifficultyEstimator estimator({}, nullptr);
  RingCheck ring{.reachable = true, .turnNeeded = 90, .gapSlack = 45, .exitArc = 90, .redShare = 0.2f};
  EXPECT_FLOAT_EQ(estimator.ScoreRing(ring), 0.34f);
  EXPECT_NEAR(estimator.FailRate(std::vector<float>(30, 0.34f)), 0.1596f, 0.0001f);

  ring.gapSlack = -3;
  ring.turnNeeded = -1;
  EXPECT_THAT(estimator.Features(ring), testing::ElementsAre(0, 1, 0.5f, 0, 0.2f));
  ring.reachable = false;
  EXPECT_EQ(estimator.ScoreRing(ring), 1);
}

TEST(DifficultyEstimatorTest, ScoresLevelsByTheirRings) {
  const DifficultyEstimator estimator({}, nullptr);
  LevelCheck check;
  EXPECT_EQ(estimator.ScoreLevel(check).predictedFailRate, 0);
  check.rings = {{.reachable = true, .opaque = true}, {.reachable = false}};
  const LevelScore score = estimator.ScoreLevel(check);
  EXPECT_THAT(score.rings, testing::ElementsAre(0.5f, 1));
  EXPECT_FLOAT_EQ(score.score, 0.75f);
  EXPECT_EQ(score.opaqueRings, 1);

  DifficultyEstimatorSettings deadly;
  deadly.risk = 3;
  EXPECT_EQ(DifficultyEstimator(deadly, nullptr).FailRate({1, 0.1f}), 1);
}

// ---- the way through ----

TEST(LevelDataValidatorTest, MeasuresARing) {
  // Open from 300 to 360; red from 100 to 160, over a safe piece.
  const RingCheck ring = CheckAlone(Ring({{100, 60, Fail, ""}, {0, 300, Safe, ""}}));
  EXPECT_TRUE(ring.reachable);
  EXPECT_EQ(ring.exitArc, 48) << "the ball needs six degrees on either side";
  EXPECT_FLOAT_EQ(ring.gapSlack, 60 - 12.2f);
  EXPECT_FLOAT_EQ(ring.redShare, 0.2f);
  EXPECT_EQ(ring.turnNeeded, 0);
  EXPECT_FALSE(ring.trapUnderGap);
  EXPECT_TRUE(ring.exits[306] && ring.exits[353] && !ring.exits[305] && !ring.exits[354]);
}

TEST(LevelDataValidatorTest, KnowsRingsWithoutAWay) {
  const RingCheck closed = CheckAlone(Ring({{0, 360, Safe, ""}}));
  EXPECT_FALSE(closed.reachable);
  EXPECT_EQ(closed.turnNeeded, -1);
  EXPECT_FLOAT_EQ(closed.gapSlack, -12.2f);

  const RingCheck narrow = CheckAlone(Ring({{0, 348, Safe, ""}}));
  EXPECT_FALSE(narrow.reachable) << "a gap of 12 degrees";

  const RingCheck empty = CheckAlone(Ring({}));
  EXPECT_TRUE(empty.reachable);
  EXPECT_EQ(empty.exitArc, 360);
  EXPECT_EQ(empty.redShare, 0);
}

TEST(LevelDataValidatorTest, RemembersWhereTheBallCameThrough) {
  const BallModel slow = Ball(12.2f, 40);  // turns 32 degrees in a bounce, 12 in a fall
  LevelDataValidator validator(slow);
  validator.Accept(validator.CheckRing(Ring({{60, 300, Safe, ""}})));  // open from 0 to 60

  const RingCheck trap = validator.CheckRing(Ring({{0, 60, Fail, ""}, {60, 240, Safe, ""}}));
  EXPECT_TRUE(trap.trapUnderGap);
  const RingCheck wall = validator.CheckRing(Ring({{340, 100, Fail, ""}, {80, 180, Safe, ""}}));
  EXPECT_FALSE(wall.reachable) << "it comes down on red and nowhere else";
  const RingCheck turned = validator.CheckRing(Ring({{60, 300, Safe, ""}}, 180));
  EXPECT_TRUE(turned.reachable);
  EXPECT_EQ(turned.turnNeeded, 133);
}

TEST(LevelDataValidatorTest, ChecksLevelsToTheirEnd) {
  const RingData open = Ring({{0, 300, Safe, ""}}), closed = Ring({{0, 360, Safe, ""}});
  const LevelCheck check = LevelDataValidator::Check({{open, open, closed, open}, {}}, Ball());
  EXPECT_FALSE(check.beatable);
  EXPECT_EQ(check.firstFailingRing, 2);
  ASSERT_EQ(check.rings.size(), 4u);
  EXPECT_FALSE(check.rings[3].reachable) << "nothing arrives there";
  EXPECT_TRUE(LevelDataValidator::Check({{open, open}, {}}, Ball()).beatable);
}

}  // namespace
}  // namespace game
