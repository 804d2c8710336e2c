// The camera of the second mode, with a target.
#include "Rounds.h"
#include "game/island/rounds/GameCamera.h"

namespace game {
namespace {

struct CameraTest : RoundTest {
  CameraTest() {
    rounds->run->Object().SetActive(false);
    Run(0.1);
    camera.SetTarget(thing);
    camera.ResetPosition();
  }
  Vec3 PlaceWith(float height) {
    thing.Place().SetPosition({0, height, 0});
    Run(0.05);
    return camera.Place().Position();
  }
  GameObject& thing = Scenes::Active().AddObject("Thing", {.position = {0, 100, 0}});
  GameCamera& camera = *First<GameCamera>();
};

TEST_F(CameraTest, FollowsItsTargetDownButNeverUp) {
  EXPECT_EQ(PlaceWith(40), (Vec3{0, 35.4f, -50}));
  EXPECT_EQ(PlaceWith(-10), (Vec3{0, camera.yOffset - 10, -50}));
  EXPECT_EQ(PlaceWith(40), (Vec3{0, camera.yOffset - 10, -50}));
}

TEST_F(CameraTest, ShowsTheIslandFromTheFrontAndTheRestFromAbove) {
  const auto ahead = [&] { return camera.Place().Rotation() * Vec3::Forward; };
  for (const float x : {GameCamera::BaseX, GameCamera::ShopX, GameCamera::TowerX}) {
    camera.SetPositionX(x, 0.2f);
    Run(0.4);
    const bool atBase = x == GameCamera::BaseX;
    EXPECT_LT((camera.Place().Position() - Vec3{x, atBase ? 0 : 35.4f, -50}).Length(), 0.01f) << x;
    EXPECT_NEAR(ahead().y, atBase ? 0 : -0.5446f, 0.001f) << x;
  }
}

TEST_F(CameraTest, AShakeReturnsItToItsPlace) {
  for (const bool isCutShort : {false, true}) {
    const Vec3 before = PlaceWith(0);
    camera.Shake(0.5f, 10, 2);
    Run(0.1);
    EXPECT_NE(camera.Place().Position(), before);
    camera.Object().SetActive(!isCutShort);
    Run(0.6);
    camera.Object().SetActive(true);
    Run(0.1);
    EXPECT_LT((camera.Place().Position() - before).Length(), 0.001f) << isCutShort;
  }
}

}  // namespace
}  // namespace game
