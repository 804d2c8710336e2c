// The automatic player finds the way down the tower.
#include <numbers>

#include "engine/physics/Collider.h"
#include "game/run/controls/PlayerController.h"
#include "game/run/tower/AutoPlayer.h"
#include "game/run/tower/Base.h"
#include "tests/game/run/ball/BallTest.h"

namespace game {
namespace {

struct Gap {
  float from, to;  // degrees from the ball, clockwise
};

// Creates a flat ring that consists of narrow sectors.
Mesh& RingWith(const std::vector<Gap>& gaps) {
  Mesh& ring = Mesh::Create("ring");
  ring.parts = {{}};
  constexpr float sector = 2;
  for (float angle = -180; angle < 180; angle += sector) {
    if (std::ranges::any_of(gaps, [&](const Gap& gap) { return angle >= gap.from && angle < gap.to; })) continue;
    const int first = static_cast<int>(ring.vertices.size());
    for (const float side : {angle, angle + sector}) {
      for (const float radius : {3.0f, 9.0f}) {
        ring.vertices.push_back({Rotation::Yaw(side) * Vec3{0, 0, radius}, Vec3::Up, {}, {}});
      }
    }
    for (const int corner : {0, 1, 3, 0, 3, 2}) ring.parts[0].push_back(first + corner);
  }
  return ring;
}

TEST_F(BallTest, TheAutoplayerTurnsToTheNearestGap) {
  const struct {
    const char* what;
    std::vector<Gap> gaps;
    int way;
  } cases[] = {{"the nearer one", {{30, 50}, {-80, -60}}, 1},
               {"the nearer one, on the other side", {{60, 80}, {-50, -30}}, -1},
               {"as far on both sides", {{30, 50}, {-50, -30}}, 1},
               {"right across", {{174, 180}, {-180, -174}}, -1},
               {"below the ball", {{-20, 20}}, 0},
               {"none", {}, 0}};
  AddObject("Tower").Add<Base>();
  AddObject("Drag").Add<PlayerController>();
  mc& ball = AddBall();
  AutoPlayer& player = AddObject("Player").Add<AutoPlayer>();
  for (const auto& [what, gaps, way] : cases) {
    GameObject& ring = AddObject("Ring");
    ring.SetLayer(Layer::Platform);
    ring.Add<MeshCollider>().SetMesh(RingWith(gaps));
    ball.Place().SetPosition({0, 2, 6});
    PlayerController::Instance()->ResetLastInput();
    player.ToggleAutoPlay();
    Run(0.01);
    player.ToggleAutoPlay();
    const Vec3 at = ball.Place().Position();
    EXPECT_NEAR(std::atan2(at.x, at.z) * 180 / std::numbers::pi, 7.2 * way, 0.1) << what;
    ring.Destroy();
    Run(0.01);
  }
}

TEST_F(BallTest, OnlyACarefulAutoplayerStopsAtTheGapInALongFrame) {
  AddObject("Tower").Add<Base>();
  AddObject("Drag").Add<PlayerController>();
  mc& ball = AddBall();
  AutoPlayer& player = AddObject("Player").Add<AutoPlayer>();
  GameObject& ring = AddObject("Ring");
  ring.SetLayer(Layer::Platform);
  ring.Add<MeshCollider>().SetMesh(RingWith({{10, 30}}));
  player.autoPlayActive = true;
  for (const bool isCareful : {false, true}) {
    player.isCareful = isCareful;
    ball.Place().SetPosition({0, 2, 6});
    PlayerController::Instance()->ResetLastInput();
    Loop::RunFrame(0.05);
    const Vec3 at = ball.Place().Position();
    const double turned = std::atan2(at.x, at.z) * 180 / std::numbers::pi;
    EXPECT_NEAR(turned, isCareful ? 17 : 36, 3) << isCareful;
  }
}

}  // namespace
}  // namespace game
