#include "Level.h"
#include "engine/render/Camera.h"
#include "game/common/config/LookConfigs.h"
#include "game/run/controls/PlayerController.h"

namespace game {
namespace {

TEST_F(LevelTest, AShakeReturnsTheCameraToItsPlace) {
  Run(2);
  MainCamera& camera = *MainCamera::Instance();
  const Vec3 place = camera.Place().Position();
  Vec3 view = camera.Place().Forward();
  const auto away = [&] {
    return (camera.Place().Position() - place).Length() + (camera.Place().Forward() - view).Length();
  };
  for (const ShakeType type : {ShakeType::PerlinPositional, ShakeType::Rotational, ShakeType::VerticalPunch}) {
    float farthest = 0;
    camera.Shake(3, 20, 1, type, false);
    for (int i = 0; i < 10; ++i) {
      Run(frame);
      farthest = std::max(farthest, away());
    }
    EXPECT_GT(farthest, 0.02f) << static_cast<int>(type);
    // The player turns the tower during the shake.
    camera.Place().SetRotation(Rotation::Yaw(30) * camera.Place().Rotation());
    view = Rotation::Yaw(30) * view;
    camera.Shake(0.18f, 20, 0.35f, type, false);  // replaces the first shake
    Run(0.3);
    EXPECT_LT(away(), 0.01f) << static_cast<int>(type);
  }
}

TEST_F(LevelTest, ACameraMovedDuringAShakeArrivesAtItsPlace) {
  Run(2);
  MainCamera& camera = *MainCamera::Instance();
  const Vec3 place = camera.Place().Position(), view = camera.Place().Forward();
  for (const ShakeType type : {ShakeType::PerlinPositional, ShakeType::Rotational}) {
    camera.Shake(5, 20, 1, type, false);
    camera.SetCameraBaseRotationAndPosition(true);
    Run(0.5);
    camera.StopShake();
    Run(0.1);
    EXPECT_LT((camera.Place().Position() - place).Length(), 0.01f) << static_cast<int>(type);
    EXPECT_LT((camera.Place().Forward() - view).Length(), 0.01f) << static_cast<int>(type);
  }
}

TEST_F(LevelTest, AnInterruptedShakeLeavesNoOffset) {
  Run(2);
  MainCamera& camera = *MainCamera::Instance();
  const Vec3 place = camera.Place().Position(), view = camera.Place().Forward();
  for (const ShakeType type : {ShakeType::PerlinPositional, ShakeType::Rotational}) {
    for (const bool sleeps : {false, true}) {
      camera.Shake(5, 20, 1, type, false);
      Run(0.1);
      if (sleeps) {
        camera.Object().SetActive(false);
        camera.Object().SetActive(true);
      } else {
        camera.SuspendForLevelTransition();
        camera.ResumeAfterLevelTransition();
      }
      Run(0.1);
      EXPECT_LT((camera.Place().Position() - place).Length(), 0.01f) << static_cast<int>(type) << sleeps;
      EXPECT_LT((camera.Place().Forward() - view).Length(), 0.01f) << static_cast<int>(type) << sleeps;
    }
  }
}

TEST_F(LevelTest, ThePlayerCanTurnAShakingCameraAroundTheTower) {
  Run(2);
  MainCamera& camera = *MainCamera::Instance();
  const Vec3 place = camera.Place().Position();
  camera.Shake(1, 25, 1, ShakeType::PerlinPositional, false);
  for (int i = 0; i < 90; ++i) {
    First<PlayerController>()->Rotate(4);
    Run(frame);
  }
  // The camera has turned round the tower, and moved down with the ball.
  const Vec3 moved = camera.Place().Position() - place;
  EXPECT_LT(std::hypot(moved.x, moved.z), 0.01f);
}

TEST_F(LevelTest, TheCameraFollowsDownButNotUp) {
  Run(2);
  Transform& rig = MainCamera::Instance()->Place();
  const float height = rig.Position().y;
  PutBallAt(Ball().Place().Position() + Vec3{0, 20, 0});
  Run(0.1);
  EXPECT_NEAR(rig.Position().y, height, 0.01f);
  PutBallAt({Ball().Place().Position().x, -100, Ball().Place().Position().z});
  Run(0.1);
  EXPECT_NEAR(rig.Position().y, MainCamera::Instance()->Yoffset - 100, 5);
}

TEST_F(LevelTest, TheCameraRisesEquallyFarInSlowFrames) {
  Run(2);
  const Ref<MainCamera> camera = MainCamera::Instance();
  const float height = camera->Place().Position().y;
  camera->GoUp();
  for (int i = 0; i < 12; ++i) Loop::RunFrame(0.16);
  EXPECT_GE(camera->Place().Position().y, height + 15);
  EXPECT_LT(camera->Place().Position().y, height + 15 + 15 * 0.16f);
}

TEST_F(LevelTest, TheCameraStartsAtItsConfiguredPlace) {
  Run(0.1);
  const ConfigOverride config(MainCameraConfig{.InitialAngle = {20, 10, 0, 5}, .InitialPosition = {0, 45}});
  const LogCapture log;
  MainCamera::Instance()->ResetForNewLevel();
  const Transform& rig = MainCamera::Instance()->Place();
  EXPECT_NEAR(rig.Rotation().ToEuler().x, 20, 0.01f) << "an additional number must be ignored";
  EXPECT_EQ(rig.Position(), (Vec3{0, 39, -50}));
  EXPECT_TRUE(log.Has("MainCameraConfig.InitialPosition"));
}

TEST_F(LevelTest, TheCamerasOffsetAndAngleCanBeSet) {
  MainCamera& rig = *MainCamera::Instance();
  const Transform& camera = rig.GameplayCamera()->Place();
  const Vec3 place = camera.LocalPosition(), angles = camera.LocalRotation().ToEuler();
  rig.SetOffsetY(7);
  rig.SetEulersX(12);
  EXPECT_EQ(camera.LocalPosition(), (Vec3{place.x, 7, place.z}));
  EXPECT_NEAR(camera.LocalRotation().ToEuler().x, 12, 0.01f);
  EXPECT_NEAR(camera.LocalRotation().ToEuler().y, angles.y, 0.01f);
}

}  // namespace
}  // namespace game
