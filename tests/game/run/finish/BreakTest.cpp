/*
 * Breaks finish platforms into flying chunks and slows the game down, and checks both. MakePiece
 * builds a ring segment as a closed mesh, BreakChunkCache cuts it into wedges, either at once
 * through Get or in steps through the routine from Precut, and VolumeOf checks the size of the
 * results. ShardsTest goes one level up: it puts three such pieces on a platform, lets
 * PlatformShards break them, and finds the flying chunks by the name of their objects.
 * SlowMotionTest advances SlowMotion in small steps and reads the time scale of Clock, which is
 * shared state that the fixture sets back afterwards.
 */
#include <numbers>
#include <set>

#include "engine/physics/Collider.h"
#include "engine/platform/Clock.h"
#include "game/run/finish/BonusEndPlatformView.h"
#include "game/run/finish/BreakChunkCache.h"
#include "game/run/finish/PlatformShards.h"
#include "game/run/finish/SlowMotion.h"
#include "tests/game/run/ball/BallTest.h"

namespace game {
namespace {

// Creates a flat piece of a ring from +X toward -Z. It is 1 thick, and its radii are 5 and 13.
Mesh& MakePiece(float degrees) {
  Mesh& mesh = Mesh::Create("piece");
  mesh.parts.resize(1);
  // One step is 5 degrees, so 60 degrees give 12 steps. Each step adds four faces and the two ends
  // add one each: 12 * 4 + 2 = 50 faces with 200 vertices.
  const int steps = static_cast<int>(degrees / 5);
  const auto at = [&](int step, float radius, float y) {
    const float angle = static_cast<float>(step) * 5 * std::numbers::pi_v<float> / 180;
    return Vec3{std::cos(angle) * radius, y, -std::sin(angle) * radius};
  };
  const auto addFace = [&](Vec3 a, Vec3 b, Vec3 c, Vec3 d) {
    const int first = static_cast<int>(mesh.vertices.size());
    for (const Vec3 corner : {a, b, c, d}) mesh.vertices.push_back({corner, Vec3::Up, {}, {}});
    mesh.parts[0].insert(mesh.parts[0].end(), {first, first + 1, first + 2, first, first + 2, first + 3});
  };
  for (int i = 0; i < steps; ++i) {
    addFace(at(i, 5, 1), at(i, 13, 1), at(i + 1, 13, 1), at(i + 1, 5, 1));
    addFace(at(i, 5, 0), at(i + 1, 5, 0), at(i + 1, 13, 0), at(i, 13, 0));
    addFace(at(i, 13, 1), at(i, 13, 0), at(i + 1, 13, 0), at(i + 1, 13, 1));
    addFace(at(i, 5, 0), at(i, 5, 1), at(i + 1, 5, 1), at(i + 1, 5, 0));
  }
  // The ends close the body. For 360 degrees both lie in the same place with opposite winding, so
  // their shares of the volume cancel out.
  addFace(at(0, 5, 0), at(0, 13, 0), at(0, 13, 1), at(0, 5, 1));
  addFace(at(steps, 5, 0), at(steps, 5, 1), at(steps, 13, 1), at(steps, 13, 0));
  return mesh;
}

// Returns the volume of a closed body.
float VolumeOf(const Mesh& mesh) {
  // Adds up the signed volumes of the tetrahedra between the origin and each triangle. What lies
  // outside the body cancels out, provided that the surface is closed and has one winding
  // throughout.
  float volume = 0;
  const std::vector<int>& part = mesh.parts[0];
  for (std::size_t i = 0; i + 2 < part.size(); i += 3) {
    const auto at = [&](std::size_t corner) { return mesh.vertices[static_cast<std::size_t>(part[corner])].position; };
    volume += Dot(at(i), Cross(at(i + 1), at(i + 2))) / 6;
  }
  return std::abs(volume);
}

TEST_F(BallTest, PiecesAreCutIntoEqualClosedWedges) {
  Mesh& piece = MakePiece(60);
  const BreakChunkCache::Entry& cut = BreakChunkCache::Get(piece, {}, Vec3::Up, 6);
  ASSERT_EQ(cut.chunks.size(), 6);
  EXPECT_EQ(cut.surfacePoints.size(), 24);
  const float inner = VolumeOf(*cut.chunks[2].mesh);
  // The area between the radii is (13 * 13 - 5 * 5) / 2 = 72 per radian, and the piece is 1 thick,
  // so 10 degrees hold about 12.5. The flat facets make it 2 * 72 * sin(5 degrees) = 12.55, well
  // within the tolerance.
  EXPECT_NEAR(inner, 72 * std::sin(10 * std::numbers::pi_v<float> / 180), 0.5f)
      << "each chunk must be a sixth of the piece";
  for (const BreakChunkCache::Chunk& chunk : cut.chunks) {
    EXPECT_NEAR(VolumeOf(*chunk.mesh), inner, 0.01f);
    // MakePiece turns toward -Z, so z is negated to get angles from 0 to 60.
    const float angle = std::atan2(-chunk.localCentroid.z, chunk.localCentroid.x) * 180 / std::numbers::pi_v<float>;
    EXPECT_GT(angle, 0);
    EXPECT_LT(angle, 60);
  }
  // Equal addresses prove that the cached entry is returned: a shift of 0.001 and a longer
  // direction vector must not lead to a second cut.
  EXPECT_EQ(&BreakChunkCache::Get(piece, {0.001f, 0, 0}, Vec3::Up * 3, 6), &cut);
}

// Rounding errors move the corners of the outline, and the faces at the ends of the piece.
TEST_F(BallTest, CutsOfTiltedPiecesAreClosed) {
  // Each third of 30 degrees spans exactly two facets, so this value is exact and the tolerance
  // can be tight.
  const float third = 2 * 72 * std::sin(5 * std::numbers::pi_v<float> / 180);
  for (int i = 0; i < 60; ++i) {
    const auto tilt = static_cast<float>(i);
    const Rotation turn = Rotation::Euler(tilt, 7 * tilt, 0);
    Mesh& piece = MakePiece(30);
    for (Mesh::Vertex& vertex : piece.vertices) vertex.position = turn * vertex.position;
    const BreakChunkCache::Entry& cut = BreakChunkCache::Get(piece, {}, turn * Vec3::Up, 3);
    ASSERT_EQ(cut.chunks.size(), 3);
    for (const BreakChunkCache::Chunk& chunk : cut.chunks) EXPECT_NEAR(VolumeOf(*chunk.mesh), third, 0.01f) << tilt;
  }
}

TEST_F(BallTest, APrecutRunsInStepsAndWholeRingsGetThreeChunks) {
  Mesh& ring = MakePiece(360);
  // A whole ring is cut into 3 chunks even if 0 slices are requested here and 1 in Get below, so
  // both calls mean the same cut.
  Routine steps = BreakChunkCache::Precut(ring, {}, Vec3::Up, 0);
  EXPECT_TRUE(steps.Step());
  EXPECT_TRUE(steps.Step());
  EXPECT_EQ(BreakChunkCache::Get(ring, {}, Vec3::Up, 1).chunks.size(), 3)
      << "Get must complete a precut that has begun";
  EXPECT_FALSE(steps.Step());
  EXPECT_TRUE(BreakChunkCache::Get(Mesh::Create("empty"), {}, Vec3::Up, 8).chunks.empty());
  EXPECT_TRUE(BreakChunkCache::Get(nullptr, {}, Vec3::Up, 8).chunks.empty());
}

TEST_F(BallTest, TheChunksOfAWholeRingHaveItsFullVolume) {
  Mesh& ring = MakePiece(360);
  // With 3 and 8 slices, a chunk spans 24 or 9 whole facets. With 100 slices it is 3.6 degrees
  // wide and the cuts go through facets, so the tolerance leaves room for slightly unequal chunks.
  for (const int slices : {3, 8, 100}) {
    const BreakChunkCache::Entry& cut = BreakChunkCache::Get(ring, {}, Vec3::Up, slices);
    ASSERT_EQ(cut.chunks.size(), slices);
    for (const BreakChunkCache::Chunk& chunk : cut.chunks) {
      EXPECT_NEAR(VolumeOf(*chunk.mesh), VolumeOf(ring) / static_cast<float>(slices), 0.2f);
    }
  }
}

TEST_F(BallTest, ResetStaticsDropsAllCuts) {
  Mesh& piece = MakePiece(60);
  const BreakChunkCache::Entry& cut = BreakChunkCache::Get(piece, {}, Vec3::Up, 2);
  EXPECT_TRUE(cut.Ready());
  // The Ref is taken out of the entry before the reset, so that the check afterwards does not have
  // to read `cut`.
  const Ref<Mesh> chunk = cut.chunks[0].mesh;
  Routine begun = BreakChunkCache::Precut(piece, {}, Vec3::Up, 3);
  EXPECT_TRUE(begun.Step());
  BreakChunkCache::ResetStatics();
  EXPECT_FALSE(chunk);
  // The routine must still come to an end after the reset, or this loop would not.
  while (begun.Step()) {
  }
  EXPECT_EQ(BreakChunkCache::Get(piece, {}, Vec3::Up, 2).chunks.size(), 2);
}

TEST_F(BallTest, APrecutEndsWhenItsMeshIsDestroyed) {
  Mesh& piece = MakePiece(60);
  Routine begun = BreakChunkCache::Precut(piece, {}, Vec3::Up, 3);
  EXPECT_TRUE(begun.Step());
  EXPECT_TRUE(begun.Step());
  piece.Destroy();
  EXPECT_NO_THROW(while (begun.Step()){});
}

TEST_F(BallTest, APrecutUsesTheMeshAsItWasAtTheStart) {
  Mesh& piece = MakePiece(60);
  const float third = VolumeOf(piece) / 3;
  Routine begun = BreakChunkCache::Precut(piece, {}, Vec3::Up, 3);
  EXPECT_TRUE(begun.Step());
  // The index list still refers to vertices up to 199 while 3 are left, so a cut that read the
  // mesh again now could not give the right volumes.
  piece.vertices.assign(3, {});
  const BreakChunkCache::Entry& cut = BreakChunkCache::Get(piece, {}, Vec3::Up, 3);
  ASSERT_EQ(cut.chunks.size(), 3);
  for (const BreakChunkCache::Chunk& chunk : cut.chunks) EXPECT_NEAR(VolumeOf(*chunk.mesh), third, 0.1f);
}

class ShardsTest : public BallTest {
 protected:
  ShardsTest() {
    // Prepare runs before the pieces exist, and some tests change tuning_ after it, so Break has
    // to use the platform and the tuning as they are when it is called.
    shards_.Prepare(tuning_, Scenes::Active());
    for (int i = 0; i < 3; ++i) {
      GameObject& piece = platform_.AddChild("Piece", {.rotation = Rotation::Yaw(60.0f * static_cast<float>(i))});
      piece.Add<Renderer>().SetMesh(mesh_);
      piece.Add<SphereCollider>();
      pieces_.push_back(piece);
    }
  }
  int CountShown() const {
    // A broken piece keeps its object and loses its enabled renderer, so that is what counts as
    // hidden.
    return static_cast<int>(std::ranges::count_if(
        pieces_, [](const Ref<GameObject>& piece) { return piece->Get<Renderer>()->IsEnabled(); }));
  }
  static std::vector<Ref<Transform>> Flying() {
    std::vector<Ref<Transform>> all;
    for (const Ref<Renderer>& renderer : All<Renderer>()) {
      if (renderer->Object().Name() == "BreakChunk") all.emplace_back(renderer->Place());
    }
    return all;
  }

  Mesh& mesh_ = MakePiece(60);
  GameObject& platform_ = AddObject("Platform", {.position = {0, 50, 0}});
  BonusEndPlatformView& view_ = platform_.Add<BonusEndPlatformView>();
  std::vector<Ref<GameObject>> pieces_;
  MultiplierFeedbackTuning tuning_;
  PlatformShards shards_;
};

TEST_F(ShardsTest, OnlyThePieceUnderTheBallBreaks) {
  shards_.Break(view_, {0, 52, -9});  // at 90 degrees, on the second piece
  EXPECT_EQ(CountShown(), 2);
  EXPECT_FALSE(pieces_[1]->Get<Renderer>()->IsEnabled());
  // The whole platform stops colliding, even the two pieces that stay visible.
  for (const Ref<GameObject>& piece : pieces_) EXPECT_FALSE(piece->Get<SphereCollider>()->IsEnabled());
  ASSERT_EQ(Flying().size(), 8);
  // The platform lies at 50 and its pieces are 1 thick, so the middle of a chunk starts at 50.5.
  for (const Ref<Transform>& chunk : Flying()) EXPECT_NEAR(chunk->Position().y, 50.5f, 0.2f);
  // Leaves out the height, so that falling does not count as flying outward.
  const auto farthest = [] {
    float distance = 0;
    for (const Ref<Transform>& chunk : Flying()) {
      distance = std::max(distance, Vec3{chunk->Position().x, 0, chunk->Position().z}.Length());
    }
    return distance;
  };
  const float before = farthest();
  Loop::RunFrame(0.1);
  shards_.Move();
  EXPECT_GT(farthest(), before + 0.5f);
  for (int i = 0; i < 20; ++i) {
    Loop::RunFrame(0.1);
    shards_.Move();
  }
  EXPECT_TRUE(Flying().empty());
}

TEST_F(ShardsTest, TheGoldenPlatformBreaksCompletely) {
  view_.SetAsFinishPlatform();
  // The ball is over the second piece again, yet all three break, into 8 chunks each.
  shards_.Break(view_, {0, 52, -9});
  EXPECT_EQ(CountShown(), 0);
  EXPECT_EQ(Flying().size(), 24);
  shards_.Clear();
  EXPECT_TRUE(Flying().empty());
}

TEST_F(ShardsTest, ThePieceUnderTheBallCanStay) {
  tuning_.keepsLandedPieces = true;
  for (const bool isLast : {false, true}) {
    if (isLast) view_.SetAsFinishPlatform();
    // The first pass has hidden two pieces, so they must be shown again.
    for (const Ref<GameObject>& piece : pieces_) piece->Get<Renderer>()->SetEnabled(true);
    shards_.Break(view_, {0, 52, -9});
    EXPECT_EQ(CountShown(), 1);
    EXPECT_TRUE(pieces_[1]->Get<Renderer>()->IsEnabled());
  }
}

TEST_F(ShardsTest, EachBreakMayHaveOtherTuning) {
  MultiplierFeedbackTuning coarse;
  coarse.slicesPerPiece = 3;
  shards_.Prepare(coarse, Scenes::Active());
  shards_.Break(view_, {0, 52, -9});
  EXPECT_EQ(Flying().size(), 3);
}

// A mesh on the axis cannot be cut into wedges.
TEST_F(ShardsTest, AMeshThatCannotBeCutBreaksIntoDebris) {
  static const bool added = [] {
    Templates().Add("Test debris", [](GameObject& object) { object.Add<Renderer>(); });
    return true;
  }();
  ASSERT_TRUE(added);
  tuning_.shardPrefab = Template::Named("Test debris");
  Mesh& flat = Mesh::Create("flat");
  // All vertices have x = z = 0, so the triangle has neither an area nor an angle around the axis.
  flat.vertices = {{{0, 0, 0}, Vec3::Up, {}, {}}, {{0, 4, 0}, Vec3::Up, {}, {}}, {{0, 2, 0}, Vec3::Up, {}, {}}};
  flat.parts = {{0, 1, 2}};
  flat.Upload();
  for (const Ref<GameObject>& piece : pieces_) piece->Get<Renderer>()->SetMesh(flat);
  shards_.Break(view_, {0, 52, -9});
  EXPECT_TRUE(Flying().empty());
  std::set<float> heights;
  for (const Ref<Renderer>& renderer : All<Renderer>()) {
    if (renderer->Object().Name() == "Test debris") heights.insert(renderer->Place().Position().y);
  }
  // The set counts distinct heights, so debris piled up in one place would fail. The mesh reaches
  // from 50 to 54 in the world.
  EXPECT_EQ(heights.size(), 6);
  EXPECT_GE(*heights.begin(), 50);
  EXPECT_LE(*heights.rbegin(), 54);
}

// ---- slow motion ----

class SlowMotionTest : public BallTest {
 protected:
  // The arguments are the time scale, the delay and the duration: the game is slow from 0.05 s to
  // 1.05 s.
  SlowMotionTest() { slow_.Start(ball_, 0.3f, 0.05f, 1); }
  ~SlowMotionTest() override { Clock::SetTimeScale(1); }
  void RunOn(double seconds) {
    // The limit of 0.001 keeps rounding errors from adding a step, so 0.02 gives exactly two
    // updates.
    for (double left = seconds; left > 0.001; left -= 0.01) {
      Run(0.01);
      slow_.Update();
    }
  }
  mc& ball_ = AddBall();
  SlowMotion slow_;
};

TEST_F(SlowMotionTest, EndsByItself) {
  RunOn(0.02);
  EXPECT_EQ(Clock::TimeScale(), 1);
  RunOn(0.1);
  EXPECT_FLOAT_EQ(Clock::TimeScale(), 0.3f);
  RunOn(1);
  EXPECT_EQ(Clock::TimeScale(), 1);
}

TEST_F(SlowMotionTest, ContinuesAfterATimeScaleOfZero) {
  // At a time scale of 0, game time stands still, so the duration has to be counted in real time
  // or it would not end.
  slow_.Start(ball_, 0, 0, 0.5f);
  RunOn(0.1);
  EXPECT_EQ(Clock::TimeScale(), 0);
  RunOn(0.5);
  EXPECT_EQ(Clock::TimeScale(), 1);
}

TEST_F(SlowMotionTest, DoesNotChangeATimeScaleSetByOthers) {
  RunOn(0.1);
  Clock::SetTimeScale(0);  // the game is paused
  RunOn(0.1);
  // End finds 0 instead of its own 0.3 and must leave it. Once the pause has put 0.3 back, an
  // Update has to set 1, or the game would stay slow. Only about 0.2 s have passed, so the planned
  // end at 1.05 s cannot be the cause.
  slow_.End(SlowMotion::Rest::Keep);
  EXPECT_EQ(Clock::TimeScale(), 0);
  Clock::SetTimeScale(0.3f);  // the pause restores the slow time scale
  RunOn(0.02);
  EXPECT_EQ(Clock::TimeScale(), 1);
}
}  // namespace
}  // namespace game
