#include "game/common/config/LevelConfigs.h"
#include "game/common/config/RaceConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/bonusandbosslevels/ExoticLevelManager.h"
#include "game/home/races/RaceModeManager.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/popups/BoundPopupView.h"
#include "game/run/flow/LevelBreak.h"
#include "game/save/sections/ProgressData.h"
#include "tests/game/parts/popups/PopupTest.h"

namespace game {
namespace {

using WaitingLevels = KitTest;

int Waiting(int level, bool isAnswered) {
  PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Set(level);
  if (isAnswered) LevelChoice::AnswerOffer();
  return ExoticLevelManager::CountWaiting(LevelType::ASRM, true);
}

TEST_F(WaitingLevels, AreThoseThatThePlayerDeclined) {
  EXPECT_EQ(Waiting(43, false), 0);  // earlier levels do not count
  EXPECT_EQ(Waiting(50, false), 0);  // offered automatically with the next level
  EXPECT_EQ(Waiting(50, true), 1);
  EXPECT_EQ(Waiting(60, true), 2);
  ExoticLevelManager::SelectWaiting(LevelType::ASRM);
  EXPECT_EQ(LevelChoice::Number(LevelType::ASRM), 4);  // the fifth, of level 51
  EXPECT_EQ(Waiting(60, true), 1);

  LevelChoice::Confirm(true);  // leaves the level and returns
  ExoticLevelManager::SelectWaiting(LevelType::ASRM);
  EXPECT_EQ(LevelChoice::Number(LevelType::ASRM), 4);
  ExoticLevelManager::SelectWaiting(LevelType::BOSS);
  EXPECT_EQ(Waiting(60, true), 2);  // the bonus level waits again
}

TEST_F(WaitingLevels, ALevelThatIsNotPlayedStaysWaiting) {
  EXPECT_EQ(Waiting(43, false), 0);
  EXPECT_EQ(Waiting(50, true), 1);
  Waiting(60, false);
  ExoticLevelManager& offers = AddObject("Offers").Add<ExoticLevelManager>();
  offers.PlayBonusClicked();  // the offered level
  EXPECT_EQ(Waiting(60, false), 1);
  LevelChoice::GiveUp();
  ExoticLevelManager::SelectWaiting(LevelType::ASRM);
  LevelChoice::Confirm(true);
  EXPECT_EQ(Waiting(61, false), 1);
  LevelChoice::Confirm(false);  // opens another screen instead
  EXPECT_EQ(Waiting(61, false), 2);
}

TEST_F(WaitingLevels, ReturnAfterTheyWereDisabled) {
  EXPECT_EQ(Waiting(43, false), 0);
  EXPECT_EQ(Waiting(50, true), 1);
  ExoticLevelManager::SelectWaiting(LevelType::ASRM);
  LevelChoice::Confirm(true);
  {
    const ConfigOverride withoutThem(KWZRemoteConfig{.BonusLevels = false});
    LevelChoice::DropSwitchedOff();
    EXPECT_EQ(LevelChoice::Type(), LevelType::NORMAL);
  }
  EXPECT_EQ(Waiting(51, false), 1);
}

TEST_F(WaitingLevels, KeepTheirNumberWhenTheConfigurationChangesLevels) {
  const auto waiting = [](int level, const KWZRemoteConfig& kinds) {
    const ConfigOverride config(kinds);
    return Waiting(level, true);
  };
  const KWZRemoteConfig both, onlyBonus{.BossLevels = false}, onlyBoss{.BonusLevels = false};
  EXPECT_EQ(waiting(103, both), 0);
  EXPECT_EQ(waiting(110, both), 1);
  EXPECT_EQ(waiting(111, onlyBonus), 1) << "without boss levels, twice as many bonus levels come before this level";
  EXPECT_EQ(waiting(115, onlyBonus), 2);
  EXPECT_EQ(waiting(116, both), 2) << "with boss levels again, half as many bonus levels come before this level";
  EXPECT_EQ(waiting(160, onlyBoss), 0);
  EXPECT_EQ(waiting(161, both), 2) << "bonus levels that were due while they were off must not count";
  const int taken = *LevelChoice::LastTaken(LevelType::ASRM);
  ProgressData cloud;  // from a device that has already renumbered the levels
  cloud.LastBonus = 2 * taken;
  cloud.WriteToPlayerPrefs();
  waiting(161, onlyBonus);
  EXPECT_EQ(LevelChoice::LastTaken(LevelType::ASRM), 2 * taken);
}

TEST_F(WaitingLevels, ReturnWhenTheConfigurationHasRoomForAll) {
  EXPECT_EQ(Waiting(1, false), 0);
  EXPECT_EQ(Waiting(60, true), 6);
  {
    const ConfigOverride later(KWZExoticLevelsRemoteConfig{.ExoticLevelsStart = 50});
    EXPECT_EQ(Waiting(60, true), 2);
    ExoticLevelManager::SelectWaiting(LevelType::ASRM);
    LevelChoice::Select(LevelType::NORMAL);  // has played the level
    EXPECT_EQ(Waiting(60, true), 1);
  }
  EXPECT_EQ(Waiting(60, true), 5);
}

TEST_F(WaitingLevels, GivingUpALevelWithoutAPlaceKeepsTheOthers) {
  EXPECT_EQ(Waiting(1, false), 0);
  EXPECT_EQ(Waiting(10, true), 1);
  ExoticLevelManager::SelectWaiting(LevelType::ASRM);
  LevelChoice::Confirm(true);
  const ConfigOverride later(KWZExoticLevelsRemoteConfig{.ExoticLevelsStart = 30});
  EXPECT_EQ(Waiting(11, true), 0);
  const int others = Waiting(60, true);
  EXPECT_GT(others, 0);
  LevelChoice::GiveUp();
  EXPECT_EQ(Waiting(60, true), others + 1);
}

TEST_F(WaitingLevels, DoNotAccumulateWhileDisabled) {
  {
    const ConfigOverride withoutThem(KWZRemoteConfig{.BonusLevels = false});
    EXPECT_EQ(Waiting(60, true), 0);
  }
  EXPECT_EQ(Waiting(60, true), 0);
  EXPECT_EQ(Waiting(70, true), 1);
}

TEST_F(WaitingLevels, AreCountedAgainAfterASaveWithoutAny) {
  EXPECT_EQ(Waiting(43, false), 0);
  EXPECT_EQ(Waiting(50, true), 1);
  ProgressData().WriteToPlayerPrefs();  // the level was taken on another device
  EXPECT_EQ(Waiting(60, true), 0);
  EXPECT_EQ(Waiting(70, true), 1);
}

TEST_F(WaitingLevels, StartWithTheFirstOne) {
  EXPECT_EQ(Waiting(1, false), 0);
  EXPECT_EQ(Waiting(10, true), 1);
  ExoticLevelManager::SelectWaiting(LevelType::ASRM);
  EXPECT_EQ(LevelChoice::Number(LevelType::ASRM), 0);
  EXPECT_EQ(Waiting(10, true), 0);
}

TEST_F(WaitingLevels, TheOldestAreDroppedIfTooManyWait) {
  ExoticLevelManager::mostWaiting = 3;
  EXPECT_EQ(Waiting(1, false), 0);
  EXPECT_EQ(Waiting(100, true), 3);
  ExoticLevelManager::SelectWaiting(LevelType::ASRM);
  EXPECT_EQ(LevelChoice::Number(LevelType::ASRM), 7) << "the eighth of ten";
  EXPECT_EQ(Waiting(100, true), 2);
  ExoticLevelManager::mostWaiting = std::numeric_limits<int>::max();
}

TEST_F(WaitingLevels, AreOfferedRarelyToAPlayerWhoAlwaysRefuses) {
  LevelBreak::beforeRun = {{LevelBreak::Screen::LevelOffer, LevelBreak::Ever, nullptr, "refused"}};
  ExoticLevelManager& offers = AddObject("Offers").Add<ExoticLevelManager>();
  std::vector<int> offered;
  for (int level = 9; level < 100; ++level) {
    PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Set(level);
    if (!ExoticLevelManager::HasOffer()) continue;
    offered.push_back(level);
    if (level != 85) {
      offers.ContinueClicked();
    } else {  // plays the level
      offers.PlayBossClicked();
      LevelChoice::Choose(LevelType::NORMAL);
    }
  }
  EXPECT_EQ(offered, (std::vector{10, 15, 25, 45, 65, 85, 90, 95}));
  LevelBreak::beforeRun.clear();
}

TEST_F(WaitingLevels, ALostLevelBeginsAgainUnlessItIsOfferedAgain) {
  Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 22);  // the newest one is the second bonus level
  const auto tryAgain = [](LevelType type, int number) {
    LevelChoice::SetNumber(type, number);
    LevelChoice::Choose(type);
    for (int i = 0; i < 3; ++i) LevelChoice::CountLostTry();
    LevelChoice::TryAgain();
    LevelChoice::GiveUpIfHard();
    return LevelChoice::Type();
  };
  EXPECT_EQ(tryAgain(LevelType::ASRM, 1), LevelType::ASRM);
  Preferences::Set(PlayerPrefsKeys::EXOTIC_PUT_OFF_LEVEL, 21);  // it was offered at this level
  EXPECT_EQ(tryAgain(LevelType::BOSS, 0), LevelType::BOSS);
  EXPECT_EQ(tryAgain(LevelType::ASRM, 1), LevelType::NORMAL);
}

TEST_F(WaitingLevels, ComeEveryTenLevelsIfNoOtherScreenOffersThem) {
  const auto waiting = [](int level, LevelType type) {
    Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, level);
    return ExoticLevelManager::CountWaiting(type, false);
  };
  for (const auto& [type, first] : {std::pair(LevelType::ASRM, 9), std::pair(LevelType::BOSS, 14)}) {
    EXPECT_EQ(waiting(0, type), 0);
    EXPECT_EQ(waiting(first - 1, type), 0);
    EXPECT_EQ(waiting(first, type), 1);
    ExoticLevelManager::SelectWaiting(type);
    LevelChoice::Select(LevelType::NORMAL);  // has played the level
    EXPECT_EQ(waiting(first + 9, type), 0);
    EXPECT_EQ(waiting(first + 10, type), 1);
  }
}

TEST_F(PopupTest, ABonusLevelIsOfferedUntilThePlayerAnswers) {
  AddManager({.popups = {Row("bonus-level"), Row("boss-level")}});
  GameObject& scene = AddObject("Offers");
  ScenePopupBindings& popups = scene.Add<ScenePopupBindings>();
  popups.Add("bonus-level");
  popups.Add("boss-level");
  PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Set(10);
  ExoticLevelManager& offers = scene.Add<ExoticLevelManager>();
  offers.showEvenWithSagaMap = true;
  const auto isOffered = [&] {
    Run(0.1);
    return ScenePopupBindings::IsShowing(offers, "bonus-level");
  };
  EXPECT_TRUE(isOffered());
  offers.PrepareForNewLevel();
  EXPECT_FALSE(isOffered());
  offers.CompleteLevelPreparation();
  EXPECT_TRUE(isOffered());
  offers.ContinueClicked();
  EXPECT_FALSE(isOffered());
  offers.PrepareForNewLevel();
  offers.CompleteLevelPreparation();
  EXPECT_FALSE(isOffered());
}

TEST_F(PopupTest, AfterALongBreakABonusLevelIsOfferedLater) {
  AddManager({.popups = {Row("bonus-level"), Row("boss-level")}});
  GameObject& scene = AddObject("Offers");
  scene.Add<ScenePopupBindings>().Add("bonus-level");
  ExoticLevelManager& offers = scene.Add<ExoticLevelManager>();
  offers.showEvenWithSagaMap = true;
  LevelBreak::beforeRun = {{LevelBreak::Screen::LevelOffer, LevelBreak::Ever}};
  Run(0.1);
  const auto isOfferedIn = [&](int level, bool isBreakLong) {
    PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Set(level);
    if (isBreakLong) LevelBreak::Note(LevelBreak::Screen::Chest);
    offers.PrepareForNewLevel();
    offers.CompleteLevelPreparation();
    LevelBreak::End();
    Run(0.1);
    return ScenePopupBindings::IsShowing(offers, "bonus-level");
  };
  EXPECT_FALSE(isOfferedIn(10, true));
  EXPECT_FALSE(isOfferedIn(11, true)) << "the break at level 11 is long, too";
  EXPECT_TRUE(isOfferedIn(12, false));
  EXPECT_EQ(LevelChoice::Number(LevelType::ASRM), 0) << "the postponed bonus level must keep its number";
  offers.ContinueClicked();
  EXPECT_FALSE(isOfferedIn(12, false));
  EXPECT_FALSE(isOfferedIn(13, false));

  EXPECT_FALSE(isOfferedIn(20, true));
  EXPECT_TRUE(isOfferedIn(20, false)) << "after a restart at the same level, the offer must come";
  offers.ContinueClicked();
  EXPECT_FALSE(isOfferedIn(21, false));
  LevelBreak::beforeRun.clear();
}

TEST_F(PopupTest, ALevelThatWasLeftIsOfferedAgainUnlessItIsOlder) {
  Templates().Add("Bonus level", [](GameObject& object) { object.Add<BoundPopupView>(); });
  AddManager({.popups = {{.id = "bonus-level", .resourcesPath = "Bonus level"}}});
  GameObject& scene = AddObject("Offers");
  scene.Add<ScenePopupBindings>().Add("bonus-level");
  ExoticLevelManager& offers = scene.Add<ExoticLevelManager>();
  offers.showEvenWithSagaMap = true;
  LevelBreak::beforeRun = {{LevelBreak::Screen::LevelOffer, LevelBreak::Ever}};
  Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 20);
  PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Set(20);
  const auto isOffered = [&] {
    offers.PrepareForNewLevel();
    offers.CompleteLevelPreparation();
    Run(0.1);
    return ScenePopupBindings::IsShowing(offers, "bonus-level");
  };
  EXPECT_TRUE(isOffered());
  offers.PlayBonusClicked();
  LevelChoice::GiveUp();
  EXPECT_TRUE(isOffered()) << "the offer must not wait because of itself";
  offers.ContinueClicked();
  LevelChoice::SetNumber(LevelType::BOSS, 0);  // the boss of level 16
  LevelChoice::Choose(LevelType::BOSS);
  LevelChoice::GiveUp();
  EXPECT_FALSE(isOffered()) << "the player has declined this bonus level";
  LevelBreak::End();
  LevelBreak::beforeRun.clear();
}

TEST_F(PopupTest, AQueuedBonusLevelOfferIsDroppedAfterTheAnswer) {
  Templates().Add("Offer popup", [](GameObject& object) { object.Add<BoundPopupView>(); });
  AddManager({.popups = {Row("news"), {.id = "bonus-level", .resourcesPath = "Offer popup"}}});
  const auto news = manager->Enqueue("news");
  Run(0.1);
  PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Set(10);
  GameObject& scene = AddObject("Offers");
  scene.Add<ScenePopupBindings>().Add("bonus-level");
  ExoticLevelManager& offers = scene.Add<ExoticLevelManager>();
  offers.ShowBonusLevelPopup();
  const auto offer = ScenePopupBindings::HandleFor(offers, "bonus-level");
  ASSERT_TRUE(offer);
  LevelChoice::AnswerOffer();
  news->Close();
  Run(0.1);
  EXPECT_TRUE(offer->IsCompleted());
}

TEST_F(PopupTest, ASceneMayShowTheBonusLevelOfferWithoutAPopup) {
  const ConfigOverride fromTheFirstLevelOn(KWZRaceModeRemoteConfig{.RaceModeAskStart = 1});
  AddManager({.popups = {Row("race-start")}});
  PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Set(10);
  GameObject &scene = AddObject("Offers"), &view = AddObject("Bonus level");
  view.SetActive(false);
  scene.Add<ScenePopupBindings>().Add("race-start");
  RaceModeManager& race = scene.Add<RaceModeManager>();
  Run(0.1);
  ASSERT_TRUE(race.GetPopupStatus());

  ExoticLevelManager& offers = scene.Add<ExoticLevelManager>();
  offers.showEvenWithSagaMap = true;
  offers.bonusLevelPopup = view;
  Run(0.1);
  EXPECT_TRUE(view.IsActive());
  EXPECT_FALSE(race.GetPopupStatus());
  offers.ShowBonusLevelPopup();  // the offer is already open
  offers.ContinueClicked();
  EXPECT_FALSE(view.IsActive());
  {
    const ConfigOverride withoutRaces(KWZRaceModeRemoteConfig{.RaceMode = false});
    EXPECT_FALSE(offers.CheckIfRacePopupShouldBeShown());
  }
  EXPECT_TRUE(offers.CheckIfRacePopupShouldBeShown());
  EXPECT_FALSE(offers.CheckIfRacePopupShouldBeShown()) << "the race offer was already requested";
  Run(0.1);
  EXPECT_TRUE(race.GetPopupStatus());
  offers.ShowBonusLevelPopup();
  EXPECT_FALSE(view.IsActive()) << "an answered offer must not appear again";
}

}  // namespace
}  // namespace game
