// How bodies move, what stops them, and that they never pass through anything.
#include "Stage.h"
#include "base/Random.h"
#include "engine/physics/Mover.h"

using namespace base;
using namespace engine;

namespace {
class BodyTest : public Stage {
 protected:
  static float AngleOf(const Component& component) {
    const Vec3 at = component.Place().Position();
    return std::atan2(-at.z, at.x) * 180 / std::numbers::pi_v<float>;
  }
};

TEST_F(BodyTest, ABounceHasTheHeightAndDurationThatLevelsExpect) {
  for (const float damping : {1.8f, 1.4f}) {
    Body& ball = AddBall({fromAxis, radius, 0});
    ball.Get<Toucher>()->bounce = 60;
    ball.SetDamping(damping);
    GameObject& ring = AddRing("Ring", 0, -20, 40);
    while (ball.Velocity().y <= 0) Step();
    TakeCalls(ball);
    float top = 0;
    int steps = 1;
    for (; TakeCalls(ball) != std::vector<std::string>{"begin Ring"}; ++steps) {
      top = std::max(top, ball.Place().Position().y - radius);
      Step();
      ASSERT_LT(steps, 100);
    }
    EXPECT_GT(top, 9);
    EXPECT_LT(top, 10);
    EXPECT_NEAR(static_cast<float>(steps) * 0.02f, 0.8f, 0.05f);
    ball.Object().Destroy();
    ring.Destroy();
  }
}

TEST_F(BodyTest, LandsOnRingsAtAnySpeed) {
  for (const float thickness : {0.0f, 1.0f}) {
    for (const float turning : {0.0f, 3.0f}) {  // degrees per step
      GameObject& ring = AddRing("Ring", 0, -60, 120, thickness);
      for (float speed = 5; speed <= 400; speed += 13.7f) {
        for (const float start : {3.0f, 3.77f, 9.1f}) {
          SCOPED_TRACE(testing::Message() << thickness << " " << turning << " " << speed << " " << start);
          ring.Place().SetRotation(Rotation::Yaw(-60));
          Body& ball = AddBall({fromAxis, start, 0.01f * speed});
          ball.SetVelocity({0, -speed, 0});
          for (int i = 0; i < 7; ++i) {
            ring.Place().Turn(Vec3::Up, turning);
            Step();
          }
          for (int i = 0; i < 100 && ball.Velocity().y < 0; ++i) Step();
          EXPECT_NEAR(ball.Place().Position().y, radius, 0.002f);
          EXPECT_EQ(ball.Place().Position().x, fromAxis);
          EXPECT_EQ(ball.Place().Position().z, 0.01f * speed);
          EXPECT_THAT(TakeCalls(ball), testing::ElementsAre("begin Ring"));
          ball.Object().Destroy();
        }
      }
      ring.Destroy();
    }
  }
}

TEST_F(BodyTest, RisesThroughOpenSurfacesOnly) {
  for (const float speed : {10.0f, 30.0f, 60.0f, 120.0f, 210.0f}) {
    for (float start = -3; start < -1; start += 0.13f) {
      SCOPED_TRACE(testing::Message() << speed << " " << start);
      GameObject& open = AddRing("Open", 0, -30, 60);
      Body& ball = AddBall({fromAxis, start, 0});
      ball.SetVelocity({0, speed, 0});
      Step();
      while (ball.Velocity().y > 0) Step();
      const bool through = ball.Place().Position().y > 0;
      Step(200);
      EXPECT_EQ(ball.Place().Position().y > 0, through);
      if (through) EXPECT_NEAR(ball.Place().Position().y, radius, 0.002f);
      EXPECT_EQ(TakeCalls(ball).size(), through ? 1u : 0u);
      EXPECT_EQ(through, speed > 10);
      ball.Object().Destroy();
      open.Destroy();
    }
  }
  AddRing("Closed", 0, -30, 60, 1);
  Body& ball = AddBall({fromAxis, -4, 0});
  ball.SetVelocity({0, 210, 0});
  Step(3);
  EXPECT_THAT(TakeCalls(ball), testing::ElementsAre("begin Closed", "end Closed"));
  EXPECT_LT(ball.Place().Position().y, -1 - radius);
}

TEST_F(BodyTest, SeamsBetweenPiecesNeverDeflectTheBall) {
  AddRing("Left", 0, -30, 30);
  AddRing("Right", 0, 0, 30);
  for (float aside = -1; aside <= 1; aside += 0.037f) {
    Body& ball = AddBall({fromAxis, 4, aside});
    ball.SetVelocity({0, -80, 0});
    Step(20);
    EXPECT_NEAR(ball.Place().Position().y, radius, 0.002f);
    EXPECT_EQ(ball.Velocity().x, 0) << aside;
    EXPECT_EQ(ball.Velocity().z, 0) << aside;
    ball.Object().Destroy();
  }
  Body& ball = AddBall({fromAxis, radius, -3});  // rolls over the seam
  for (int i = 0; i < 30; ++i) {
    ball.SetVelocity({0, ball.Velocity().y, 10});
    Step();
    EXPECT_NEAR(ball.Place().Position().y, radius, 0.002f);
    EXPECT_EQ(ball.Velocity().z, 10);
  }
}

TEST_F(BodyTest, AnEdgePushesTheBallSidewaysOnlyIfThatIsAllowed) {
  AddRing("Ring", 0, 0, 40);  // the ball's side hits its end
  Body& free = AddBall({fromAxis, 3, 0.6f});
  Step(15);
  EXPECT_GT(free.Place().Position().z, 0.7f);
  free.Object().Destroy();

  Body& ball = AddBall({fromAxis, 3, 0.6f});
  ball.SetMovesSideways(false);
  ball.Get<Toucher>()->bounce = 60;
  Step(100);
  EXPECT_EQ(ball.Place().Position().x, fromAxis);
  EXPECT_EQ(ball.Place().Position().z, 0.6f);
  EXPECT_GT(ball.Place().Position().y, 0);
}

// The finger turns the ball round the tower, at up to 60 radians per second.
TEST_F(BodyTest, AFlickedBallStopsAtWallsAndDoesNotStick) {
  for (const float degreesPerSecond : {100.0f, 700.0f, 3400.0f}) {
    for (const float way : {1.0f, -1.0f}) {
      SCOPED_TRACE(testing::Message() << degreesPerSecond << " " << way);
      GameObject& floor = AddRing("Floor", 0, 0, 360);
      GameObject& wall = AddRing("Wall", 4, 100, 20, 4);
      Body& ball = AddBall({fromAxis, 1.5f, 0});
      const auto flick = [&](float degrees) {
        ball.Place().Orbit({}, Vec3::Up, degrees);
        Step();
      };
      for (int i = 0; i < 150; ++i) flick(way * degreesPerSecond * 0.02f);
      const float beside = std::asin(radius / fromAxis) * 180 / std::numbers::pi_v<float>;
      EXPECT_NEAR(AngleOf(ball), way > 0 ? 100 - beside : 120 + beside, 0.1f);
      EXPECT_NEAR(ball.Place().Position().y, radius, 0.002f);
      const float before = AngleOf(ball);
      flick(-way * 10);
      EXPECT_NEAR(AngleOf(ball), before - way * 10, 0.01f);
      ball.SetVelocity({0, 60, 0});
      Step();
      EXPECT_GT(ball.Place().Position().y, 1.9f);
      for (GameObject* object : {&floor, &wall, &ball.Object()}) object->Destroy();
    }
  }
}

// Whatever the finger and the rotating rings do, the ball keeps bouncing round the tower, above the lowest ring.
TEST_F(BodyTest, WildFlicksNeverLoseTheBall) {
  for (int run = 0; run < 24; ++run) {
    SCOPED_TRACE(run);
    Random random(run);
    const auto upTo = [&](int end) { return static_cast<float>(random.Next() % end); };
    const float thickness = run % 2 ? 1 : 0;
    std::vector<GameObject*> pieces;
    for (int i = 0; i < 16; ++i) {
      if (i % 8 == 0 || random.Next() % 3 == 0) continue;  // gaps
      pieces.push_back(&AddRing("Piece", i < 8 ? 0 : -15, 45 * static_cast<float>(i), 45, thickness));
    }
    GameObject& floor = AddRing("Floor", -30, 0, 360, thickness);
    GameObject& wall = AddRing("Wall", -26, 100, 15, 4);
    Body& ball = AddBall({fromAxis, 3, 0});
    ball.SetMovesSideways(false);
    ball.SetDamping(1.6f);
    ball.Get<Toucher>()->bounce = 60;
    float flick = 0;
    int sinceLanding = 0;
    for (int i = 0; i < 1000; ++i) {
      if (i % 10 == 0) flick = upTo(137) - 68;
      for (GameObject* piece : pieces) piece->Place().Turn(Vec3::Up, static_cast<float>(run));
      ball.Place().Orbit({}, Vec3::Up, flick);
      Step();
      const Vec3 at = ball.Place().Position();
      ASSERT_NEAR(std::hypot(at.x, at.z), fromAxis, 0.01f) << i;
      ASSERT_GT(at.y, -30 + radius - 0.01f) << i;
      sinceLanding = TakeCalls(ball).empty() ? sinceLanding + 1 : 0;
      ASSERT_LT(sinceLanding, 80) << i;
    }
    pieces.insert(pieces.end(), {&floor, &wall, &ball.Object()});
    for (GameObject* object : pieces) object->Destroy();
  }
}

TEST_F(BodyTest, TurningWallPushesTheBall) {
  AddRing("Floor", 0, 0, 360);
  GameObject& wall = AddRing("Wall", 4, 90, 10, 4);
  for (const float degreesPerStep : {1.0f, 14.0f, 25.0f}) {
    Body& ball = AddBall({fromAxis, radius, 0});
    wall.Place().SetRotation(Rotation::Yaw(90));
    Step();
    for (float turned = 90; turned < 450; turned += degreesPerStep) {
      wall.Place().Turn(Vec3::Up, degreesPerStep);
      Step();
      EXPECT_NEAR(ball.Place().Position().y, radius, 0.002f);
    }
    const Vec3 local = wall.Place().ToLocal(ball.Place().Position());
    const float ahead = std::atan2(-local.z, local.x) * 180 / std::numbers::pi_v<float>;
    EXPECT_GT(ahead, 10) << degreesPerStep;  // still in front of the wall that pushed it
    EXPECT_LT(ahead, 40) << degreesPerStep;
    ball.Object().Destroy();
  }
}

TEST_F(BodyTest, LiftCarriesTheBall) {
  GameObject& lift = AddRing("Lift", 0, -30, 60);
  Body& ball = AddBall({fromAxis, 2, 0});
  for (int i = 0; i < 100; ++i) {
    lift.Place().SetPosition({0, 0.3f * static_cast<float>(i), 0});
    Step();
  }
  EXPECT_NEAR(ball.Place().Position().y - lift.Place().Position().y, radius, 0.01f);
}

TEST_F(BodyTest, SettingThePositionKeepsTheVelocity) {
  AddRing("Ceiling", 10, 0, 360, 1);
  Body& ball = AddBall({fromAxis, 0, 0});
  Body::SetGravity({});
  ball.SetVelocity({0, 5, 0});
  Step();
  ball.Place().SetPosition(ball.Place().Position() + Vec3{0, 20, 0});  // jumps beyond the ceiling
  Step();
  EXPECT_NEAR(ball.Place().Position().y, 20.2f, 1e-4f);
  EXPECT_EQ(ball.Velocity(), Vec3(0, 5, 0));

  ball.SetKinematic(true);
  ball.SetVelocity({0, 9, 0});
  ball.Accelerate({0, 9, 0});
  Step();
  EXPECT_EQ(ball.Velocity(), Vec3());
  EXPECT_NEAR(ball.Place().Position().y, 20.2f, 1e-4f);
}

TEST_F(BodyTest, LoosePieceFliesAndSpins) {
  Body& piece = AddObject("Piece").Add<Body>();
  piece.SetVelocity({3, 10, 0});
  piece.SetSpin({0, 90, 0});
  piece.Accelerate({0, 220, 0});
  Step();
  EXPECT_NEAR(piece.Velocity().y, 12, 1e-4f);
  Step(49);
  EXPECT_NEAR(piece.Velocity().y, 12 - 49 * 2.4f, 1e-3f);
  EXPECT_NEAR(piece.Place().Position().x, 3, 1e-4f);
  EXPECT_NEAR((piece.Place().Right() + Vec3::Forward).Length(), 0, 1e-3f);
  Mover().Move(piece);
  EXPECT_NEAR(piece.Place().Position().x, 3.06f, 1e-4f);
}
}  // namespace
