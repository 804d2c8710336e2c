// The end of a run, and its effects for the player.
#include <gmock/gmock.h>

#include "Level.h"
#include "engine/platform/Clock.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/LevelEndConfigs.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/PlayerPrefsLong.h"
#include "game/home/races/RaceModeUIDuringGameplay.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/parts/namesandphotos/PlayerProfileCounters.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/run/adverts/InterstitialManager.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/ball/PlayerRunFlow.h"
#include "game/run/ball/PlayerScoreSystem.h"
#include "game/run/chestroom/Chest.h"
#include "game/run/chestroom/ChestRoomAdapter.h"
#include "game/run/chestroom/ChestRoomCoinRewardEffect.h"
#include "game/run/chestroom/ChestRoomKeysManager.h"
#include "game/run/chestroom/ChestRoomView.h"
#include "game/run/finish/BonusEndPlatformView.h"
#include "game/run/finish/BonusEndUI.h"
#include "game/run/finish/LevelFinishFeelEvents.h"
#include "game/run/flow/FTUEManager.h"
#include "game/run/flow/SurvivesLevelChange.h"
#include "game/run/hud/PlatformLeaderboard.h"
#include "game/run/lives/ReviveManager.h"
#include "game/run/missions/SingularMissionsManager.h"
#include "game/run/tower/LevelManager.h"
#include "game/save/CurrencyManager.h"
#include "game/world/WorldMapLink.h"
#include "tests/game/parts/AnalyticsEvents.h"
#include "tests/game/run/adverts/AdNetwork.h"

namespace game {
namespace {
using Keys = PlayerPrefsKeys;
using testing::ElementsAre;
using testing::HasSubstr;

class RunEndTest : public LevelTest {
 protected:
  RunEndTest() {
    Run(0.1);
    GameManager::Instance()->OnPlayClicked();
  }
  ~RunEndTest() override {
    Base::SetCurrentLevel(0);
    LevelChoice::Choose(LevelType::NORMAL);
  }
};

struct Win {
  const char* what;
  LevelType chosen;
  int reached;  // before the test, in which level 2 is played
  int next, reachedThen, alreadyPlayed;
};
void PrintTo(const Win& one, std::ostream* out) { *out << one.what; }

class WinTest : public RunEndTest, public testing::WithParamInterface<Win> {};

TEST_P(WinTest, LeadsToTheRightLevelAndPaysOnce) {
  const Win& one = GetParam();
  Base::SetCurrentLevel(2);
  Preferences::Set(Keys::VORTEL_CURRENT_MAX_LEVEL, one.reached);
  LevelChoice::Choose(one.chosen);
  LevelManager::Instance()->levelType = one.chosen;
  Ball().RewardCoinsCollected = 7;
  const int coins = CurrencyManager::GetCurrency();
  std::vector<bool> told;
  GameManager& game = *GameManager::Instance();
  game.onLevelWon.Add([&] { told.push_back(game.currentLevelWon); });
  Ball().Win(false, false);
  Ball().Win(false, false);
  EXPECT_THAT(told, ElementsAre(true));
  EXPECT_EQ(CurrencyManager::GetCurrency(), coins + 57);
  EXPECT_EQ(Phase(), GamePhase::SUCCESS);
  EXPECT_EQ(Keys::VORTEL_CURRENT_LEVEL.Get(0), one.next);
  EXPECT_EQ(Preferences::GetInt(Keys::VORTEL_CURRENT_MAX_LEVEL, 0), one.reachedThen);
  EXPECT_EQ(Preferences::GetInt(Keys::VORTEL_ALREADY_PLAYED_LEVEL, 0), one.alreadyPlayed);
  EXPECT_EQ(PlayerProfileCounters::FirstTryWins(), 1 - one.alreadyPlayed)
      << "a win must count as a first try if this phone knows no earlier try";
}

const Win wins[] = {
    {"a new level", LevelType::NORMAL, 2, 3, 3, 0},
    {"a level played again", LevelType::NORMAL, 6, 3, 6, 1},
    {"a bonus level leads back to the path", LevelType::ASRM, 6, 6, 6, 0},
    {"a mission leaves the player where he is", LevelType::MISSION, 6, 2, 6, 0},
};
INSTANTIATE_TEST_SUITE_P(RunEnd, WinTest, testing::ValuesIn(wins));

TEST_F(RunEndTest, AWinThatStartsAnotherLevelImmediatelyDoesNotWinThatLevel) {
  const int coins = CurrencyManager::GetCurrency();
  GameManager::Instance()->onLevelWon.Add([] { Ball().ResetForNewLevel(); });
  Ball().Win(false, false);
  EXPECT_EQ(CurrencyManager::GetCurrency(), coins + 50);
  EXPECT_NE(Phase(), GamePhase::SUCCESS);
}

TEST_F(RunEndTest, ASubscriberOfALostLevelMayReviveTheBall) {
  GameManager::Instance()->onLevelFail.Add([] { Ball().Revive(); });
  Ball().Fail(false);
  EXPECT_TRUE(Ball().isActive);
  EXPECT_FALSE(Ball().m_rigidbody().IsKinematic());
  EXPECT_EQ(Phase(), GamePhase::GAME);
}

TEST_F(RunEndTest, AnEarlyStoredWinDoesNotChangeTheNextLevel) {
  GameManager::Instance()->onLevelWon.Add([] {
    Base::SetCurrentLevel(5);
    Ball().ResetForNewLevel();
  });
  Ball().PlayerRunFlowSystem().AwaitDisk();
  Ball().PlayerRunFlowSystem().KeepWin();
  EXPECT_EQ(Base::currentLevel(), 5);
}

struct WinCounter : Component, SurvivesLevelChange {
  int won = 0, scored = 0;
  void LevelWon() override { ++won; }
  void WinScored() override { ++scored; }
};

// The phone may switch off while the points are counted.
TEST_F(RunEndTest, AWinIsStoredAndPaidAsSoonAsTheBallRests) {
  const WinCounter& counter = Scenes::Active().AddObject("Counter").Add<WinCounter>();
  const int coins = CurrencyManager::GetCurrency(), level = Keys::VORTEL_CURRENT_LEVEL.Get(0);
  GameManager::Instance()->OnPlayClicked();
  PlayerRunFlow& flow = Ball().PlayerRunFlowSystem();
  flow.StartBonusEnd();
  flow.StopBonusEnd(Base::Instance()->bonusEndPlatforms.at(2));
  for (const bool isShown : {false, true}) {
    if (isShown) RunUntil(9, [] { return Phase() == GamePhase::SUCCESS; });
    EXPECT_EQ(Phase() == GamePhase::SUCCESS, isShown);
    EXPECT_EQ(CurrencyManager::GetCurrency(), coins + 50);
    EXPECT_EQ(Keys::VORTEL_CURRENT_LEVEL.Get(0), level + 1);
    EXPECT_EQ(counter.won, 1);
    EXPECT_EQ(counter.scored, isShown ? 1 : 0);
    EXPECT_EQ(First<RaceModeUIDuringGameplay>() == nullptr, isShown)
        << "the race bar must stay until the win screen appears";
  }
}

TEST_F(RunEndTest, AdvertsStartWithTheWinOfTheirFirstLevel) {
  auto provider = std::make_unique<AdNetwork>();
  const AdNetwork& network = *provider;
  sdk::MorvikAds::Initialize(std::move(provider), true);
  GameObject& adverts = Scenes::Active().AddObject("Adverts");
  adverts.Add<InterstitialManager>();
  adverts.Add<VortelAdsManager>();
  const ConfigOverride from(AdsExtraConfig{.FSStartFromLevel = 3});
  for (const int level : {2, 3}) {
    Clock::BeginFrame(31);  // the SDK shows no advert earlier
    Ball().ResetForNewLevel();
    Base::SetCurrentLevel(level - 1);
    Ball().Win(false, false);
    EXPECT_EQ(network.shown.size(), level == 3 ? 1 : 0) << level;
    EXPECT_EQ(Keys::VORTEL_CURRENT_LEVEL.Get(0), level) << "the win must be stored whether the advert succeeds or not";
  }
  network.shown.front()(true);
  EXPECT_EQ(Base::currentLevel(), 2);
  EXPECT_EQ(Phase(), GamePhase::SUCCESS);
}

TEST_F(RunEndTest, ASecondLossEndsABonusLevelOnlyWhenThePlayerGivesUp) {
  Preferences::Set(Keys::VORTEL_CURRENT_MAX_LEVEL, 6);
  Preferences::Set(Keys::EXOTIC_BONUS_TRY, 1);
  Preferences::Set(Keys::EXOTIC_SHOWED_POPUP, 6);
  LevelChoice::Choose(LevelType::ASRM);
  Ball().Fail(false);
  Ball().Fail(false);
  EXPECT_EQ(Preferences::GetInt(Keys::EXOTIC_BONUS_TRY, 0), 2);
  EXPECT_EQ(LevelChoice::Type(), LevelType::ASRM)
      << "the bonus level must stay chosen, since the player may still win it after a revive";
  Ball().OnRestart();
  EXPECT_EQ(LevelChoice::Type(), LevelType::NORMAL);
  EXPECT_EQ(Preferences::GetInt(Keys::EXOTIC_SHOWED_POPUP, 0), 5) << "the bonus level must be offered again";
  EXPECT_EQ(Keys::VORTEL_CURRENT_LEVEL.Get(0), 6);
}

TEST_F(RunEndTest, ARevivedBallStaysInViewAndBreaksRingsOnItsWay) {
  Ball().currentPlatformId = 3;
  PutBallAt(Base::Instance()->platforms[3]->Place().Position() + Vec3{0, 3, -8.6f});
  Run(0.1);
  Ball().Fail(false);
  Run(0.5);
  ReviveManager::Instance()->TriggerRevive();
  for (int i = 0; i < 60; ++i) {
    Loop::RunFrame(frame);
    const float below = MainCamera::Instance()->Place().Position().y - MainCamera::Instance()->Yoffset - Height();
    EXPECT_LT(std::abs(below), 9) << i << ": the ball must stay within a bounce of its place in the view";
    const int ring = Ball().currentPlatformId;
    EXPECT_LT(Height() - Base::Instance()->platforms[static_cast<std::size_t>(ring)]->Place().Position().y, 45) << i;
  }
  EXPECT_GT(Ball().currentPlatformId, 6);
}

TEST_F(RunEndTest, OnlyThePointsOfThisLevelAreMultiplied) {
  PlayerScoreSystem::SetTotal(1000);  // from earlier levels
  Scenes::Load("MainScene");
  Run(0.1);
  GameManager::Instance()->OnPlayClicked();
  PlayerScoreSystem::SetTotal(1049);
  Ball().scoreInRow = 1;
  PlayerRunFlow& flow = Ball().PlayerRunFlowSystem();
  flow.StartBonusEnd();
  const Ref<BonusEndPlatformView> third = Base::Instance()->bonusEndPlatforms.at(2);
  ASSERT_EQ(third->Value, 3);
  flow.StopBonusEnd(third);
  RunUntil(5, [] { return Phase() == GamePhase::SUCCESS; });
  EXPECT_EQ(PlayerScoreSystem::Total(), 1000 + 50 * 3);
  PlayerScoreSystem::SetTotal(0);
}

TEST_F(RunEndTest, ABallDeactivatedBrieflyAfterTheFinishStillWins) {
  PlayerRunFlow& flow = Ball().PlayerRunFlowSystem();
  flow.StartBonusEnd();
  flow.StopBonusEnd(Base::Instance()->bonusEndPlatforms.at(2));
  Ball().Object().SetActive(false);
  Run(0.2);
  Ball().Object().SetActive(true);
  RunUntil(5, [] { return Phase() == GamePhase::SUCCESS; });
}

TEST_F(RunEndTest, AnalyticsGetsTheMultipliedScoreUnlessTheWinWasStoredEarly) {
  const ConfigOverride offers(BonusEndContinue{.IsEnabled = true});
  for (const bool isPutAway : {true, false}) {
    const AnalyticsEvents events;
    PlayerScoreSystem::SetTotal(0);
    Scenes::Load("MainScene");
    Run(0.1);
    GameManager::Instance()->OnPlayClicked();
    PlayerScoreSystem::SetTotal(49);
    Ball().scoreInRow = 1;
    PlayerRunFlow& flow = Ball().PlayerRunFlowSystem();
    flow.StartBonusEnd();
    flow.StopBonusEnd(Base::Instance()->bonusEndPlatforms.at(2));
    ASSERT_EQ(flow.Progress().stage, RunProgress::Stage::Choosing);
    if (isPutAway) flow.KeepWin();
    BonusEndUI::Instance()->NoThanksFunc();
    RunUntil(5, [] { return Phase() == GamePhase::SUCCESS; });
    EXPECT_THAT(events.SoFar(),
                HasSubstr(isPutAway ? R"("status":true,"score":50.0)" : R"("status":true,"score":150.0)"));
  }
  PlayerScoreSystem::SetTotal(0);
}

TEST_F(RunEndTest, ALevelEndsWhenItsPayoffFailsOrComesTooLate) {
  const ConfigOverride streak(VTL_ScoreStreak{.multiplierScore = true});
  std::function<void(std::int64_t)> setScore;
  LevelFinishFeelEvents::Payoff = [&](std::int64_t, std::int64_t, int, auto set) -> Routine {
    setScore = set;
    throw std::runtime_error("no confetti");
  };
  PlayerScoreSystem::SetTotal(49);
  Ball().scoreInRow = 1;
  PlayerRunFlow& flow = Ball().PlayerRunFlowSystem();
  flow.StartBonusEnd();
  flow.StopBonusEnd(Base::Instance()->bonusEndPlatforms.at(2));
  RunUntil(5, [] { return Phase() == GamePhase::SUCCESS; });
  EXPECT_EQ(Phase(), GamePhase::SUCCESS);
  EXPECT_EQ(PlayerScoreSystem::Total(), 50 * 3);
  Ball().ResetForNewLevel();
  PlayerScoreSystem::SetTotal(0);
  setScore(7);
  EXPECT_EQ(PlayerScoreSystem::Total(), 0) << "points of the previous level must not change the score";
  LevelFinishFeelEvents::Payoff = nullptr;
}

TEST_F(RunEndTest, EachPhysicsStepHandlesOneBounce) {
  PutBallAt({0, 40, -8.6f});
  Ball().setUpvelocity = Ball().setMegaBounceVelocity = true;
  const auto speedAfterStep = [] {
    Loop::RunFrame(0.02);
    return Ball().m_rigidbody().Velocity().y;
  };
  EXPECT_NEAR(speedAfterStep(), 60, 8);
  EXPECT_NEAR(speedAfterStep(), 210, 12);
}

TEST_F(RunEndTest, TheChestRoomOpensWithoutAPopup) {
  const AnalyticsEvents events;
  Ball().Object().HomeScene().AddObject("Analytics").Add<VortelAnalyticsManager>();
  ScenePopupBindings::ResetScenes();
  ChestRoomKeysManager& keys = *ChestRoomKeysManager::Instance();
  for (int visit = 1; visit < 3; ++visit) {
    ChestRoomKeysManager::SetKeysCount(3);
    int left = 0;
    keys.TryOpenChestRoom([&left] { ++left; });
    Run(0.5);
    ASSERT_TRUE(keys.room);
    const Ref<ChestRoomView> view = keys.room->chestRoomView;
    for (std::size_t chest = 0; chest < 3; ++chest) view->chests[chest]->button->Clicked.Raise();
    EXPECT_EQ(ChestRoomKeysManager::KeysCount(), 0);
    EXPECT_EQ(left, 0);
    keys.room->noThanksButton->Clicked.Raise();
    EXPECT_EQ(left, 1);
    EXPECT_FALSE(keys.room->IsAwake());
  }
  EXPECT_THAT(events.SoFar(), HasSubstr("CROpen"));
}

TEST_F(RunEndTest, AKeyLeftAfterTheLastChestWaitsForTheNextChestRoom) {
  ScenePopupBindings::ResetScenes();
  ChestRoomKeysManager& keys = *ChestRoomKeysManager::Instance();
  ChestRoomKeysManager::SetKeysCount(3);
  bool hasLeft = false;
  keys.TryOpenChestRoom([&hasLeft] { hasLeft = true; });
  Run(0.5);
  ASSERT_TRUE(keys.room);
  std::vector<Ref<Chest>>& chests = keys.room->chestRoomView->chests;
  chests.resize(2);
  for (const Ref<Chest>& chest : chests) chest->button->Clicked.Raise();
  Run(3);
  EXPECT_TRUE(hasLeft);
  EXPECT_EQ(ChestRoomKeysManager::KeysCount(), 1);
}

TEST_F(RunEndTest, TheChestRoomShowsWhenTheBestPrizeIsTaken) {
  ScenePopupBindings::ResetScenes();
  ChestRoomKeysManager& keys = *ChestRoomKeysManager::Instance();
  for (int visit = 0; visit < 2; ++visit) {
    ChestRoomKeysManager::SetKeysCount(3);
    keys.TryOpenChestRoom([] {});
    Run(0.5);
    ASSERT_TRUE(keys.room);
    const ChestRoomView& view = *keys.room->chestRoomView;
    EXPECT_FALSE(view.bestRewardTaken->IsActive());
    bool isTaken = false;
    for (const Ref<Chest>& chest : view.chests) {
      isTaken |= keys.room->NextReward()->amount == keys.room->defaultBestReward.amount;
      keys.room->chestRoomView->FillUpKeys();
      chest->button->Clicked.Raise();
      EXPECT_EQ(view.bestRewardTaken->IsActive(), isTaken);
    }
    EXPECT_TRUE(isTaken);
    Run(3);
  }
}

TEST_F(RunEndTest, TheChestRoomDoesNotCountTheCoinsOfTheWin) {
  ScenePopupBindings::ResetScenes();
  Base::SetCurrentLevel(20);
  ChestRoomKeysManager::SetKeysCount(3);
  CurrencyManager::AddCurrency(100 - CurrencyManager::GetCurrency());
  Ball().Win(false, false);
  Run(0.5);
  const Ref<ChestRoomAdapter> room = ChestRoomKeysManager::Instance()->room;
  ASSERT_TRUE(room);
  EXPECT_EQ(CurrencyManager::GetCurrency(), 150);
  const Ref<Label> purse = ChestRoomCoinRewardEffect::Instance()->coinTxt;
  EXPECT_EQ(purse->Text(), "100");
  room->chestRoomView->chests.front()->button->Clicked.Raise();
  Run(3);
  EXPECT_GT(CurrencyManager::GetCurrency(), 150);
  EXPECT_EQ(purse->Text(), std::to_string(CurrencyManager::GetCurrency() - 50));
}

// The last points complete the mission after the win was stored, as before an offer to continue below the finish.
TEST_F(RunEndTest, TheChestRoomDoesNotCountTheCoinsOfALateMission) {
  ScenePopupBindings::ResetScenes();
  Base::SetCurrentLevel(20);
  Run(0.5);
  SingularMissionsManager& missions = *SingularMissionsManager::Instance();
  missions.PrepareForNewLevel();
  ASSERT_TRUE(missions.IsActive());
  ChestRoomKeysManager::SetKeysCount(3);
  CurrencyManager::AddCurrency(100 - CurrencyManager::GetCurrency());
  Ball().PlayerRunFlowSystem().AwaitDisk();
  Ball().PlayerRunFlowSystem().KeepWin();
  missions.CompleteMission();
  Ball().Win(false, false);
  Run(0.5);
  EXPECT_EQ(ChestRoomCoinRewardEffect::Instance()->coinTxt->Text(), "100");
}

TEST_F(RunEndTest, AChestTappedWhileItWigglesOpensUpright) {
  ScenePopupBindings::ResetScenes();
  ChestRoomKeysManager& keys = *ChestRoomKeysManager::Instance();
  ChestRoomKeysManager::SetKeysCount(3);
  keys.TryOpenChestRoom({});
  const Chest& chest = *keys.room->chestRoomView->chests.front();
  Run(chest.timeBetweenLoop + 0.15);
  const Transform& picture = chest.closedChest->Place();
  ASSERT_GT(picture.LocalRotation().ToEuler().z, 0.5f);
  chest.button->Clicked.Raise();
  Run(1);
  EXPECT_FLOAT_EQ(picture.LocalRotation().ToEuler().z, 0) << "the opened chest must stand upright";
}

TEST_F(RunEndTest, AMissionSetsARecordOnlyWhenItIsWon) {
  std::vector<bool> records;
  Ball().RunFailed.Add([&](int, int, std::int64_t, bool isNewBest) { records.push_back(isNewBest); });
  PlayerScoreSystem::SetTotal(1000);
  LevelManager::Instance()->levelType = LevelType::MISSION;
  Ball().Fail(false);
  Ball().Revive();
  LevelManager::Instance()->levelType = LevelType::NORMAL;
  Ball().Fail(false);
  EXPECT_THAT(records, ElementsAre(false, true));
  Ball().Revive();
  LevelManager::Instance()->levelType = LevelType::MISSION;
  PlayerScoreSystem::SetTotal(2000);
  Ball().Win(false, false);
  PlayerScoreSystem::SetTotal(0);
  EXPECT_EQ(PlayerPrefsLong::Get(Keys::VORTEL_BEST_SCORE), 2000);
  const auto rows = PlatformLeaderboard::Rows();
  const auto own = std::ranges::find(rows, true, &PlatformLeaderboard::Row::isPlayer);
  ASSERT_NE(own, rows.end()) << "the phone's leaderboard does not know the record";
  EXPECT_EQ(own->score, 2000);
}

TEST_F(RunEndTest, ALostRunIsReportedOnceWithItsRing) {
  const AnalyticsEvents events;
  Base& tower = *Base::Instance();
  tower.platforms.resize(21, tower.platforms.back());
  Ball().currentPlatformId = 7;
  Ball().LevelFinishTracking(false);
  const std::string told = events.SoFar();
  EXPECT_THAT(told, HasSubstr(R"("completion":"35","platformscount":"21")"));
  EXPECT_THAT(told, HasSubstr(R"("platformindex":"8")"));
  Ball().LevelFinishTracking(false);
  EXPECT_EQ(events.SoFar(), told);
}

TEST_F(RunEndTest, ALostMissionIsReportedAfterAnUnwatchedVideo) {
  const AnalyticsEvents events;
  LevelManager::Instance()->levelType = LevelType::MISSION;
  Ball().Fail(false);
  ReviveManager::Instance()->TriggerRevive(false);
  EXPECT_THAT(events.SoFar(), HasSubstr(R"("status":false)"));
}

struct HalfFullCountry : WorldMapLink {
  std::optional<PlayedCountry> CountryOfLevel() const override { return PlayedCountry{"EU", "Malta", 0.5f}; }
};

TEST_F(RunEndTest, TheLevelReportHasTheProgressOfTheCountry) {
  const ConfigOverride config(VortelWorldMapConfig{.IsWorldMapEnabled = true, .worldMapUnlockLevel = 2});
  const auto report = [](int reached, int ring, bool win) {
    const AnalyticsEvents events;
    Preferences::Set(Keys::VORTEL_CURRENT_MAX_LEVEL, reached);
    Scenes::Load("MainScene");
    Run(0.1);
    Scenes::Active().AddObject("Country").Add<HalfFullCountry>();
    GameManager::Instance()->OnPlayClicked();
    Base::Instance()->platforms.resize(21, Base::Instance()->platforms.back());
    Ball().currentPlatformId = ring;
    Ball().LevelFinishTracking(win);
    const std::string told = events.SoFar();
    const std::size_t from = told.find("\"continentid\"");
    return told.substr(from, told.find(",\"coin_earned\"") - from);
  };
  const std::string malta = R"("continentid":"EU","map_name":"Malta",)";
  EXPECT_EQ(report(2, 0, false), malta + R"("paint_earned":1.0,"map_size":"0.51")");
  EXPECT_EQ(report(2, 10, false), malta + R"("paint_earned":4.0,"map_size":"0.54")");
  EXPECT_EQ(report(2, 10, true), malta + R"("paint_earned":19.0,"map_size":"0.69")");
  EXPECT_EQ(report(1, 10, true), R"("continentid":"","map_name":"","paint_earned":0.0,"map_size":0)");
}

TEST_F(RunEndTest, MissionsCountOnlyThePointsOfTheRun) {
  std::vector<int> counted;
  SingularMissionsManager::Reported.Add(&Ball(), [&](std::string_view what, int count) {
    if (what == "SCORE_POINTS") counted.push_back(count);
  });
  ASSERT_EQ(Phase(), GamePhase::GAME);
  for (const std::int64_t score : {7LL, 5'000'000'000LL, 3LL}) mc::SetScore(score);
  FSMManager::Instance()->ChangePhase(GamePhase::BONUSEND, false);
  mc::SetScore(40);
  EXPECT_THAT(counted, ElementsAre(7, std::numeric_limits<int>::max(), 0));
  EXPECT_EQ(mc::Score(), 40);
  PlayerScoreSystem::SetTotal(0);
}

TEST_F(RunEndTest, TheFirstLevelsReportHowFarThePlayerGets) {
  const AnalyticsEvents events;
  const ConfigOverride often(FTUEvents{.EventEachPlatform = 2});
  AutoPlayer::Instance()->autoPlayActive = true;
  RunUntil(20, [] { return Ball().currentPlatformId > 4; });
  const Ref<FTUEManager> reporter = First<FTUEManager>();
  reporter->SetEnabled(false);
  reporter->SetEnabled(true);
  const std::string told = events.SoFar();
  EXPECT_THAT(told, HasSubstr(R"("LevelLoaded:1")"));
  EXPECT_THAT(told, HasSubstr(R"("LevelProgress:1:1")"));
  EXPECT_THAT(told, HasSubstr(R"("LevelProgress:1:2")"));
}

}  // namespace
}  // namespace game
