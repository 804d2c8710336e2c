// The visible position of the ball between two physics steps.
#include "game/run/ball/BallVisualMotion.h"
#include "tests/game/run/ball/BallTest.h"

namespace game {
namespace {

class VisualMotionTest : public BallTest {
 protected:
  VisualMotionTest() : ball_(AddObject("Ball", {.position = {0, 50, 0}})) {
    ball_.SetActive(false);
    ball_.Add<Body>().SetUsesGravity(false);
    ball_.Add<BallVisualMotion>().visualRoot = ball_.AddChild("Look").Place();
    ball_.SetActive(true);
  }
  Body& PhysicalBody() { return *ball_.Get<Body>(); }
  BallVisualMotion& Motion() { return *ball_.Get<BallVisualMotion>(); }
  float SeenHeight() { return Motion().visualRoot->Position().y; }

  GameObject& ball_;
};

TEST_F(VisualMotionTest, TheBallFallsEvenlyAtAnyFrameRate) {
  PhysicalBody().SetVelocity({0, -10, 0});
  PhysicalBody().SetDamping(0);
  Run(0.05);
  constexpr double frame = 1.0 / 144;
  for (int i = 0; i < 50; ++i) {
    const float before = SeenHeight();
    Loop::RunFrame(frame);
    EXPECT_NEAR(before - SeenHeight(), 10 * frame, 0.001);
    EXPECT_NEAR(Motion().Position().y, SeenHeight(), 0.001) << "the camera must follow the visible ball";
  }
  EXPECT_NEAR(Motion().VerticalVelocity(), -10, 0.01);
}

TEST_F(VisualMotionTest, AJumpOfTheBallIsNotAFastFall) {
  PhysicalBody().SetVelocity({0, -10, 0});
  Run(0.05);
  const int version = Motion().ResetVersion();
  ball_.Place().SetPosition({0, 70, 0});
  Loop::RunFrame(0.001);
  EXPECT_GT(SeenHeight(), 69);
  EXPECT_EQ(Motion().ResetVersion(), version + 1);

  for (const bool held : {true, false}) {
    PhysicalBody().SetKinematic(held);
    Run(0.05);
    EXPECT_EQ(Motion().ResetVersion(), version + (held ? 2 : 3));
    EXPECT_EQ(Motion().VerticalVelocity(), 0);
  }
}

TEST_F(VisualMotionTest, TheCameraFollowsABallWithoutAVisualRoot) {
  Motion().visualRoot = nullptr;
  PhysicalBody().SetVelocity({0, -10, 0});
  Run(1);
  EXPECT_NEAR(Motion().Position().y, ball_.Place().Position().y, 0.3f);
}

}  // namespace
}  // namespace game
