// The attempt at a level: who asks twice gets one, and each outcome is told once.
#include "../kits/KitTest.h"
#include "game/config/Config.h"
#include "game/config/ServiceConfigs.h"
#include "game/flow/FSMManager.h"
#include "game/flow/GameManager.h"
#include "game/meta/rewards/chests/ChestRoomKeysManager.h"
#include "game/meta/saga/run/ReviveManager.h"
#include "game/tower/Base.h"

namespace game {
namespace {

// These tests share one object with the three managers on it, and count how often the game
// announces a won or a lost level.
class Attempt : public KitTest {
 protected:
  // The listeners are added before the first frames run, so an outcome announced by mistake during
  // the start would be counted too.
  Attempt() {
    GameObject& managers = AddObject("Managers");
    revives = managers.Add<ReviveManager>();
    phases = managers.Add<FSMManager>();
    game = managers.Add<GameManager>();
    game->onLevelWon.Add([this] { ++won; });
    game->onLevelFail.Add([this] { ++failed; });
    Run(0.1);
  }
  // The current level is static and would outlive the test, so it goes back to 0 for the tests
  // that follow.
  ~Attempt() override { Base::SetCurrentLevel(0); }

  Ref<GameManager> game;
  Ref<FSMManager> phases;
  Ref<ReviveManager> revives;
  int won = 0, failed = 0;
};

TEST_F(Attempt, StartsOnceAndTellsEachOutcomeOnce) {
  game->LevelFailed();
  EXPECT_EQ(failed, 0) << "nothing has started";
  for (int i = 0; i < 2; ++i) game->OnPlayClicked();
  EXPECT_EQ(game->AttemptTryCount, 1);
  for (int i = 0; i < 2; ++i) game->LevelFailed();
  EXPECT_EQ(failed, 1);
  // A revive goes on with the same attempt, yet allows one more failure to be told: two further
  // calls raise the count from 1 to 2, not to 3.
  game->ResumeAfterRevive();
  for (int i = 0; i < 2; ++i) game->LevelFailed();
  EXPECT_EQ(failed, 2);
  for (int i = 0; i < 2; ++i) game->LevelWon();
  EXPECT_EQ(won, 1);
}

TEST_F(Attempt, IsRepeatedAlsoWhenTheChestRoomCannotOpen) {
  AddObject("Keys").Add<ChestRoomKeysManager>();
  // With three keys the way to the restart leads through the chest room. It cannot open here, and
  // the restart must still be announced exactly once.
  Preferences::Set("Morvik_Total_Collected_Key", 3);
  Preferences::Set("currentMaxLevel", 20);
  game->OnPlayClicked();
  game->LevelFailed();
  int restarts = 0;
  game->OnRestart.Add([&restarts] { ++restarts; });
  game->RestartGame();  // there are no popups here
  EXPECT_EQ(restarts, 1);
}

TEST_F(Attempt, WaitsForTheNextLevelToBeReady) {
  game->OnPlayClicked();
  // Kept to show later that work begun for the first attempt can be recognised as out of date.
  const int first = game->AttemptGeneration();
  game->SuspendForLevelTransition();
  // This click and the one after PrepareForNewLevel come too early and must be ignored. The click
  // after CompleteLevelPreparation starts the second attempt, hence a try count of 2 and not 4.
  game->OnPlayClicked();
  game->PrepareForNewLevel();
  game->OnPlayClicked();
  EXPECT_FALSE(game->HasActiveAttempt());
  game->CompleteLevelPreparation();
  game->OnPlayClicked();
  EXPECT_EQ(game->AttemptTryCount, 2);
  EXPECT_FALSE(game->IsAttemptCurrent(first));
}

TEST_F(Attempt, GoesOnWithoutTheMapBetweenMilestones) {
  // After a win the game skips the map at level 7 if the config allows it, but not at 9 or 10.
  // After a loss it goes straight on, even at 10 and without the config.
  const struct {
    bool won, skipsMap;
    int level;
    bool straightOn;
  } cases[] = {{true, true, 7, true},
               {true, true, 9, false},
               {true, true, 10, false},
               {true, false, 7, false},
               {false, false, 10, true}};
  for (const auto& [won, skipsMap, level, straightOn] : cases) {
    const ConfigOverride config(AfterLevelFinish{.SkipReturnToSaga = skipsMap});
    // The first case leaves mainSceneReloadInProgress true and the second expects false, so a
    // result must not carry over from one case to the next.
    game->PrepareForNewLevel();
    Base::SetCurrentLevel(level);
    game->currentLevelWon = won;
    game->ReloadScene();
    EXPECT_EQ(game->mainSceneReloadInProgress, straightOn) << won << skipsMap << level;
  }
}

TEST_F(Attempt, AnExtraLifeTakesThePlaceOfOneRevive) {
  int offers = 0, used = 0, removed = 0;
  revives->OnShow.Add([&] { ++offers; });
  FSMManager::LifeUsed.Add(&*phases, [&] { ++used; });
  FSMManager::LifeRemoved.Add(&*phases, [&] { ++removed; });
  revives->RemainingRevives = 1;
  // The life is spent on the first failure, so no revive is offered. The second failure finds no
  // life and makes the offer. A life that is still there when the run ends is removed, not used.
  phases->SetLife(true);
  phases->ChangePhase(GamePhase::FAILURE, false);
  EXPECT_EQ(std::tie(offers, used, removed), std::make_tuple(0, 1, 0));
  phases->ChangePhase(GamePhase::FAILURE, false);
  EXPECT_EQ(std::tie(offers, used, removed), std::make_tuple(1, 1, 0));
  phases->SetLife(true);
  phases->ChangePhase(GamePhase::END, false);
  EXPECT_EQ(std::tie(offers, used, removed), std::make_tuple(1, 1, 1));
}

}  // namespace
}  // namespace game
