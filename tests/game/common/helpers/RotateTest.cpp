#include "KitTest.h"
#include "game/common/helpers/Rotate.h"

namespace game {

TEST_F(KitTest, RotateTurnsAtItsSpeed) {
  Rotate& spin = AddObject("Star").Add<Rotate>();
  spin.speed = 2;
  spin.eulerAngles = {0, 45, 0};
  Run(1);
  EXPECT_NEAR(spin.Place().Rotation().ToEuler().y, 90, 0.1);
}

}  // namespace game
