// Positions of objects in the world and relative to their parents.
#include "Witness.h"
#include "base/Log.h"
#include "engine/tween/Tween.h"

using namespace base;
using namespace engine;

namespace {
using TransformTest = WorldTest;

testing::Matcher<Vec3> Near(float x, float y, float z) {
  const auto near = [](float value) { return testing::FloatNear(value, 1e-4f); };
  return testing::AllOf(testing::Field("x", &Vec3::x, near(x)), testing::Field("y", &Vec3::y, near(y)),
                        testing::Field("z", &Vec3::z, near(z)));
}

TEST_F(TransformTest, ChildrenFollowTheirParents) {
  GameObject& arm = AddObject("Arm");
  Transform& hand = arm.AddChild("Hand", {.position = {1, 0, 0}, .scale = {3, 3, 3}}).Place();
  Transform& ring = hand.Object().AddChild("Ring", {.position = {1, 0, 0}}).Place();
  EXPECT_THAT(ring.Position(), Near(4, 0, 0));
  arm.Place().SetPosition({0, 5, 0});
  arm.Place().SetRotation(Rotation::Yaw(90));
  arm.Place().SetScale(2);
  EXPECT_THAT(hand.Position(), Near(0, 5, -2));
  EXPECT_THAT(ring.Position(), Near(0, 5, -8));
  EXPECT_THAT(ring.Forward(), Near(1, 0, 0));
  EXPECT_THAT(ring.ToWorld(Vec3(0, 1, 1)), Near(6, 11, -8));
  EXPECT_THAT(ring.ToLocal({6, 11, -8}), Near(0, 1, 1));

  ring.SetPosition({0, 5, -2});
  ring.SetRotation(Rotation());
  EXPECT_THAT(ring.LocalPosition(), Near(0, 0, 0));
  EXPECT_THAT(ring.Forward(), Near(0, 0, 1));
}

TEST_F(TransformTest, SetParentKeepsTheWorldOrLocalPosition) {
  GameObject& tilted = AddObject("Tilted");
  tilted.Place().SetPosition({1, 2, 3});
  tilted.Place().SetRotation(Rotation::Euler(0, 90, 90));
  tilted.Place().SetScale({2, 4, 8});
  Transform& piece = AddObject("Piece").Place();
  piece.SetPosition({7, 0, 0});
  piece.SetRotation(Rotation::Yaw(90));
  piece.SetScale({1, 2, 3});
  const Vec3 corner = piece.ToWorld(Vec3(1, 1, 1));

  piece.SetParent(tilted.Place(), Transform::Keep::World);
  EXPECT_THAT(piece.Position(), Near(7, 0, 0));
  EXPECT_THAT(piece.ToWorld(Vec3(1, 1, 1)), Near(corner.x, corner.y, corner.z));
  EXPECT_EQ(piece.Parent().Get(), &tilted.Place());
  piece.SetParent(nullptr, Transform::Keep::World);
  EXPECT_THAT(piece.ToWorld(Vec3(1, 1, 1)), Near(corner.x, corner.y, corner.z));
  EXPECT_THAT(piece.Scale(), Near(1, 2, 3));

  piece.SetParent(tilted.Place(), Transform::Keep::Local);
  EXPECT_THAT(piece.LocalPosition(), Near(7, 0, 0));

  const LogCapture log;
  tilted.Place().SetParent(piece, Transform::Keep::World);
  EXPECT_FALSE(tilted.Place().Parent());
  EXPECT_TRUE(log.Has("Tilted"));
}

TEST_F(TransformTest, ChildrenOfAParentWithScaleZeroKeepTheirValues) {
  Transform& panel = AddObject("Panel").Place();
  Transform& icon = panel.Object().AddChild("Icon").Place();
  panel.SetScale(0);
  icon.SetPosition({1, 2, 3});
  EXPECT_THAT(icon.Position(), Near(0, 0, 0));
  icon.SetLocalPosition({1, 1, 1});
  panel.SetScale(1);
  EXPECT_THAT(icon.Position(), Near(1, 1, 1));

  Transform& late = AddObject("Late").Place();
  late.SetScale(2);
  panel.SetScale(0);
  late.SetParent(panel, Transform::Keep::World);
  EXPECT_THAT(late.Scale(), Near(2, 2, 2)) << "the object must be visible when its parent gets a size again";
}

TEST_F(TransformTest, TurnsInPlaceAndOrbitsAPoint) {
  Transform& ball = AddObject("Ball").Place();
  ball.SetPosition({0, 3, -10});
  ball.Orbit({0, 100, 0}, Vec3::Up, 90);
  EXPECT_THAT(ball.Position(), Near(-10, 3, 0));
  EXPECT_THAT(ball.Forward(), Near(1, 0, 0));
  ball.Turn(Vec3::Up, -90);
  EXPECT_THAT(ball.Position(), Near(-10, 3, 0));
  EXPECT_THAT(ball.Forward(), Near(0, 0, 1));
}

TEST_F(TransformTest, TweensBeginAtTheCurrentPositionAndEndExactly) {
  Transform& lid = AddObject("Lid").Place();
  const Tween rise = lid.MoveTo({0, 2, 0}, 0.1f).Ease(Ease::Linear);
  lid.SetPosition({0, 1, 0});
  rise.Play(lid);
  lid.TurnTo(Rotation::Yaw(90), 0.1f).Play(lid);
  lid.ScaleTo(3, 0.1f).Play(lid);
  RunFrames(5);
  EXPECT_GT(lid.Position().y, 1.3f);
  EXPECT_LT(lid.Position().y, 1.7f);
  RunFrames(6);
  EXPECT_THAT(lid.LocalPosition(), Near(0, 2, 0));
  EXPECT_THAT(lid.Forward(), Near(1, 0, 0));
  EXPECT_THAT(lid.Scale(), Near(3, 3, 3));
}

TEST_F(TransformTest, VersionChangesWhenTheObjectOrAParentMoves) {
  GameObject& tower = AddObject("Tower");
  Transform& ring = tower.AddChild("Ring").Place();
  Transform& other = AddObject("Other").Place();
  const auto before = std::pair(ring.Version(), other.Version());
  EXPECT_EQ(ring.Version(), before.first);
  for (int i = 0; i < 2; ++i) {  // even if the version was not read in between
    tower.Place().SetPosition({0, static_cast<float>(i + 1), 0});
  }
  const std::uint32_t moved = ring.Version();
  EXPECT_NE(moved, before.first);
  EXPECT_EQ(other.Version(), before.second);
  ring.SetParent(other, Transform::Keep::Local);
  EXPECT_NE(ring.Version(), moved);
}

TEST_F(TransformTest, ChildrenKeepTheirOrder) {
  GameObject& stack = AddObject("Stack");
  for (const char* name : {"a", "b", "c"}) stack.AddChild(name);
  const auto names = [&] {
    std::string all;
    for (const Transform* child : stack.Place().Children()) all += child->Object().Name();
    return all;
  };
  stack.Place().Children()[0]->SetChildIndex(99);
  EXPECT_EQ(names(), "bca");
  stack.Place().Children()[1]->SetChildIndex(0);
  EXPECT_EQ(names(), "cba");
}

}  // namespace
