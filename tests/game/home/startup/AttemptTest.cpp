// The attempt at a level: two requests start one attempt, and each result is reported once.
#include "game/common/config/Config.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/home/ballshop/CasualUIManager.h"
#include "game/home/ballshop/SkinShopView.h"
#include "game/home/leaderboard/SuccessView.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/run/chestroom/ChestRoomKeysManager.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/GameManager.h"
#include "game/run/flow/LevelBreak.h"
#include "game/run/lives/LifeReviveCountdown.h"
#include "game/run/lives/ReviveManager.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/LevelManager.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

class Attempt : public KitTest {
 protected:
  Attempt() {
    GameObject& managers = AddObject("Managers");
    revives_ = managers.Add<ReviveManager>();
    phases_ = managers.Add<FSMManager>();
    game_ = managers.Add<GameManager>();
    game_->onLevelWon.Add([this] { ++won_; });
    game_->onLevelFail.Add([this] { ++failed_; });
    Run(0.1);
  }
  ~Attempt() override { Base::SetCurrentLevel(0); }

  Ref<GameManager> game_;
  Ref<FSMManager> phases_;
  Ref<ReviveManager> revives_;
  int won_ = 0, failed_ = 0;
};

TEST_F(Attempt, StartsOnceAndReportsEachResultOnce) {
  game_->LevelFailed();
  EXPECT_EQ(failed_, 0) << "a failure before the start must not count";
  for (int i = 0; i < 2; ++i) game_->OnPlayClicked();
  EXPECT_EQ(game_->AttemptTryCount, 1);
  for (int i = 0; i < 2; ++i) game_->LevelFailed();
  EXPECT_EQ(failed_, 1);
  game_->ResumeAfterRevive();
  for (int i = 0; i < 2; ++i) game_->LevelFailed();
  EXPECT_EQ(failed_, 2);
  for (int i = 0; i < 2; ++i) game_->LevelWon();
  EXPECT_EQ(won_, 1);
}

TEST_F(Attempt, RestartsWhenTheChestRoomCannotOpen) {
  AddObject("Keys").Add<ChestRoomKeysManager>();
  Preferences::Set("Morvik_Total_Collected_Key", 3);
  Preferences::Set("currentMaxLevel", 20);
  game_->OnPlayClicked();
  game_->LevelFailed();
  int restarts = 0;
  game_->OnRestart.Add([&restarts] { ++restarts; });
  game_->RestartGame();  // restarts at once, since this scene has no popups
  EXPECT_EQ(restarts, 1);
}

TEST_F(Attempt, StartsOnlyAfterTheNextLevelIsPrepared) {
  game_->OnPlayClicked();
  const int first = game_->AttemptGeneration();
  game_->SuspendForLevelTransition();
  game_->OnPlayClicked();
  game_->PrepareForNewLevel();
  game_->OnPlayClicked();
  EXPECT_FALSE(game_->HasActiveAttempt());
  game_->CompleteLevelPreparation();
  game_->OnPlayClicked();
  EXPECT_EQ(game_->AttemptTryCount, 2);
  EXPECT_FALSE(game_->IsAttemptCurrent(first));
}

TEST_F(Attempt, ReportsItsStartValuesToAnalytics) {
  LevelManager& levels = AddObject("Levels").Add<LevelManager>();
  levels.exoticLevelNumber = 2;
  Preferences::Set("currenSkin", "moon");
  Preferences::Set("skinAutoEquiped", "False");
  const std::pair<LevelType, std::string> cases[] = {{LevelType::NORMAL, R"("NORMAL",)"},
                                                     {LevelType::BOSS, R"("BOSS","ExoticLevelNumber":3,)"},
                                                     {LevelType::FRUITS, R"("FRUITS",)"}};
  for (const auto& [type, text] : cases) {
    levels.levelType = type;
    game_->PrepareForNewLevel();
    game_->CompleteLevelPreparation();
    game_->OnPlayClicked();
    game_->analyticsDict["later"] = true;
    EXPECT_EQ(game_->AttemptStartProperties()->ToJson(),
              R"({"level_type":)" + text + R"("coin_balance":100,"SkinName":"moon","StartingSkinId":0,)" +
                  R"("automatic_equip":"False","diorama_id":0,"is_endless":false})");
  }
}

TEST_F(Attempt, SkipsTheMapBetweenMilestones) {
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
    game_->PrepareForNewLevel();
    Base::SetCurrentLevel(level);
    game_->currentLevelWon = won;
    game_->ReloadScene();
    EXPECT_EQ(game_->mainSceneReloadInProgress, straightOn) << won << skipsMap << level;
  }
}

TEST_F(Attempt, TheShopIntroductionOpensOnceAfterAShortBreak) {
  const ConfigOverride introduction(GeneralConfig{.ShopIntroductionLevel = 6});
  CasualUIManager& shop = AddObject("Shop").Add<CasualUIManager>();
  shop.view = shop.Object().Add<SkinShopView>();
  shop.view->rootObject = AddObject("Shop's screen");
  shop.view->Close();
  struct Step {
    int level;
    bool hadLongBreak, opens;
  };
  const std::pair<int, std::vector<Step>> cases[] = {
      {0, {{5, false, false}, {7, false, false}, {6, true, true}}},
      {2, {{5, false, false}, {6, true, false}, {6, false, false}, {7, false, true}, {8, false, false}}},
      {2, {{9, false, false}, {8, false, true}}},
      {2, {{6, true, false}, {7, true, false}, {8, true, true}}}};
  for (const auto& [levelsToPutOff, steps] : cases) {
    CasualUIManager::SetWasSkinShopVisited(false);
    LevelBreak::beforeRun = {{LevelBreak::Screen::BallShop, levelsToPutOff}};
    for (const auto& [level, hadLongBreak, opens] : steps) {
      LevelBreak::End();
      if (hadLongBreak) LevelBreak::Note(LevelBreak::Screen::Chest);
      Base::SetCurrentLevel(level);
      game_->PrepareForNewLevel();
      game_->CompleteLevelPreparation();
      Run(0.05);
      EXPECT_EQ(shop.view->IsOpen(), opens) << levelsToPutOff << ", level " << level;
      EXPECT_EQ(LevelBreak::HasSeen(LevelBreak::Screen::BallShop), opens) << "other screens wait for a later level";
      shop.CloseSkinShop();
    }
  }
  LevelBreak::End();
  LevelBreak::beforeRun.clear();
}

TEST_F(Attempt, EndsWhenItsLastScreenCannotOpen) {
  GameObject& scene = AddObject("Popups");
  scene.Add<PopupManager>().Initialize({});  // the catalog is empty
  for (const char* popup : {"win-flow", "revive"}) scene.Add<ScenePopupBindings>().Add(popup);
  scene.Add<SuccessView>();
  for (const GamePhase phase : {GamePhase::SUCCESS, GamePhase::FAILURE}) {
    game_->OnPlayClicked();
    phases_->ChangePhase(phase, false);
    Run(0.6);
    EXPECT_EQ(phases_->CurrentPhase, GamePhase::END);
    game_->PrepareForNewLevel();
    game_->CompleteLevelPreparation();
  }
}

TEST_F(Attempt, AnExtraLifeIsUsedInPlaceOfARevive) {
  int offers = 0, used = 0, removed = 0;
  revives_->OnShow.Add([&] { ++offers; });
  FSMManager::LifeUsed.Add(&*phases_, [&] { ++used; });
  FSMManager::LifeRemoved.Add(&*phases_, [&] { ++removed; });
  revives_->RemainingRevives = 1;
  phases_->SetLife(true);
  phases_->ChangePhase(GamePhase::FAILURE, false);
  EXPECT_EQ(std::tie(offers, used, removed), std::make_tuple(0, 1, 0));
  phases_->ChangePhase(GamePhase::FAILURE, false);
  EXPECT_EQ(std::tie(offers, used, removed), std::make_tuple(1, 1, 0));
  phases_->SetLife(true);
  phases_->ChangePhase(GamePhase::END, false);
  EXPECT_EQ(std::tie(offers, used, removed), std::make_tuple(1, 1, 1));
}

TEST_F(Attempt, AnExtraLifeOutlastsABonusLevel) {
  LevelManager& levels = AddObject("Levels").Add<LevelManager>();
  phases_->SetLife(true);
  levels.levelType = LevelType::ASRM;
  for (const GamePhase phase : {GamePhase::GAME, GamePhase::BONUSEND, GamePhase::SUCCESS, GamePhase::END}) {
    phases_->ChangePhase(phase, false);
  }
  EXPECT_TRUE(FSMManager::HasLife());
  levels.levelType = LevelType::NORMAL;
  phases_->ChangePhase(GamePhase::BONUSEND, false);
  EXPECT_FALSE(FSMManager::HasLife());
}

TEST_F(Attempt, AUsedLifeComesBackIfThePhoneEndsTheGameDuringTheRun) {
  using enum GamePhase;
  const std::pair<std::vector<GamePhase>, bool> runs[] = {
      {{GAME}, true}, {{GAME, FAILURE}, true}, {{GAME, END}, false}, {{GAME, FAILURE, END}, false}};
  for (const auto& [run, comesBack] : runs) {
    phases_->SetLife(true);
    phases_->ChangePhase(FAILURE, false);
    for (const GamePhase phase : run) phases_->ChangePhase(phase, false);
    phases_->Object().Destroy();
    Run(0.01);
    phases_ = AddObject("Next start").Add<FSMManager>();
    Run(0.01);
    EXPECT_EQ(FSMManager::HasLife(), comesBack) << testing::PrintToString(run);
  }
}

TEST_F(Attempt, ReportsTheFormerPhaseWhenPhaseChangesAreNested) {
  std::vector<std::pair<GamePhase, GamePhase>> changes;
  phases_->ChangePhase(GamePhase::GAME, false);
  FSMManager::onGamePhaseChanged.Add(&*phases_, [&](GamePhase from, GamePhase to) { changes.emplace_back(from, to); });
  FSMManager::LifeUsed.Add(&*phases_, [&] { phases_->ChangePhase(GamePhase::END, false); });
  phases_->SetLife(true);
  phases_->ChangePhase(GamePhase::FAILURE, false);
  const std::vector<std::pair<GamePhase, GamePhase>> expected = {{GamePhase::GAME, GamePhase::END},
                                                                 {GamePhase::GAME, GamePhase::FAILURE}};
  EXPECT_EQ(changes, expected);
}

TEST_F(Attempt, ContinuesOnceAfterTheExtraLifeCountdown) {
  int revived = 0;
  revives_->OnRevive.Add([&] { ++revived; });
  GameObject& place = AddObject("Countdown");
  place.SetActive(false);  // inactive, as in the scene
  LifeReviveCountdown& countdown = place.Add<LifeReviveCountdown>();
  countdown.Show();
  EXPECT_FALSE(countdown.Object().IsActive()) << "without an attempt, there is no countdown";
  game_->OnPlayClicked();
  countdown.Show();
  EXPECT_TRUE(place.IsActive());
  Run(1);
  EXPECT_EQ(revived, 0);
  countdown.Revive();
  Run(4);
  EXPECT_EQ(revived, 1);
}

}  // namespace
}  // namespace game
