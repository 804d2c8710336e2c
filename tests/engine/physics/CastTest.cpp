// Rays and balls that search for the nearest collider.
#include "Stage.h"
#include "engine/physics/Casts.h"

using namespace base;
using namespace engine;

namespace {
using CastTest = Stage;

TEST_F(CastTest, FindsTheNearestFrontFaceInTheLayer) {
  AddRing("Ring", 0, -45, 90, 1).SetLayer(Layer::Platform);
  AddRing("Lower", -15, -45, 90).SetLayer(Layer::Platform);
  AddObject("Coin", {fromAxis, 2, 0}).Add<SphereCollider>().SetTrigger(true);
  GameObject& stone = AddObject("Stone", {fromAxis, 4, 0});
  stone.Add<SphereCollider>().SetRadius(0.5f);
  const struct {
    Vec3 from;
    Vec3 direction;
    float length;
    float radius;
    Layer layer;
    const char* met;
    float distance;
  } rows[] = {
      {{fromAxis, 3, 0}, {0, -2, 0}, 10, 0, Layer::Any, "Ring", 3},
      {{fromAxis, 3, 0}, {0, -2, 0}, 10, 1, Layer::Any, "Ring", 2},
      {{fromAxis, 3, 0}, {0, -2, 0}, 2.9f, 0, Layer::Any, "", 0},
      {{fromAxis, 9, 0}, {0, -1, 0}, 20, 0, Layer::Any, "Stone", 4.5f},
      {{fromAxis, 9, 0}, {0, -1, 0}, 20, 0, Layer::Platform, "Ring", 9},
      {{fromAxis, 4, 0}, {0, -1, 0}, 20, 0.2f, Layer::Any, "Ring", 3.8f},  // begins inside the stone
      {{fromAxis, -0.5f, 0}, {0, 1, 0}, 3, 0, Layer::Any, "", 0},          // a back side
      {{fromAxis, -0.5f, 0}, {0, -1, 0}, 20, 0, Layer::Any, "Lower", 14.5f},
      {{-fromAxis, 3, 0}, {0, -1, 0}, 90, 1, Layer::Any, "", 0},
  };
  for (const auto& row : rows) {
    SCOPED_TRACE(testing::Message() << "row " << &row - rows);
    const Hit hit = CastSphere(row.from, row.radius, row.direction, row.length, row.layer);
    EXPECT_EQ(hit ? hit.collider->Object().Name() : "", row.met);
    EXPECT_NEAR(hit.distance, row.distance, 0.002f);
  }

  stone.Place().SetPosition({fromAxis, 2.8f, 0});  // found at its new place
  const Hit hit = CastRay({fromAxis + 3, 2.8f, 0}, {-1, 0, 0}, 10);
  ASSERT_TRUE(hit);
  EXPECT_LT((hit.point - Vec3{fromAxis + 0.5f, 2.8f, 0}).Length(), 0.002f);
  EXPECT_LT((hit.normal - Vec3::Right).Length(), 0.002f);
}

TEST_F(CastTest, ARayFromARestingBallHitsTheGroundAndNotTheBall) {
  AddRing("Ring", 0, -45, 90);
  Body& ball = AddBall({fromAxis, 3, 0});
  Step(40);
  const Hit hit = CastRay(ball.Place().Position(), -Vec3::Up, 2);
  ASSERT_TRUE(hit);
  EXPECT_NEAR(hit.distance, radius, 0.003f);
  EXPECT_FALSE(CastRay(ball.Place().Position(), -Vec3::Up, 0.5f));
}
}  // namespace
