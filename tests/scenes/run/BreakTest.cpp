#include "Level.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/run/tower/RingDebris.h"
#include "game/run/tower/colorSchemen.h"
#include "scenes/run/Segments.h"

namespace game {
namespace {

TEST_F(LevelTest, LongPiecesBreakIntoWedgesAndAreRestored) {
  PlatformMesh::Prepare(scenes::SmoothShape(), 30);
  Run(0.1);
  Ball().StopBall();
  const int all = RingDebris::Instance()->WedgesLeft();
  for (const bool isInterrupted : {false, true}) {
    std::vector<std::pair<Ref<Renderer>, Ref<Mesh>>> before;
    GameObject& ring = *Base::Instance()->platforms[isInterrupted ? 1 : 0];
    for (const Ref<PlatformMesh>& piece : ring.FindAllBelow<PlatformMesh>()) {
      before.emplace_back(piece->meshFilter, piece->meshFilter->ShownMesh());
    }
    Ball().ForceDestroyVisual(ring, nullptr);
    Run(0.05);
    EXPECT_LT(RingDebris::Instance()->WedgesLeft(), all);
    isInterrupted ? Ball().StopRoutines() : Run(2);  // as a quick restart does
    EXPECT_EQ(RingDebris::Instance()->WedgesLeft(), all);
    for (const auto& [look, mesh] : before) EXPECT_EQ(look->ShownMesh(), mesh);
  }
}

TEST_F(LevelTest, PiecesWithAnOverriddenShapeDoNotBreakIntoWedges) {
  PlatformMesh::Prepare(scenes::SmoothShape(), 30);
  Run(0.1);
  Ball().StopBall();
  const int all = RingDebris::Instance()->WedgesLeft();
  GameObject& ring = *Base::Instance()->platforms[0];
  for (const Ref<PlatformMesh>& piece : ring.FindAllBelow<PlatformMesh>()) {
    piece->height.overrideBaseValue = true;
    piece->UpdateMesh();
  }
  Ball().ForceDestroyVisual(ring, nullptr);
  EXPECT_EQ(RingDebris::Instance()->WedgesLeft(), all);
}

TEST_F(LevelTest, ARingBreaksOnlyOnce) {
  Run(0.1);
  Ball().StopBall();
  int broken = 0;
  GameObject& ring = *Base::Instance()->platforms[1];
  Ball().OnBreakPlatform.Add([&] {
    ++broken;
    EXPECT_TRUE(ring.Place().Children().empty())
        << "OnBreakPlatform must be raised after the pieces have left the ring";
  });
  Ball().ForceDestroyVisual(ring, nullptr);
  Ball().ForceDestroyVisual(ring, nullptr);
  Run(0.1);
  Ball().ForceDestroyVisual(ring, nullptr);
  EXPECT_EQ(broken, 1);

  GameObject& finish = *Base::Instance()->platforms[2];
  Ball().ForceDestroyVisual(finish, finish.Place());
  Ball().ForceDestroyVisual(finish, nullptr);
  EXPECT_EQ(broken, 2) << "the finish must count as broken exactly once";
}

// A ring that turns gold grows, and multipliers grow while the ball passes them.
TEST_F(LevelTest, BrokenPiecesKeepTheirSizeAndAreHarmless) {
  RingDebris::Instance()->style = {};
  Run(0.1);
  Ball().StopBall();
  GameObject& ring = *Base::Instance()->platforms[1];
  ring.Place().SetScale(3);
  const Ref<Transform> piece = ring.FindBelow<PlatformMesh>()->Place();
  const Ref<MeshCollider> surface = ring.FindBelow<MeshCollider>();
  surface->Object().SetTag(tags::Fail);
  surface->SetEnabled(false);  // the code that disabled it may enable it again
  Ball().ForceDestroyVisual(ring, nullptr);
  Run(0.5);
  EXPECT_GT(piece->Scale().x, 2.5f);
  EXPECT_EQ(surface->Object().Tag(), tags::Untagged) << "pieces of a broken ring must not be deadly";
}

TEST_F(LevelTest, RingsBrokenByForceTakeTheMaterialOfTheBall) {
  Run(0.1);
  Ball().brokenMat = nullptr;  // the ring then uses its own material
  for (const bool burns : {false, true}) {
    const Ref<Renderer> look = Base::Instance()->platforms[burns ? 1 : 0]->FindBelow<PlatformMesh>()->meshFilter;
    Ball().onFever = burns;
    Ball().ForceDestroy(nullptr, false, false);
    EXPECT_EQ(look->SharedMaterial(), Ball().mcMat);
  }
}

TEST_F(LevelTest, RingsBrokenByAGoldenBoostAreGoldenFromTheStart) {
  Run(0.1);
  const auto middle = [](const Ref<Material>& material) { return material->Color("_MidColor"); };
  Ball().Boost(1, 0.15f, FeverTypes::Gold);
  EXPECT_EQ(middle(Ball().brokenMat), middle(colorSchemen::Instance()->mcRefGold));
}

// Cut fragments are reused.
TEST_F(LevelTest, ReusedFragmentsReturnToTheirPlaceAndSize) {
  Run(0.1);
  Ball().StopBall();
  GameObject& ring = *Base::Instance()->platforms[1];
  GameObject& root = ring.AddChild("Fragments");
  root.Place().SetScale(2);
  const Ref<Transform> fragment = root.AddChild("Fragment").Add<PlatformMesh>().Place();
  fragment->SetScale(0.5f);
  Ball().ForceDestroyVisual(ring, root.Place());
  Run(2.1);
  EXPECT_EQ(fragment->Parent(), Ref<Transform>(root.Place()));
  EXPECT_NEAR(fragment->Scale().x, 0.5f, 0.001f);
}

TEST_F(LevelTest, TheTowerCanBeClearedWhileItsFirstRingBreaks) {
  Run(0.1);
  GameManager::Instance()->OnPlayClicked();
  AutoPlayer::Instance()->autoPlayActive = true;
  bool cleared = false;
  Ball().OnBreakPlatform.Add([&] {
    cleared = true;
    Base::Instance()->ClearGeneratedObjects();
  });
  RunUntil(30, [&] { return cleared; });
  Run(0.1);
  EXPECT_EQ(Base::PlatformCount(), 0);
}

}  // namespace
}  // namespace game
