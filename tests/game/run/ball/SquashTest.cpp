/*
 * Checks how the ball's root is flattened and stretched, by comparing its scale with values worked
 * out by hand. The fixture builds a ball whose root rests at scale 2. The tests give the squash
 * system a speed, trigger a bounce, a death or an update, and read the scale back. Each animation
 * is switched on by a configuration override that lasts as long as the test's local variable.
 */
#include "BallTest.h"
#include "engine/physics/Collider.h"
#include "game/common/config/BallConfigs.h"
#include "game/run/effects/BallSquashStretch.h"

namespace game {
namespace {

class SquashTest : public BallTest {
 protected:
  // The root must be assigned inside this function, because root_ dereferences it as soon as
  // AddBall has returned. Members are initialised in the order of their declaration, so ball_ has
  // to stay first.
  mc& ball_ = AddBall([](mc& built) {
    GameObject& root = built.Object().AddChild("Root", {.scale = {2, 2, 2}});
    built.ballSquashStretch.root = root.Place();
    SphereCollider& sphere = built.Object().Add<SphereCollider>();
    sphere.SetRadius(1);
    built.bounceSphereCollider = sphere;
  });
  BallSquashStretch& squash_ = ball_.BallSquashStretchSystem();
  Transform& root_ = *ball_.ballSquashStretch.root;

  void FallAt(float speed) {
    ball_.m_rigidbody().SetVelocity({0, -speed, 0});
    squash_.TrackFallSpeed();
  }
  static void ExpectScale(Vec3 scale, Vec3 wanted) {
    EXPECT_NEAR(scale.x, wanted.x, 0.01f);
    EXPECT_NEAR(scale.y, wanted.y, 0.01f);
    EXPECT_NEAR(scale.z, wanted.z, 0.01f);
  }
};

TEST_F(SquashTest, FollowsTheSpeedOfTheFall) {
  const ConfigOverride on(VTL_BallAnimation{.BallSquashAnimationEnabled = true});
  struct Case {
    float speed, part;
  };
  for (const Case& one : {Case{25, 0.35f}, {60, 0.65f}, {210, 1}, {400, 1}}) {
    squash_.Reset();
    FallAt(one.speed);
    squash_.PlayBounceSquash();
    // At full strength, the rest scale of 2 becomes 6 wide and 0.5 high. A fall at 60 has 0.65 of
    // that: 2 + 4 * 0.65 = 4.6 wide and 2 - 1.5 * 0.65 = 1.025 high. Speeds of 210 and 400 give
    // the same full squash.
    ExpectScale(root_.Scale(), {2 + 4 * one.part, 2 - 1.5f * one.part, 2 + 4 * one.part});
  }
  Run(0.2);
  ExpectScale(root_.Scale(), {2, 2, 2});
}

TEST_F(SquashTest, TheSoftestBallIsNeverInverted) {
  const ConfigOverride on(VTL_BallAnimation{.BallSquashAnimationEnabled = true});
  // Multiplying the full squash by 1.7 would give a height of 2 - 1.5 * 1.7 = -0.55 and turn the
  // ball inside out, so the result needs a lower limit.
  ball_.ballSquashStretch.strength = 1.7f;
  FallAt(300);
  squash_.PlayBounceSquash();
  EXPECT_GT(root_.Scale().y, 0);
}

TEST_F(SquashTest, FlattensAsConfigured) {
  const ConfigOverride on(VTL_BallAnimation{.BallSquashAnimationEnabled = true, .bounceSquashScaleVertical = 0.02f});
  FallAt(300);
  squash_.PlayBounceSquash();
  EXPECT_NEAR(root_.Scale().y, 2 * 0.02f, 0.001f);
}

TEST_F(SquashTest, DoesNothingWhileDisabled) {
  FallAt(60);
  squash_.PlayBounceSquash();
  squash_.UpdateBallStretch();
  ExpectScale(root_.Scale(), {2, 2, 2});
}

// At one unit above the platform, the ball has covered half of the distance in which it prepares for the landing. The
// squash then has a quarter of its strength.
TEST_F(SquashTest, StartsBeforeTheContact) {
  const ConfigOverride on(VTL_BallAnimation{.BallSquashAnimationEnabled = true});
  Mesh& top = Mesh::Create("top");
  top.vertices = {{{-9, 0, -9}, Vec3::Up, {}, {}},
                  {{-9, 0, 9}, Vec3::Up, {}, {}},
                  {{9, 0, 9}, Vec3::Up, {}, {}},
                  {{9, 0, -9}, Vec3::Up, {}, {}}};
  top.parts = {{0, 1, 2, 0, 2, 3}};
  GameObject& platform = AddObject("Platform", {.position = {0, -2, 0}});
  platform.SetLayer(Layer::Platform);
  platform.Add<MeshCollider>().SetMesh(top);
  FallAt(60);
  ball_.m_rigidbody().SetVelocity({});  // without speed, the visible ball is where its body is
  squash_.UpdateBallStretch();
  constexpr float part = 0.65f * 0.25f;
  ExpectScale(root_.Scale(), {2 + 4 * part, 2 - 1.5f * part, 2 + 4 * part});
  squash_.Reset();
  FallAt(60);
  // The platform now spans x from 0.5 to 18.5. The ball's radius of 1 overlaps it, but the ball's
  // centre does not, and this must not count as a coming landing.
  platform.Place().SetPosition({9.5f, -2, 0});  // below the edge of the ball only
  squash_.UpdateBallStretch();
  ExpectScale(root_.Scale(), {2, 2, 2});
}

TEST_F(SquashTest, StretchesInTheAir) {
  const ConfigOverride on(VTL_BallAnimation{.BallStretchAnimationEnabled = true});
  for (int i = 0; i < 100; ++i) {
    ball_.m_rigidbody().SetVelocity({0, 210, 0});
    Loop::RunFrame(0.01);
  }
  ExpectScale(root_.Scale(), {1.64f, 2.9f, 1.64f});
  ball_.m_rigidbody().SetKinematic(true);
  squash_.UpdateBallStretch();
  ExpectScale(root_.Scale(), {2, 2, 2});
}

TEST_F(SquashTest, ADeadBallStaysFlatUntilReset) {
  const ConfigOverride on(VTL_BallAnimation{.BallSquashAnimationEnabled = true});
  FallAt(60);
  squash_.PlayBounceSquash();  // the ball has just bounced on the neighbouring ring
  FallAt(60);
  ball_.isActive = false;
  ball_.m_rigidbody().SetKinematic(true);
  squash_.PlayDeathSquash();
  // Half a second is longer than the 0.2 after which a bounce squash has sprung back, so the
  // recovery of the earlier bounce must not raise the dead ball again.
  Run(0.5);
  EXPECT_LT(root_.Scale().y, 1.9f);
  EXPECT_GT(root_.Scale().x, 2.1f);
  squash_.Reset();
  ExpectScale(root_.Scale(), {2, 2, 2});
}

TEST_F(BallTest, ABallWithARootAssignedLateKeepsItsSize) {
  const ConfigOverride on(VTL_BallAnimation{.BallSquashAnimationEnabled = true});
  mc& ball = AddBall();
  Transform& root = ball.Object().AddChild("Root", {.scale = {2, 2, 2}}).Place();
  // The ball was created without a root, so its rest scale cannot have been recorded then. If a
  // default of 1 were used instead, Reset would shrink this root.
  ball.ballSquashStretch.root = root;
  ball.BallSquashStretchSystem().PlayBounceSquash();
  Run(0.3);
  ball.BallSquashStretchSystem().Reset();
  EXPECT_EQ(root.Scale(), Vec3(2, 2, 2));
}
}  // namespace
}  // namespace game
