// The flight of the ball, its way through rings, and the difficulty of this way.
#include <gtest/gtest.h>

#include "game/common/config/BallConfigs.h"
#include "game/common/config/Config.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/LevelDataValidator.h"
#include "game/levels/LevelFile.h"
#include "game/levels/difficulty/DifficultyEstimator.h"
#include "game/levels/making/LevelDataGeneratorSettings.h"

namespace game {
namespace {

BallModel Ball() { return BallModel::FromConfigs(12.2f, 360); }

RingData Ring(const std::string& pieces) {
  RingFile file;
  file.pieces = pieces;
  return file.Read();
}

TEST(BallModel, PredictsTheFlightOfTheBall) {
  const BallModel ball = Ball();
  EXPECT_FLOAT_EQ(ball.TimeToHeight(1.8f, 0), 0.8f);
  EXPECT_FLOAT_EQ(ball.TimeToHeight(1.4f, 0), 0.84f);
  EXPECT_NEAR(ball.TimeToHeight(1.4f, 5), 0.72f, 0.05f) << "the time must be that of the way down, not of the way up";
  EXPECT_FLOAT_EQ(ball.BounceTurn(), 288);
  EXPECT_EQ(std::floor(ball.FallTurn(15)), 108);

  KWGameplayTweaksConfig upward;
  upward.Gravity = -upward.Gravity;
  const ConfigOverride same(upward);
  EXPECT_FLOAT_EQ(Ball().bouncePeriod, ball.bouncePeriod);

  KWGameplayTweaksConfig weightless;
  weightless.Gravity = 0;
  const ConfigOverride never(weightless);
  EXPECT_FLOAT_EQ(Ball().TimeToHeight(0, 0), BallModel::MaxSimulatedTime);
}

TEST(Validator, MeasuresTheWayThroughARing) {
  const LevelDataValidator first(Ball());
  const RingCheck open = first.CheckRing(RingData());
  EXPECT_EQ(open.exits.count(), 360u);
  EXPECT_EQ(open.turnNeeded, 0);
  EXPECT_FLOAT_EQ(open.gapSlack, 360 - 12.2f);
  EXPECT_EQ(open.redShare, 0);

  const RingCheck closed = first.CheckRing(Ring("########################"));
  EXPECT_FALSE(closed.reachable);
  EXPECT_EQ(closed.turnNeeded, -1);
  EXPECT_FLOAT_EQ(closed.gapSlack, -12.2f);

  // The ball is 13 degrees wide, so it can fall through 18 of these 30 degrees.
  const RingCheck narrow = first.CheckRing(Ring("##########..######xx####"));
  EXPECT_TRUE(narrow.reachable);
  EXPECT_EQ(narrow.exitArc, 18);
  EXPECT_FLOAT_EQ(narrow.gapSlack, 30 - 12.2f);
  EXPECT_NEAR(narrow.redShare, 30 / 330.0, 0.0001);
  EXPECT_FALSE(narrow.trapUnderGap) << "there is no ring above, so there is no trap";
  EXPECT_EQ(narrow.nextArrivals.count(), 18 + 2u * 108);
}

TEST(Validator, ChecksALevelRingByRing) {
  const RingData gapAtStart = Ring("..######################"), trap = Ring("xx######....############");
  RingData turned = gapAtStart;
  turned.rotation = 90;
  LevelDataValidator validator(Ball());
  validator.Accept(validator.CheckRing(gapAtStart));
  EXPECT_TRUE(validator.CheckRing(trap).trapUnderGap);
  EXPECT_EQ(validator.CheckRing(turned).turnNeeded, 90 - 17);

  // A ball that lands in the middle of deadly pieces cannot bounce to the gap.
  const RingData cage = Ring("xxxxxxxxxxxx....xxxxxxxx");
  EXPECT_FALSE(validator.NextReachable(validator.CheckRing(gapAtStart), cage));

  LevelData level;
  level.rings = {gapAtStart, turned, Ring("########################"), turned};
  const LevelCheck check = LevelDataValidator::Check(level, Ball());
  EXPECT_FALSE(check.beatable);
  EXPECT_EQ(check.firstFailingRing, 2);
  ASSERT_EQ(check.rings.size(), 4u);
  EXPECT_FALSE(check.rings.back().reachable) << "the ball cannot reach this ring";
}

TEST(Validator, CountsOverlappingPiecesAsDeadly) {
  for (const bool redFirst : {true, false}) {
    RingData ring = Ring("############............");
    RingData red = Ring("xxxxxxxxxxxx............");
    if (redFirst) std::swap(ring, red);
    ring.segments.insert(ring.segments.end(), red.segments.begin(), red.segments.end());
    EXPECT_FLOAT_EQ(LevelDataValidator(Ball()).CheckRing(ring).redShare, 1);
  }
}

TEST(Estimator, ReadyMadeRingsHaveTheScoreOfTheirRule) {
  Templates().Add("Scored", [](GameObject&) {});
  Templates().Add("Unknown", [](GameObject&) {});
  LevelDataGeneratorSettings making;
  FeatureVariant variant;
  variant.prefab = Template::Named("Scored");
  making.features = {{.kind = FeatureKind::Moving, .score = 0.8f, .variants = {variant}}};
  LevelDataSettings settings;
  settings.generator = &making;
  RingCheck ring;
  ring.opaque = true;
  ring.prefab = Template::Named("Scored");
  EXPECT_EQ(settings.CreateEstimator().ScoreRing(ring), 0.8f);
  ring.prefab = Template::Named("Unknown");
  EXPECT_EQ(settings.CreateEstimator().ScoreRing(ring), 0.5f);
}

TEST(Estimator, ScoresRingsAndLevels) {
  const DifficultyEstimator estimator({}, nullptr);
  RingCheck ring;
  ring.reachable = true;
  ring.turnNeeded = 90;
  ring.gapSlack = 45;
  ring.exitArc = 90;
  ring.redShare = 0.2f;
  EXPECT_FLOAT_EQ(estimator.ScoreRing(ring), 0.34f);
  EXPECT_NEAR(estimator.FailRate(std::vector<float>(30, 0.34f)), 0.1596, 0.0001);
  ring.turnNeeded = -1;
  ring.gapSlack = -5;
  EXPECT_FLOAT_EQ(estimator.ScoreRing(ring), (0 + 1 + 0.5f + 0.2f) / 5);

  RingCheck blocked, readyMade;
  readyMade.opaque = true;
  EXPECT_EQ(estimator.ScoreRing(blocked), 1);
  EXPECT_EQ(estimator.ScoreRing(readyMade), 0.5f);
  const LevelScore level =
      estimator.ScoreLevel({.beatable = false, .firstFailingRing = 0, .rings = {blocked, readyMade}});
  EXPECT_EQ(level.opaqueRings, 1);
  EXPECT_FLOAT_EQ(level.score, 0.75f);
  EXPECT_FLOAT_EQ(level.predictedFailRate, 1 - 0.95f * (1 - 0.05f * 0.25f));
  EXPECT_EQ(estimator.FailRate({}), 0);

  DifficultyEstimatorSettings deadly;
  deadly.risk = 3;
  EXPECT_EQ(DifficultyEstimator(deadly, nullptr).FailRate({1}), 1);
  DifficultyEstimatorSettings careless;
  careless.turnWeight = careless.gapWeight = careless.exitWeight = careless.trapWeight = careless.redWeight = 0;
  EXPECT_EQ(DifficultyEstimator(careless, nullptr).ScoreRing(ring), 0);

  DifficultyEstimatorSettings strict;
  strict.maxTurn = 0;
  ring.turnNeeded = 0;
  EXPECT_FLOAT_EQ(DifficultyEstimator(strict, nullptr).ScoreRing(ring), (0 + 1 + 0.5f + 0.2f) / 5);
}

}  // namespace
}  // namespace game
