// Helpers for objects, positions and animations that no scene uses yet.
#include "base/Errors.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/render/Trail.h"
#include "engine/tween/Animator.h"
#include "engine/ui/Canvas.h"
#include "game/common/helpers/Collections.h"
#include "game/common/helpers/Rotate.h"
#include "game/common/helpers/TweenAnimation.h"
#include "spare/common/ColorUtils.h"
#include "spare/common/GameObjects.h"
#include "spare/common/Looks.h"
#include "spare/common/MeshCreator.h"
#include "spare/common/Transforms.h"
#include "spare/common/Utility.h"
#include "spare/common/Vectors.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {
using testing::ElementsAre;

// Gives the tests a small tree in which Top, A1 and B carry a Rotate and A has none. The members
// are initialised in the order of their declaration, which puts A before B among the children; the
// expected lists depend on that order.
class EngineHelpersTest : public KitTest {
 protected:
  // Top: A (tag "Coin", inactive, with A1), B (tag "Coin")
  GameObject& top = AddObject("Top");
  GameObject& a = top.AddChild("A");
  GameObject& a1 = a.AddChild("A1");
  GameObject& b = top.AddChild("B");

  EngineHelpersTest() {
    for (GameObject* object : {&a, &b}) object->SetTag("Coin");
    for (GameObject* object : {&top, &a1, &b}) object->Add<Rotate>();
    // A1 is not switched off itself but counts as inactive through its parent, so it shows whether
    // a helper looks at the whole chain of parents.
    a.SetActive(false);
  }
  static std::vector<std::string> Names(const ObjectSequence& objects) {
    std::vector<std::string> names;
    for (const GameObject& object : objects) names.push_back(object.Name());
    return names;
  }
};

TEST_F(EngineHelpersTest, ListChildrenAndObjectsWithAComponent) {
  // With both flags set the list includes the root and the inactive objects. Without them it holds
  // the active objects below the root, so B alone yields nothing.
  EXPECT_THAT(Names(GetAllChildren(top, true, true)), ElementsAre("Top", "A", "A1", "B"));
  EXPECT_THAT(Names(GetAllChildren(b)), ElementsAre());
  const ObjectSequence later = GetAllChildren(top);
  EXPECT_THAT(Names(later), ElementsAre("B"));
  a.SetActive(true);
  EXPECT_THAT(Names(later), ElementsAre("A", "A1", "B")) << "each use of the sequence must search again";
  EXPECT_THAT(Names(GetGameObjectsWithComponent<Rotate>(later)), ElementsAre("A1", "B"));
  for (GameObject& object : later) {
    // The walk must survive the loss of the object it stands on. A1 disappears together with A,
    // which leaves B.
    if (&object == &a) a.Destroy();
  }
  EXPECT_THAT(Names(later), ElementsAre("B"));
  EXPECT_EQ(&*GetRandom(later), &b) << "GetRandom must accept this sequence";
}

TEST_F(EngineHelpersTest, FindComponentsInChildren) {
  // B is the one active match below Top, and the flag adds the inactive A1. The recursive variant
  // counts Top itself too, which makes three.
  EXPECT_EQ(GetAllChildrenWithComponent<Rotate>(top).size(), 1u);
  EXPECT_EQ(GetAllChildrenWithComponent<Rotate>(top, true).size(), 2u);
  EXPECT_EQ(GetComponentsInChildrenRecursive<Rotate>(top, true).size(), 3u);
  EXPECT_EQ(GetComponentInChildrenRecursive<Rotate>(top), top.Get<Rotate>());
  EXPECT_FALSE(GetComponentInChildrenRecursive<Rotate>(a));

  EXPECT_FALSE(FindComponentInChildWithTag<Rotate>(top, "Coin"))
      << "the first child with this tag has no such component";
  // The result keeps one entry per tagged child, even an empty one: A has no Rotate and gives the
  // empty entry, B gives the other.
  const auto coins = FindComponentsInChildrenWithTag<Rotate>(top, "Coin");
  ASSERT_EQ(coins.size(), 2u);
  EXPECT_FALSE(coins[0]);
  EXPECT_EQ(coins[1], b.Get<Rotate>());
  a1.SetTag("Coin");
  // With the flag the tagged grandchild A1 counts as well, next to A and B.
  EXPECT_EQ(FindComponentsInChildrenWithTag<Rotate>(top, "Coin", true).size(), 3u);
}

TEST_F(EngineHelpersTest, ChangeOrDestroyChildren) {
  SetLayerAndTagRecursive(top, Layer::Platform, "Ring");
  EXPECT_EQ(a1.Layer(), Layer::Platform);
  EXPECT_EQ(a1.Tag(), "Ring");
  DestroyChildren(top.Place());
  // DestroyChildren takes effect with the next frame, so both children are still listed here.
  EXPECT_EQ(top.Place().Children().size(), 2u);
  Run(0.01);
  EXPECT_EQ(top.Place().Children().size(), 0u);
}

// Destroys the children of its own parent, itself included, while it is being destroyed.
// DestroyChildrenImmediate is thereby entered a second time and must cope with a list of children
// that shrinks during its loop.
struct TakesAllAlong : Component {
  void OnDestroyed() override { DestroyChildrenImmediate(*Place().Parent()); }
};

TEST_F(EngineHelpersTest, DestroyChildrenImmediateAllowsNestedDestruction) {
  b.Add<TakesAllAlong>();
  DestroyChildrenImmediate(top.Place());
  EXPECT_EQ(top.Place().Children().size(), 0u);
}

TEST_F(EngineHelpersTest, SwitchParticleEmissionWithoutStartingIt) {
  Particles& stream = b.Add<Particles>();
  stream.SetStyle({.lifetime = 0.2f, .burst = 5});
  ToggleEmissionRecursive(stream, false);
  // While the emission is off, even Play brings no particle to life, and a new Play is needed
  // after it is switched on.
  stream.Play();
  EXPECT_FALSE(stream.IsAlive());
  ToggleEmissionRecursive(stream, true);
  EXPECT_FALSE(stream.IsAlive()) << "switching the emission on must not start the particles";
  stream.Play();
  ToggleEmissionRecursive(stream, true);
  EXPECT_EQ(stream.Points().size(), 5u) << "switching the emission on must not restart the particles";
}

TEST_F(EngineHelpersTest, CalculateTheBoundsOfDrawnObjects) {
  a.Add<Particles>();
  // Particles do not count for CalculateBounds, so there is nothing to measure yet and the result
  // is empty.
  EXPECT_FALSE(CalculateBounds(top));
  top.Place().SetPosition({1, 2, 3});
  EXPECT_EQ(Utility::GetMaxBoundsOmniKnowing(top).Center(), (Vec3{1, 2, 3}));
  b.Add<Renderer>().SetMesh(Mesh::Named("cube"));
  b.Place().SetScale(4);
  // The cube has a side of 1, so scale 4 makes it 4 high. Its centre has z = 3 because B moves
  // along with Top.
  EXPECT_NEAR(CalculateBounds(top)->Size().y, 4, 0.01);
  EXPECT_NEAR(CalculateBounds(top)->Center().z, 3, 0.01);

  const float right = CalculateBounds(top)->high.x;
  a1.Place().SetPosition({50, 0, 0});
  a1.Add<Particles>();
  // The particles of A1 at x = 50 widen the other bounds, even though A1 is inactive, but not
  // these. A Trail at the same place does widen them.
  EXPECT_EQ(CalculateBounds(top)->high.x, right);
  EXPECT_EQ(Utility::GetMaxBoundsOmniKnowing(top).high.x, 50);
  a1.Add<Trail>();
  EXPECT_EQ(CalculateBounds(top)->high.x, 50);
}

TEST_F(EngineHelpersTest, RotateObjectsToDirections) {
  Transform& place = b.Place();
  place.SetLocalRotation(Rotation::Euler(20, 40, 60));
  // Only the z angle is replaced: 60 becomes 10, while y keeps its 40.
  SetLocalRotationZ(place, 10);
  EXPECT_NEAR(place.LocalRotation().ToEuler().y, 40, 0.01);
  EXPECT_NEAR(place.LocalRotation().ToEuler().z, 10, 0.01);
  // The result must turn Right to point backward. Adding Forward then leaves a vector of length 0,
  // which allows for rounding where an exact comparison would not.
  EXPECT_NEAR(
      (Utility::RotateMyAxisWithThisDirection(Vec3::Up, Vec3::Right, place) * Vec3::Right + Vec3::Forward).Length(), 0,
      0.001);
  place.SetRotation({});
  // Only the part of the direction that is perpendicular to the right axis counts.
  Utility::MatchAxisTODirection(place, {-1, 0, 0}, {5, 0, 2});
  EXPECT_NEAR((place.Up() + Vec3::Forward).Length(), 0, 0.001);
}

TEST_F(EngineHelpersTest, ConvertAWorldPositionToACanvas) {
  const Canvas& canvas = AddObject("Canvas").Add<Canvas>();
  a1.Add<Camera>();  // inactive
  Camera& main = top.Add<Camera>();
  Camera& other = b.Add<Camera>();
  b.Place().SetPosition({0, 1, 0});
  main.SetFieldOfView(90);
  other.SetFieldOfView(90);
  const float half = canvas.Area().Size().y / 2;
  // With a field of view of 90 degrees, half the visible height equals the distance. At distance 4
  // a height of 2 is therefore halfway to the upper edge, and x = -2 lies equally far to the left.
  // The other camera stands 1 higher and sees a height of 1, a quarter of the way.
  EXPECT_NEAR(WorldToCanvas(canvas, {0, 2, 4}).y, half / 2, 0.1);
  EXPECT_NEAR(WorldToCanvas(canvas, {-2, 2, 4}).x, -half / 2, 0.1);
  EXPECT_NEAR(WorldToCanvas(canvas, {0, 2, 4}, other).y, half / 4, 0.1);
}

TEST_F(EngineHelpersTest, FindTheGroundBelowAPosition) {
  // Without any ground the position comes back unchanged. The navmesh helper returns false but
  // still writes the given position to its output.
  EXPECT_EQ(Utility::GetTerrainPosition({1, 9, 1}), (Vec3{1, 9, 1}));
  Vec3 place;
  EXPECT_FALSE(Utility::RandomPositionOnNavmesh({1, 9, 1}, place));
  EXPECT_EQ(place, (Vec3{1, 9, 1}));

  GameObject& floor = MeshCreator::CreateMeshGivenVertices({{-500, 0, -500}, {0, 0, 500}, {500, 0, -500}}, {0, 1, 2});
  // The mesh alone is merely drawn; the collider is what makes it ground that can be found.
  floor.Add<MeshCollider>().SetMesh(floor.Get<Renderer>()->ShownMesh());
  EXPECT_EQ(Utility::GetTerrainPosition({1, 9, 1}), (Vec3{1, 0, 1}));
  floor.SetLayer(Layer::Platform);
  // The mask has one bit per layer. Bits 0 and 1 include the Platform layer of the floor, bits 0
  // and 2 do not, and the position then stays as it was.
  EXPECT_EQ(Utility::GetTerrainPosition({1, 9, 1}, 1 << 0 | 1 << 1), (Vec3{1, 0, 1}));
  EXPECT_EQ(Utility::GetTerrainPosition({1, 9, 1}, 1 << 0 | 1 << 2), (Vec3{1, 9, 1}))
      << "the floor is not on one of these layers";
  EXPECT_TRUE(Utility::RandomPositionOnNavmesh({1, 9, 1}, place));
  EXPECT_EQ(place.y, 0);
}

TEST_F(EngineHelpersTest, TellWhichAnimationAnAnimatorPlays) {
  AnimatorStates states;
  const auto rest = [](Animator& animator) { return animator.Place().ScaleTo(1, 1); };
  states.Add("Idle", rest, "Calm");
  states.Add("Jump", rest, "Wild");
  Animator& animator = b.Add<Animator>();
  animator.SetStates(states);
  // Nothing has called Play yet: the state that was added first runs by itself.
  EXPECT_TRUE(IsPlayingAnimation(animator, "Idle"));
  EXPECT_TRUE(IsPlayingAnimationTag(animator, "Calm"));
  b.SetActive(false);
  animator.Play("Jump");
  // On an inactive object the change to Jump stays pending, so it is reported as a transition and
  // not as playing.
  EXPECT_FALSE(IsPlayingAnimation(animator, "Jump"));
  EXPECT_TRUE(IsTransitioningToAnimation(animator, "Jump"));
  EXPECT_TRUE(IsTransitioningToAnimationTag(animator, "Wild"));
}

TEST_F(EngineHelpersTest, CreateUpdateAndCloneMeshes) {
  // The order of the corners decides the side: the edges (0, 0, 1) and (1, 0, 0) have the cross
  // product (0, 1, 0), so the normal points up.
  GameObject& object = MeshCreator::CreateMeshGivenVertices({{0, 0, 0}, {0, 0, 1}, {1, 0, 0}}, {0, 1, 2});
  EXPECT_EQ(object.Name(), "AutoGeneratedMesh");
  const Ref<Mesh> mesh = object.Get<Renderer>()->ShownMesh();
  EXPECT_EQ(mesh->vertices[0].normal, Vec3::Up);
  // The cross product of these edges is only 0.000001 long. Code that takes such a short vector
  // for zero would lose the normal.
  MeshCreator::UpdateMesh(*mesh, {{0, 0, 0}, {0, 0, 0.001f}, {0.001f, 0, 0}}, {0, 1, 2});
  EXPECT_NEAR(mesh->vertices[0].normal.y, 1, 1e-5f) << "the normal of a very small triangle must be correct";
  // Index 2 has no vertex in a list of two, so the update must be refused.
  EXPECT_THROW(MeshCreator::UpdateMesh(*mesh, {{}, {}}, {0, 1, 2}), ArgumentError);
  Mesh& copy = MeshCreator::CloneMesh(*mesh);
  // The created mesh goes away with its object. A clone belongs to nobody, so the test has to
  // destroy it itself.
  object.Destroy();
  EXPECT_FALSE(mesh);
  EXPECT_EQ(copy.vertices.size(), 3u);
  copy.Destroy();
  Mesh& column = MeshCreator::CloneMesh(Mesh::Named("column"));
  EXPECT_TRUE(column.facesCamera) << "a copy of a column must still face the camera";
  MeshCreator::UpdateMesh(column, {{0, 0, 0}, {0, 0, 1}, {1, 0, 0}}, {0, 1, 2});
  EXPECT_FALSE(column.facesCamera);
  column.arc = {.angle = 30, .ends = 0.1f};
  Mesh& piece = MeshCreator::CloneMesh(column);
  EXPECT_EQ(piece.arc.angle, 30);
  EXPECT_FALSE(piece.arc.HasFormOf(column.arc)) << "otherwise the copy would be drawn with the mesh of the original";
  piece.Destroy();
  column.Destroy();
}

TEST_F(EngineHelpersTest, ScaleAndConvertColours) {
  EXPECT_EQ(ColorUtils::GetProportionalColor(Color::Black, Color::Clear, 0.5f),
            (ColorUtils::Bytes{128, 128, 128, 255}));
  // The alpha is 0.8 * 0.5 = 0.4, which is 102 of 255. The blue of 0.5 gives 127.5 and is rounded
  // up to 128.
  EXPECT_EQ(ColorUtils::GetProportionalAlpha({1, 0, 0.5f, 0.8f}, 0.5f), (ColorUtils::Bytes{255, 0, 128, 102}));
  EXPECT_EQ(ColorUtils::FromArray({0.1f, 0.2f, 0.3f}, 0.5f), (Color{0.1f, 0.2f, 0.3f, 0.5f}));
  // A fourth value is the alpha and wins over the argument, which fills in only when the array has
  // three values.
  EXPECT_EQ(ColorUtils::FromArray({0.1f, 0.2f, 0.3f, 1}, 0.5f).a, 1);
  EXPECT_THROW(ColorUtils::FromArray({0.1f}, 1), std::invalid_argument);
}

TEST(MeshCreator, RandomPointsLieInsideTheOutline) {
  // The outline is an L with arms 1 wide. Points picked from its 4 by 4 bounding square would miss
  // the L in 9 of 16 cases, so 100 draws would almost certainly show it.
  const std::vector<Vec2> corner{{0, 0}, {0, 4}, {1, 4}, {1, 1}, {4, 1}, {4, 0}};
  for (int i = 0; i < 100; ++i) {
    const Vec3 point = MeshCreator::GetRandomPointFromCollider(corner);
    EXPECT_TRUE(point.x <= 1 || point.y <= 1);
    EXPECT_EQ(point.z, 0);
  }
  // Two points, or none, enclose no area to pick from.
  EXPECT_THROW(MeshCreator::GetRandomPointFromCollider({{0, 0}, {3, 3}}), ArgumentError);
  EXPECT_THROW(MeshCreator::GetRandomPointFromCollider({}), ArgumentError);
}

}  // namespace
}  // namespace game
