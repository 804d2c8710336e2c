/*
 * Checks that a device tilt turns the artwork only after moving is switched on, and that it turns
 * back once the axes return to zero.
 */
#include "engine/input/Input.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/home/leagues/ParallaxUI.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

TEST_F(KitTest, ArtworkTiltsWithTheDevice) {
  GameObject& artwork = AddObject("Artwork");
  Transform& medal = artwork.AddChild("Medal").Place();
  ParallaxUI& tilt = artwork.Add<ParallaxUI>();
  engine::Input::ReportAxes({1, 0});
  Run(1);
  EXPECT_EQ(artwork.Place().LocalRotation().ToEuler().y, 0) << "the artwork must not tilt before it is started";
  EXPECT_EQ(medal.Position().z, -400);
  tilt.SetMoving(true);
  Run(5);
  EXPECT_NEAR(artwork.Place().LocalRotation().ToEuler().y, 15, 0.1f);
  engine::Input::ReportAxes({});
  Run(5);
  // An angle just below zero may read as 359.95; the remainder turns it into -0.05, which is
  // within the tolerance.
  EXPECT_NEAR(std::remainder(artwork.Place().LocalRotation().ToEuler().y, 360), 0, 0.1f);
}

}  // namespace
}  // namespace game
