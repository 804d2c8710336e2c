#include "Level.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/tower/RingDebris.h"

namespace game {
namespace {

TEST_F(LevelTest, LongPiecesFallIntoWedgesAndAreWholeAfterwards) {
  Run(0.1);
  Ball().StopBall();
  const int all = RingDebris::Instance->WedgesLeft();
  std::vector<std::pair<Ref<Renderer>, Ref<Mesh>>> before;
  GameObject& ring = *Base::Instance()->platforms[0];
  for (const Ref<PlatformMesh>& piece : ring.FindAllBelow<PlatformMesh>()) {
    before.emplace_back(piece->meshFilter, piece->meshFilter->ShownMesh());
  }
  Ball().ForceDestroyVisual(ring, nullptr);
  Run(0.05);
  EXPECT_LT(RingDebris::Instance->WedgesLeft(), all);
  Run(2);
  EXPECT_EQ(RingDebris::Instance->WedgesLeft(), all);
  for (const auto& [look, mesh] : before) EXPECT_EQ(look->ShownMesh(), mesh);
}

// The camera's and the ball's places decide, so this breaks every ring round them.
TEST_F(LevelTest, NoPieceHidesTheBall) {
  Run(0.1);
  Ball().StopBall();
  const Ref<Transform> camera = MainCamera::instance->GameplayCamera()->Place();
  const Vec3 ball = Ball().Place().Position(), sight = (camera->Position() - ball).Normalized();
  GameObject& ring = *Base::Instance()->platforms[0];
  const std::vector<Ref<PlatformMesh>> pieces = ring.FindAllBelow<PlatformMesh>();
  ring.Place().SetPosition({0, ball.y + 4, 0});
  Ball().ForceDestroyVisual(ring, nullptr);
  Run(0.25);
  for (const Ref<PlatformMesh>& piece : pieces) {
    const Vec3 way = piece->Place().ToWorld(Rotation::Yaw(15) * Vec3::Right * 9.2f) - ball;
    const float aside = (way - sight * Dot(way, sight)).Length();
    if (Dot(way, sight) > 0 && aside < 2.5f) EXPECT_LT(piece->Place().Scale().x, 0.1f);
  }
}

}  // namespace
}  // namespace game
