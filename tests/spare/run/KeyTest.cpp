/*
 * Checks that a key keeps turning until it is collected, and that collecting works once, hides the
 * model and releases the sparks.
 */
#include "engine/render/Particles.h"
#include "spare/run/KeyView.h"
#include "tests/game/run/ball/BallTest.h"

namespace game {
namespace {

TEST_F(BallTest, AKeyTurnsUntilItIsCollected) {
  KeyView& key = AddObject("Key").Add<KeyView>();
  GameObject& model = key.Object().AddChild("Model");
  Particles& sparks = key.Object().AddChild("Sparks").Add<Particles>();
  sparks.SetStyle({.burst = 4});
  key.ps = sparks;
  key.go = model;
  for (int i = 0; i < 45; ++i) Run(0.01);
  // After 0.45 s the key's right side points up, which is a quarter turn; at a steady speed that
  // is 200 degrees per second.
  EXPECT_NEAR((key.Place().Rotation() * Vec3::Right).y, 1, 0.01f);
  EXPECT_TRUE(key.TryCollect());
  EXPECT_FALSE(key.TryCollect());
  EXPECT_FALSE(model.IsActive());
  EXPECT_EQ(sparks.Points().size(), 4u);
}

}  // namespace
}  // namespace game
