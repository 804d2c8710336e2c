// The curves of the ball's trail.
#include <gtest/gtest.h>

#include "engine/render/Trail.h"
#include "game/common/config/LookConfigs.h"
#include "game/run/ball/BallVisualMotion.h"
#include "game/run/ball/TrailCurveUtility.h"
#include "game/run/ball/TrailEmitSpaceController.h"
#include "tests/game/run/ball/BallTest.h"

namespace game {
namespace {
using Curves = TrailCurveUtility;

// Adds up the straight distances between neighbouring points. An empty path or a single point
// gives 0, because the loop starts at the second point.
float LengthOf(const std::vector<Vec3>& path) {
  float length = 0;
  for (std::size_t i = 1; i < path.size(); ++i) length += (path[i] - path[i - 1]).Length();
  return length;
}

TEST(TrailCurve, GoesThroughItsPointsInSmallSteps) {
  std::vector<Vec3> curve;
  // One unit in steps of 0.2 makes five pieces and therefore six points. The limit of 0 does not
  // shorten the curve. The output runs from the last input point back to the first, so its front
  // is the head.
  Curves::RenderCurve(std::vector<Vec3>{{0, 1, 0}, {0, 0, 0}}, 0.2f, 0, curve);
  EXPECT_EQ(curve.size(), 6u);
  EXPECT_NEAR(LengthOf(curve), 1, 0.001);
  EXPECT_EQ(curve.front(), Vec3());
  Curves::AnchorHead(curve, {2, 0, 0});
  EXPECT_EQ(curve.front(), Vec3(2, 0, 0));
  EXPECT_NEAR((curve.back() - Vec3{2, 1, 0}).Length(), 0, 0.001) << "the whole curve must move with its head";

  // The straight lines between these points measure 5 + 5.66 units, well over the limit of 6. The
  // cut has to take the far end away, since the head belongs at the newest point.
  const std::vector<Vec3> corner = {{0, 9, 0}, {0, 4, 0}, {4, 0, 0}};
  Curves::RenderCurve(corner, 0.2f, 6, curve);
  EXPECT_NEAR(LengthOf(curve), 6, 0.001) << "a long curve must be cut off";
  EXPECT_EQ(curve.front(), corner.back()) << "the curve must be cut off at its old end";

  // A single point has no direction and gives no curve. The vector still holds the previous
  // result, so RenderCurve must also clear it.
  Curves::RenderCurve(std::vector<Vec3>{{1, 1, 1}}, 0.2f, 6, curve);
  EXPECT_TRUE(curve.empty());
}

TEST(TrailCurve, SmoothingRoundsCornersAndKeepsTheEnds) {
  const std::vector<Vec3> corner = {{0, 3, 0}, {0, 2, 0}, {0, 1, 0}, {0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}};
  std::vector<Vec3> smooth;
  Curves::SmoothPath(corner, 1, smooth);
  EXPECT_EQ(smooth.front(), corner.front());
  EXPECT_EQ(smooth.back(), corner.back());
  // The mean is taken along the length of the path, not over the listed points. At the corner, the
  // upright unit has a mean height of 0.5 and the level unit has 0, which gives 0.25. A plain mean
  // of the three nearest points would give 0.33.
  EXPECT_NEAR(smooth[3].x, 0.25, 0.001) << "a point must be the mean of one unit to each side";
  EXPECT_NEAR(smooth[3].y, 0.25, 0.001);
  EXPECT_NEAR((smooth[1] - corner[1]).Length(), 0, 0.001) << "a straight part must not change";
  // A radius of 0 must return the path unchanged instead of dividing by an empty length.
  Curves::SmoothPath(corner, 0, smooth);
  EXPECT_EQ(smooth, corner);
}

TEST(TrailCurve, ALongStraightCurveStaysStraight) {
  std::vector<Vec3> straight(20'000), smooth;
  // The line is about 2000 units long, so rounding errors of a running sum would show up here.
  // Points near the ends are compared as well: the range to each side must shrink equally there,
  // or the mean would be pulled inwards.
  for (std::size_t i = 0; i < straight.size(); ++i) straight[i] = {3, -0.1f * static_cast<float>(i), 1};
  Curves::SmoothPath(straight, 1, smooth);
  float most = 0;
  for (std::size_t i = 0; i < straight.size(); ++i) most = std::max(most, (smooth[i] - straight[i]).Length());
  EXPECT_LT(most, 0.002f);
}

TEST(TrailCurve, FollowsItsTargetAroundTheTower) {
  constexpr float radius = 8.6f, nearby = 1;  // in degrees; `nearby` is inside the dead zone
  float angle = 0, speed = 0;
  const auto follow = [&](Vec3 target, float seconds) {
    return Curves::FollowOrbit(angle, speed, target, {}, 0.2f, 0.04f, 0.4f, seconds);
  };
  // The yaw is negated so that the angle which FollowOrbit keeps grows along with `degrees`.
  const auto at = [](float degrees) { return Rotation::Yaw(-degrees) * Vec3{radius, 5, 0}; };
  follow(at(nearby), 0.1f);
  EXPECT_EQ(angle, 0);
  // The variables angle and speed carry the state from call to call. One frame of 1/60 second must
  // bring the angle to within 3 degrees of the target, without passing it.
  const Vec3 place = follow(at(90), 1.0f / 60);
  EXPECT_GT(angle, 87) << "the curve must keep up with a fast target";
  EXPECT_LT(angle, 90);
  EXPECT_NEAR(std::hypot(place.x, place.z), radius, 0.001);
  EXPECT_EQ(place.y, 5);
  // A target on the axis has no angle around it, so the result must be the target itself.
  EXPECT_EQ(follow({0, 3, 0}, 0.1f), Vec3(0, 3, 0));

  angle = 170;
  speed = 0;
  // From 170, the shorter way to -170 is 20 degrees across 180 and ends near 190. The remainder
  // compares directions: 190 + 170 is a full turn and gives 0.
  follow(at(-170), 1.0f / 60);
  EXPECT_NEAR(std::remainder(angle + 170, 360.0f), 0, 3) << "the curve must turn in the shorter direction";
}

class TrailTest : public BallTest {
 protected:
  // Creates a ball that moves around the tower, and returns its trail.
  static Trail& Draw(bool smooth, bool hasCurve, const Ref<Trail>& curve = nullptr) {
    // The override ends when Draw returns, so LengthAfterFall has to set the same value again for
    // its own frames.
    const ConfigOverride config(GraphicSettingsConfig{.smoothPlayerTrail = smooth});
    GameObject& ball = AddObject("Ball", {.position = {8, 20, 0}});
    Trail& trail = ball.AddChild("Trail").Add<Trail>();
    TrailEmitSpaceController& shape = trail.Object().Add<TrailEmitSpaceController>();
    shape.trail = trail;
    // Without a separate ribbon, the trail itself serves as the ribbon for the curve.
    if (hasCurve) shape.curve = curve ? curve : Ref<Trail>(trail);
    // Each step turns the ball by 3 degrees and lowers it by one unit. Over the whole way of 45
    // degrees at radius 8, the ball moves about 6 units sideways, which separates a curved trail
    // clearly from an upright one.
    for (int i = 1; i <= 15; ++i) {
      ball.Place().SetPosition(Rotation::Yaw(3.0f * static_cast<float>(i)) * Vec3{8, 20 - static_cast<float>(i), 0});
      Run(0.01);
    }
    return trail;
  }
  static float LengthAfterFall(const Trail& trail, bool smooth) {
    const ConfigOverride config(GraphicSettingsConfig{.smoothPlayerTrail = smooth});
    Transform& ball = *trail.Place().Parent();
    for (int i = 0; i < 20; ++i) {
      ball.SetPosition(ball.Position() - Vec3{0, 0.1f, 0});
      Run(0.01);
    }
    // The front is the oldest point and the back is the one at the ball. The fall covers 2 units
    // in 0.2 seconds, so a trail that lasts 0.1 seconds should be about 1 unit high.
    return trail.Points().empty() ? 0 : trail.Points().front().y - trail.Points().back().y;
  }
  static float WidthOf(const Trail& trail) {
    const Vec3 way = trail.Points().front() - trail.Points().back();
    return std::hypot(way.x, way.z);
  }
};

TEST_F(TrailTest, IsCurvedOnlyWithARibbonForTheCurve) {
  const Trail& curved = Draw(true, true);
  EXPECT_GT(WidthOf(curved), 1);
  EXPECT_LT((curved.Points().back() - curved.Place().Position()).Length(), 0.01f) << "the curve must begin at the ball";
  EXPECT_LT(WidthOf(Draw(false, true)), 0.5f) << "upright";
  EXPECT_LT(WidthOf(Draw(true, false)), 0.5f);
}

TEST_F(TrailTest, TheCurveLastsAsLongAsItsTrailAndEndsWithItsController) {
  Trail& trail = Draw(true, true);
  trail.SetSeconds(0.1f);
  EXPECT_NEAR(LengthAfterFall(trail, true), 1, 0.15f);
  trail.Get<TrailEmitSpaceController>()->SetEnabled(false);
  EXPECT_EQ(LengthAfterFall(trail, true), 0) << "without its controller, the trail must have no curve";
}

TEST_F(TrailTest, EmitsOnlyWhenEmittingIsEnabled) {
  for (const bool smooth : {false, true}) {
    Trail& trail = Draw(smooth, true);
    trail.SetSeconds(0.1f);
    for (const bool emits : {false, true}) {
      trail.SetEmitting(emits);
      // The controller has to be told to read the emitting flag again. The fall then takes 0.2
      // seconds, twice the life of the trail, so what Draw left behind has faded before the length
      // is measured.
      trail.Get<TrailEmitSpaceController>()->RequestConfigRefresh();
      EXPECT_EQ(LengthAfterFall(trail, smooth) > 0.5f, emits) << smooth;
    }
  }
}

TEST_F(TrailTest, DrawsNoStreakAcrossAJump) {
  for (const bool smooth : {false, true}) {
    const ConfigOverride config(GraphicSettingsConfig{.smoothPlayerTrail = smooth});
    GameObject& ball = AddObject("Ball", {.position = {8, 20, 0}});
    ball.Add<Body>().SetUsesGravity(false);
    BallVisualMotion& motion = ball.Add<BallVisualMotion>();
    Trail& trail = ball.AddChild("Trail").Add<Trail>();
    TrailEmitSpaceController& shape = trail.Object().Add<TrailEmitSpaceController>();
    shape.trail = shape.curve = trail;
    motion.visualRoot = trail.Place();
    for (const float height : {20.0f, 40.0f}) {  // the second height is that after a revive
      ball.Place().SetPosition({8, height, 0});
      // The ball ends its first fall at 18 and is then put at 40. If the old points were kept, the
      // oldest would lie near 20 and the newest at 38, which gives about -18 instead of 2.
      EXPECT_NEAR(LengthAfterFall(trail, smooth), 2, 0.3f) << smooth << " at " << height;
    }
  }
}

TEST_F(TrailTest, OnlyOneOfTwoRibbonsIsShown) {
  GameObject& place = AddObject("Curve");
  Trail& curve = place.Add<Trail>();
  curve.SetEnabled(false);  // disabled until the configuration needs it
  for (const bool smooth : {false, true}) {
    const Ref<Trail> upright = Draw(smooth, true, curve);
    place.Place().SetPosition({0, smooth ? 5.0f : 9.0f, 0});
    Run(0.02);
    EXPECT_EQ(curve.Points().empty(), !smooth);
    EXPECT_EQ(curve.IsAwake(), smooth);
    EXPECT_EQ(upright->Points().empty(), smooth);
    // Both rounds share one curve ribbon. The first controller must be gone before the second one
    // takes the ribbon over.
    upright->Place().Parent()->Object().Destroy();
  }
}

}  // namespace
}  // namespace game
