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

TEST_F(KitTest, ARunIsPausedWhileTheGameHasNoFocus) {
  FSMManager& phases = AddObject("Phases").Add<FSMManager>();
  AddObject("Services").Add<FocusPause>();
  Run(0.1);
  World::Focus(false);
  EXPECT_FALSE(GamePause::IsHeld()) << "there is no run to pause";
  World::Focus(true);
  phases.CurrentPhase = GamePhase::GAME;
  World::Focus(false);
  EXPECT_TRUE(GamePause::IsHeld());
  Input::Report(Input::Touch::Press, {100, 100});
  Run(0.1);
  EXPECT_FALSE(GamePause::IsHeld()) << "a touch means that the player plays on beside another window";
  Input::Report(Input::Touch::Release, {100, 100});
  World::Focus(false);
  phases.Object().Destroy();  // the run ends in the meantime
  Run(0.1);
  World::Focus(true);
  EXPECT_FALSE(GamePause::IsHeld());
}

TEST_F(KitTest, WithoutFocusTheSecondModeRunsOnlyDuringAutomaticPlay) {
  Scenes list;
  list.Add("Island", [](Scene&) -> Routine { co_return; });
  SceneLoader& scenes = AddObject("Scene loader").Add<SceneLoader>();
  scenes.towerSceneName = "Island";
  AddObject("Services").Add<FocusPause>();
  scenes.LoadTowerScene();
  Run(0.5);
  ASSERT_TRUE(scenes.IsInTower());
  for (const bool playsByItself : {false, true}) {
    PlayerInfo::Instance().SetIsAutoPlayRequested(playsByItself);
    World::Focus(false);
    EXPECT_EQ(GamePause::IsHeld(), !playsByItself);
    World::Focus(true);
  }
  PlayerInfo::Instance().SetIsAutoPlayRequested(false);
}

}  // namespace
}  // namespace game
