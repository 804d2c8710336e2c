// Rings with special behaviour.
#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/levels/rings/Tags.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/obstacles/FlippingObstacle.h"
#include "game/run/obstacles/PlatformCracked.h"
#include "game/run/obstacles/PlatformGlassReaction.h"
#include "game/run/obstacles/PlatformMovementReaction.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

TEST_F(KitTest, CrackedGroundBreaksAtItsLastHit) {
  GameObject& ring = AddObject("Ring");
  MeshCollider& surface = ring.Add<MeshCollider>();
  PlatformCracked& ground = ring.Add<PlatformCracked>();
  ground.hitCount = 2;
  GameObject& stone = ring.AddChild("Stone");
  ground.movingCells = {stone.Place()};
  const auto isLevel = [&] { return (stone.Place().LocalRotation() * Vec3::Up).y > 0.9999f; };
  for (int hit = 1; hit <= 3; ++hit) {
    ground.BreakCrackedPart(false);
    ground.BreakCrackedPart(false);  // the same landing on the neighbouring piece
    Run(0.2);
    EXPECT_EQ(surface.IsEnabled(), hit < 3) << hit;
    EXPECT_EQ(isLevel(), hit != 2) << hit;  // the first hit does not shake the ring
    Run(1);
    EXPECT_TRUE(isLevel());
  }

  GameObject& other = AddObject("Other ring");
  MeshCollider& otherSurface = other.Add<MeshCollider>();
  other.Add<PlatformCracked>().BreakCrackedPart(true);
  EXPECT_FALSE(otherSurface.IsEnabled()) << "a forced break must work at the first hit";
}

TEST_F(KitTest, GlassBreaksIntoFallingShardsOnce) {
  GameObject& glass = AddObject("Glass");
  glass.Add<MeshCollider>();
  const Ref<GameObject> shard = glass.AddChild("Shard");
  const Ref<PlatformGlassReaction> pane = glass.Add<PlatformGlassReaction>();
  int shakes = 0;
  AddObject("Haptics").Add<HapticController>();
  const auto played = HapticController::Played.Add([&](HapticPreset) { ++shakes; });
  pane->BreakGlass(true);
  pane->BreakGlass(true);
  EXPECT_LE(shakes, 1);
  Run(0.5);
  ASSERT_TRUE(shard);
  EXPECT_FALSE(shard->Place().Parent());
  EXPECT_LT(shard->Place().Position().y, -1);
  Run(0.7);
  EXPECT_FALSE(shard);
  EXPECT_FALSE(pane);
  HapticController::Played.Remove(played);
}

TEST_F(KitTest, ShardsVanishWhenTheirPaneIsDestroyed) {
  GameObject& glass = AddObject("Glass");
  const Ref<GameObject> shard = glass.AddChild("Shard");
  glass.Add<PlatformGlassReaction>().BreakGlass(true);
  Run(0.3);
  glass.Destroy();
  Run(0.9);
  EXPECT_FALSE(shard);
}

TEST_F(KitTest, GlassBreaksOnlyUnderBalls) {
  struct Pane : PlatformGlassReaction {
    using PlatformGlassReaction::OnContactBegin;
  };
  GameObject& glass = AddObject("Glass");
  MeshCollider& surface = glass.Add<MeshCollider>();
  Pane& pane = glass.Add<Pane>();
  GameObject& visitor = AddObject("Visitor");
  Collider& touching = visitor.Add<SphereCollider>();
  for (const char* tag : {tags::Coin, tags::Bot}) {
    visitor.SetTag(tag);
    pane.OnContactBegin({surface, touching, {}, {}});
    EXPECT_EQ(surface.IsEnabled(), std::string(tag) != tags::Bot);
  }
}

TEST_F(KitTest, ASinkingRingTurnsAtEachTouch) {
  GameObject& ring = AddObject("Ring");
  PlatformMovementReaction& movement = ring.Add<PlatformMovementReaction>();
  movement.distance = -2;
  movement.Triggered(Direction::Left);
  movement.Triggered(Direction::Left);  // ignored, since the ring is still moving
  Run(0.5);
  EXPECT_FLOAT_EQ(ring.Place().Position().y, -2);
  const float turned = ring.Place().LocalRotation().ToEuler().y;
  EXPECT_NEAR(std::abs(std::remainder(turned - 180, 360)), 0, 15.01f);
  movement.Triggered(Direction::Right);
  Run(0.5);
  EXPECT_FLOAT_EQ(ring.Place().Position().y, -4);
}

TEST_F(KitTest, ThePlateOfASinkingRingHasItsOwnMaterial) {
  GameObject& trigger = AddObject("Ring").AddChild("Trigger");
  Renderer& look = trigger.AddChild("Plate").Add<Renderer>();
  const Ref<Material> shared = Material::Named("gold");
  look.SetMaterial(shared);
  trigger.Add<MovingObstacleTrigger>();
  Run(0.1);
  EXPECT_NE(look.SharedMaterial(), shared);
  EXPECT_EQ(look.SharedMaterial()->Color("_MidColor"), shared->Color("_MidColor"));
}

TEST_F(KitTest, APaddleKeepsTurning) {
  GameObject& ring = AddObject("Ring");
  FlippingObstacle& paddle = ring.Add<FlippingObstacle>();
  const Ref<Transform> axe = ring.AddChild("Axe").Place();
  paddle.axe = axe;
  paddle.isAuto = true;
  Run(0.1);
  paddle.SetEnabled(false);
  paddle.SetEnabled(true);  // starts again, without a second movement at the same time
  const auto upright = [&] { return std::abs((axe->LocalRotation() * Vec3::Up).y) < 0.01f; };
  std::string seen;
  for (int i = 0; i < 200; ++i) {
    Run(0.02);
    const char now = upright() ? '|' : std::abs((axe->LocalRotation() * Vec3::Up).y) > 0.999f ? '-' : ' ';
    if (now != ' ' && (seen.empty() || seen.back() != now)) seen += now;
  }
  EXPECT_THAT(seen, testing::HasSubstr("-|-|-|"));
}

}  // namespace
}  // namespace game
