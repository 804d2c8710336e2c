/*
 * Checks that losing the focus holds the game only during a run, and that its return releases the
 * hold even if the phase manager has been destroyed in between.
 */
#include "../kits/KitTest.h"
#include "engine/scene/World.h"
#include "game/flow/FSMManager.h"
#include "game/flow/FocusPause.h"
#include "game/kits/GamePause.h"

namespace game {
namespace {

TEST_F(KitTest, ARunStandsStillWhileThePhoneLiesOverIt) {
  FSMManager& phases = AddObject("Phases").Add<FSMManager>();
  AddObject("Services").Add<FocusPause>();
  Run(0.1);
  World::Focus(false);
  EXPECT_FALSE(GamePause::IsHeld()) << "no run is under way";
  World::Focus(true);
  // Setting the phase directly is enough to count as a run.
  phases.CurrentPhase = GamePhase::GAME;
  World::Focus(false);
  EXPECT_TRUE(GamePause::IsHeld());
  phases.Object().Destroy();  // the game begins anew meanwhile
  Run(0.1);
  World::Focus(true);
  EXPECT_FALSE(GamePause::IsHeld());
}

}  // namespace
}  // namespace game
