/*
 * Tests how a run pauses when the game loses the focus and what lets it go on. World::Focus
 * simulates the change of focus, Run lets time pass, and GamePause::IsHeld shows the result. An
 * ordinary run stays paused until a touch, even if the focus is back. In the tower the returning
 * focus is enough unless a round is being played, and automatic play is not paused.
 */
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "game/common/helpers/GamePause.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/FocusPause.h"
#include "game/run/flow/SceneLoader.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

TEST_F(KitTest, ARunThatLostTheFocusWaitsForATouch) {
  FSMManager& phases = AddObject("Phases").Add<FSMManager>();
  const Ref<GameObject> hint = AddObject("Hint");
  AddObject("Services").Add<FocusPause>().hint = hint;
  Run(0.1);
  World::Focus(false);
  EXPECT_FALSE(GamePause::IsHeld()) << "there is no run to pause";
  World::Focus(true);
  phases.CurrentPhase = GamePhase::GAME;
  for (const bool isBack : {false, true}) {  // another app may lie beside the game and let touches through
    World::Focus(false);
    // The first pass touches while the focus is still away, the second after its return; the
    // return alone must not resume the run.
    if (isBack) World::Focus(true);
    Run(0.1);
    EXPECT_TRUE(GamePause::IsHeld());
    EXPECT_TRUE(hint->IsActive());
    Input::Report(Input::Touch::Press, {100, 100});
    Run(0.1);
    EXPECT_FALSE(GamePause::IsHeld());
    EXPECT_FALSE(hint->IsActive());
    // Lifts the finger so that the press in the next pass is a new touch.
    Input::Report(Input::Touch::Release, {100, 100});
    Run(0.1);
  }
  World::Focus(false);
  GamePause::Hold(GamePause::Reason::Settings);
  Run(0.1);
  EXPECT_FALSE(hint->IsActive()) << "the settings tell the player how to go on";
  GamePause::Release(GamePause::Reason::Settings);
  // The focus is still away and no touch will come, so the end of the run itself has to lift the
  // pause.
  phases.Object().Destroy();  // the run ends in the meantime
  Run(0.1);
  EXPECT_FALSE(GamePause::IsHeld());
}

TEST_F(KitTest, WithoutFocusTheSecondModeRunsOnlyDuringAutomaticPlay) {
  Scenes list;
  list.Add("Island", [](Scene&) -> Routine { co_return; });
  SceneLoader& scenes = AddObject("Scene loader").Add<SceneLoader>();
  scenes.towerSceneName = "Island";
  FocusPause& pause = AddObject("Services").Add<FocusPause>();
  scenes.LoadTowerScene();
  Run(0.5);
  ASSERT_TRUE(scenes.IsInTower());
  for (const bool playsByItself : {false, true}) {
    PlayerInfo::Instance().SetIsAutoPlayRequested(playsByItself);
    World::Focus(false);
    // Checked without a Run in between: the pause must begin and end within the focus call itself.
    EXPECT_EQ(GamePause::IsHeld(), !playsByItself);
    World::Focus(true);
    EXPECT_FALSE(GamePause::IsHeld());
  }
  PlayerInfo::Instance().SetIsAutoPlayRequested(false);
  // From here a round counts as being played, so the returning focus no longer lifts the pause.
  pause.isInRound = [] { return true; };
  World::Focus(false);
  World::Focus(true);
  Run(0.1);
  EXPECT_TRUE(GamePause::IsHeld()) << "the ball waits for the player's finger";
  Input::Report(Input::Touch::Press, {100, 100});
  Run(0.1);
  EXPECT_FALSE(GamePause::IsHeld());
  Input::Report(Input::Touch::Release, {100, 100});
}

}  // namespace
}  // namespace game
