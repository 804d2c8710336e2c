// The progress by a won level, the display of the climb, and the effects of a promotion.
#include <array>

#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/Config.h"
#include "game/common/config/LeagueConfigs.h"
#include "game/common/config/RaceConfigs.h"
#include "game/home/leaderboard/DynamicLeaderboardController.h"
#include "game/home/leaderboard/DynamicLeaderboardScreen.h"
#include "game/home/leaderboard/LeaderboardDrum.h"
#include "game/home/leaderboard/LeaderboardPlayerListItemView.h"
#include "game/home/leaderboard/SuccessView.h"
#include "game/home/leagues/LeagueInfoPanel.h"
#include "game/home/leagues/LeagueLeaderboardView.h"
#include "game/home/leagues/LeagueRewardPanel.h"
#include "game/home/leagues/LeagueTab.h"
#include "game/home/leagues/LeaguesManager.h"
#include "game/home/leagues/ParallaxUIController.h"
#include "game/home/leagues/RankUpPanel.h"
#include "game/home/mapchests/TrophyChest.h"
#include "game/home/races/RaceModeManager.h"
#include "game/home/races/RaceModePopupStart.h"
#include "game/parts/namesandphotos/PlayerProfileData.h"
#include "game/parts/popups/BoundPopupView.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/parts/widgets/Confetti.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/ballskins/SkinRewardButtonsTypeSwitch.h"
#include "game/run/finish/NewWinPanel.h"
#include "game/run/flow/GameManager.h"
#include "game/run/navbarandclouds/NavBarCanvasSwitcher.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "game/save/CurrencyManager.h"
#include "game/save/sections/LeagueData.h"
#include "tests/game/parts/popups/PopupTest.h"

namespace game {
namespace {

constexpr const char *league = "Morvik_Leagues_CurrentLeague", *rank = "Morvik_Leagues_CurrentRank";

class LeaguesTest : public KitTest {
 protected:
  LeaguesTest() { LeaguesManager::SessionNumberOne = false; }

  void Start(int ranks) {
    GameObject& managers = AddObject("Managers");
    leagues_ = managers.Add<LeaguesManager>();
    leagues_->leagues = &ladder_;
    for (League& one : ladder_) {
      one.leaderboardSettings.scrollRanksMinMax = {ranks, ranks};
      one.leaderboardSettings.rankStartPosition = 100;
    }
    board_ = managers.Add<DynamicLeaderboardController>();
    board_->Next.Add(board_.Get(), [this] { ++ends_; });  // immediately, since no screen shows the climb
    Run(0.1);
  }
  void Win(std::int64_t score = 10) {
    board_->CountLevel(score);
    board_->ShowDynamicLeaderboard();
  }

  std::vector<League> ladder_ = std::vector<League>(3);
  Ref<LeaguesManager> leagues_;
  Ref<DynamicLeaderboardController> board_;
  int ends_ = 0;
};

TEST_F(LeaguesTest, EachWinAddsRanksAndScore) {
  Start(11);
  Win(3'000'000'000);
  Win(5);
  EXPECT_EQ(leagues_->GetCurrentRank(), 80);
  EXPECT_EQ(DynamicLeaderboardController::GetCurrentScore(), 3'000'000'005);
  EXPECT_EQ(ends_, 2);
  EXPECT_FALSE(LeaguesManager::IsChestWaiting());
}

TEST_F(LeaguesTest, TestersCanSetTheRanksPerWin) {
  Start(11);
  Preferences::Set("Morvik_Debug_LeagueRankIncrease", 25);
  Win();
  EXPECT_EQ(leagues_->GetCurrentRank(), 75);
  Preferences::Set("Morvik_Debug_LeagueRankIncrease", 2'000'000'000);
  Win();
  EXPECT_EQ(leagues_->GetCurrentLeagueIndex(), 1);
  Preferences::Set("Morvik_Debug_LeagueRankIncrease", 0);
  Win();
  EXPECT_EQ(leagues_->GetCurrentRank(), 90);
}

TEST_F(LeaguesTest, TheFirstTwoRanksArePromoted) {
  const struct {
    int from, league;
  } cases[] = {{13, 0}, {12, 1}, {11, 1}, {4, 1}, {1, 1}};
  Start(11);
  for (const auto& [from, reached] : cases) {
    SCOPED_TRACE(from);
    Preferences::Set(league, 0);
    Preferences::Set(rank, from);
    LeaguesManager::TakeChest();
    Win();
    EXPECT_EQ(leagues_->GetCurrentLeagueIndex(), reached);
    EXPECT_EQ(leagues_->GetCurrentRank(), reached == 1 ? 100 : 3);
    EXPECT_EQ(LeaguesManager::IsChestWaiting(), reached == 1);
  }
}

TEST_F(LeaguesTest, AClimbIsShownOnlyIfItHasNews) {
  Start(11);
  DynamicLeaderboardSettingsModel& pace = ladder_[0].leaderboardSettings;
  pace.lastPlaces = 10;
  pace.lastRanksMinMax = {3, 3};
  pace.roundPlaces = 50;
  board_->offersVideoNearTop = true;
  const struct {
    int from, to;
    bool hasNews, hasVideo;
  } cases[] = {{180, 170, false, false}, {160, 150, true, false}, {150, 140, false, false},
               {15, 10, true, true},     {10, 8, true, true},     {3, 100, true, false}};
  Win();
  EXPECT_TRUE(board_->IsDue()) << "the player's first climb";
  for (const auto& [from, to, hasNews, hasVideo] : cases) {
    SCOPED_TRACE(from);
    Preferences::Set(rank, from);
    Win();
    EXPECT_EQ(leagues_->GetCurrentRank(), to);
    EXPECT_EQ(board_->IsDue(), hasNews);
    EXPECT_EQ(board_->HasOnlyVideo(), hasVideo);
  }
}

TEST_F(LeaguesTest, RankOneOfTheTopLeagueIsKeptUntilTheNextStart) {
  Start(11);
  Preferences::Set(league, 2);
  Preferences::Set(rank, 5);
  Win();
  EXPECT_TRUE(LeaguesManager::IsLeaguesMaxed());
  EXPECT_FALSE(LeaguesManager::HasChestOnlyCoins());
  LeaguesManager::TakeChest();
  Win();
  EXPECT_EQ(leagues_->GetCurrentRank(), 1);
  EXPECT_FALSE(LeaguesManager::IsChestWaiting());

  leagues_->Object().Destroy();
  LeaguesManager::SessionNumberOne = false;
  Start(11);
  EXPECT_EQ(leagues_->GetCurrentRank(), 100);
  Preferences::Set(rank, 5);
  Win();
  EXPECT_TRUE(LeaguesManager::HasChestOnlyCoins());
}

TEST_F(LeaguesTest, ARemovedLeagueDoesNotHoldThePlayerBack) {
  ladder_.resize(2);  // the player was in the third league
  Start(11);
  Preferences::Set(league, 2);
  Preferences::Set(rank, 10);
  Win();
  EXPECT_TRUE(LeaguesManager::IsLeaguesMaxed());
  leagues_->Object().Destroy();
  LeaguesManager::SessionNumberOne = false;
  ladder_.resize(4);
  Start(11);
  EXPECT_EQ(leagues_->GetCurrentLeagueIndex(), 3);
  EXPECT_EQ(leagues_->GetCurrentRank(), 100);
  EXPECT_FALSE(LeaguesManager::IsLeaguesMaxed()) << "the chest of the new league must have a ball";
}

TEST_F(LeaguesTest, AnUnopenedChestFollowsThePlayerToAnotherPhone) {
  Start(11);
  Preferences::Set(league, 2);
  for (const bool isFirstTime : {true, false}) {
    leagues_->LeagueRankUp();
    LeagueData save;
    save.ImportFromPlayerPrefs();
    save.WriteToPlayerPrefs();
    EXPECT_TRUE(LeaguesManager::IsChestWaiting());
    EXPECT_EQ(LeaguesManager::HasChestOnlyCoins(), !isFirstTime);
    Preferences::DeleteAll();  // as on a new phone
    save.WriteToPlayerPrefs();
    EXPECT_EQ(LeaguesManager::IsChestWaiting(), isFirstTime) << "a chest that has only coins must stay on its phone";
  }
}

static LeagueRewardPanel& AddChest(Rect& screen) {
  LeagueRewardPanel& panel = screen.Object().Add<LeagueRewardPanel>();
  panel.league = screen.Object().Add<LeagueLeaderboardView>();
  panel.chest = screen.Object().Add<TrophyChest>();
  panel.chest->chestObject = screen.AddChild<Picture>("Chest", Layout::Fill());
  panel.prize = screen.AddPanel("Prize", Layout::Fill());
  panel.ball = screen.AddPanel("Ball", Layout::Fill()).Object();
  panel.coinPanel = panel.title = screen.AddChild<Label>("Coins", Layout::Fill());
  panel.claimButton = panel.closeArea = screen.AddChild<Button>("Claim", Layout::Fill());
  panel.nextEquipButtons = screen.AddPanel("Ways", Layout::Fill()).Object().Add<SkinRewardButtonsTypeSwitch>();
  return panel;
}

static RankUpPanel& AddRankUp(Rect& screen) {
  RankUpPanel& panel = screen.Object().Add<RankUpPanel>();
  panel.league = screen.Object().Add<LeagueLeaderboardView>();
  panel.league->trophy = screen.AddChild<Picture>("Medal", Layout::Fill());
  panel.league->leagueName = panel.RankUpText = screen.AddChild<Label>("Name", Layout::Fill());
  panel.ParticlesFx = screen.AddChild<Confetti>("Confetti", Layout::Fill());
  panel.NextButton = screen.AddChild<Button>("Next", Layout::Fill());
  return panel;
}

static DynamicLeaderboardScreen& AddClimb(Rect& canvas) {
  Rect& area = canvas.AddPanel("Climb", Layout::Fill());
  area.Object().SetActive(false);
  DynamicLeaderboardScreen& screen = area.Object().Add<DynamicLeaderboardScreen>();
  screen.content = area.AddChild<LeaderboardDrum>("Rows", Layout::Fill());
  LeaderboardPlayerListItemView& row = area.AddChild<LeaderboardPlayerListItemView>("Player", Layout::Fill());
  for (Ref<Label>* text : {&screen.plusScoreText, &row.rankText, &row.playerText, &row.scoreText, &row.placesText}) {
    *text = area.AddChild<Label>("Text", Layout::Fill());
  }
  row.places = row.placesText->Object();
  screen.content->playerItem = area;
  screen.playerListItem = row;
  screen.skipButton = area.AddChild<Button>("Skip", Layout::Fill());
  screen.multiplierButton = area.AddChild<Button>("Video", Layout::Fill());
  screen.noThanksButton = area.AddChild<Button>("Go on", Layout::Fill());
  screen.toMapButton = area.AddChild<Button>("To the map", Layout::Fill());
  screen.toTowerButton = area.AddChild<Button>("To the base", Layout::Fill());
  screen.confettiParticles = area.AddChild<Confetti>("Confetti", Layout::Fill());
  row.backgroundImage = area.AddChild<Drawing>("Ground", Layout::Fill());
  area.Object().SetActive(true);
  return screen;
}

TEST_F(LeaguesTest, AChestShownAgainWhileItOpensPaysOnce) {
  Start(11);
  leagues_->LeagueRankUp();
  LeagueRewardPanel& panel = AddChest(AddObject("Canvas").Add<Canvas>().Area());
  ladder_[0].chestRewardData.rewardAmount = 50;
  const int before = CurrencyManager::GetCurrency();
  for (int i = 0; i < 2; ++i) {
    panel.UpdateLeaguesRewardPanel(ladder_[0], true);
    panel.Claim();
    Run(1);
  }
  EXPECT_TRUE(LeaguesManager::IsChestWaiting());
  Clock::SetTimeScale(0);  // opens also while the game is paused
  Run(3);
  Clock::SetTimeScale(1);
  EXPECT_EQ(CurrencyManager::GetCurrency() - before, 50);
  EXPECT_FALSE(LeaguesManager::IsChestWaiting());
}

TEST_F(LeaguesTest, AChestUnlocksItsBallWhileTheGameIsPaused) {
  AddObject("Catalogue").Add<SkinDatabase>().loadAssets = [] {
    SkinDatabase::Assets all;
    all.push_back(std::make_unique<RVSkinData>());
    all.back()->m_SkinType = ESkinType::RV;
    all.back()->m_ID = 23;
    return all;
  };
  Run(0.1);
  LeagueRewardPanel& panel = AddChest(AddObject("Canvas").Add<Canvas>().Area());  // does not show which ball
  panel.Object().SetActive(false);
  panel.UpdateLeaguesRewardPanel(ladder_[0], false);
  Clock::SetTimeScale(0);
  panel.Claim();
  Run(4);
  Clock::SetTimeScale(1);
  EXPECT_TRUE(SkinDatabase::Instance()->IsUnlocked(23));
  EXPECT_TRUE(panel.nextEquipButtons->Object().IsActive());
  panel.CloseRewardPanel();
  EXPECT_FALSE(panel.Object().IsActive());
}

TEST_F(LeaguesTest, APromotionWithOnlyANextButtonCanBeLeft) {
  GameObject& object = AddObject("Panel");
  RankUpPanel& panel = object.Add<RankUpPanel>();
  panel.league = object.Add<LeagueLeaderboardView>();
  panel.NextButton = AddObject("Next").Add<Button>();
  object.SetActive(false);
  ladder_[1].bottomColor = "#405060";
  panel.Show(League(ladder_[0]), League(ladder_[1]));  // without a LeaguesManager
  EXPECT_FALSE(panel.NextButton->Object().IsActive());
  Run(4);
  EXPECT_TRUE(panel.NextButton->Object().IsActive());
  EXPECT_EQ(panel.league->bottomColor, Color::Hex("#405060"));
}

TEST_F(LeaguesTest, ActivatingThePromotionPanelShowsThePlayersLeague) {
  Start(11);
  Preferences::Set(league, 1);
  for (std::size_t i = 0; i < ladder_.size(); ++i) ladder_[i].bottomColor = "#00000" + std::to_string(i + 1);
  Rect& canvas = AddObject("Canvas").Add<Canvas>().Area();
  Rect& area = canvas.AddPanel("Panel", Layout::Fill());
  area.Object().SetActive(false);
  RankUpPanel& panel = AddRankUp(area);
  area.Object().SetActive(true);
  EXPECT_EQ(panel.league->bottomColor, Color::Hex("#000001"));
  Run(4);
  EXPECT_EQ(panel.league->bottomColor, Color::Hex("#000002"));
  EXPECT_TRUE(panel.NextButton->Object().IsActive());
}

TEST_F(LeaguesTest, APromotionUsesTheLeaguesOwnSkyColour) {
  GameObject& object = AddObject("Panel");
  RankUpPanel& panel = object.Add<RankUpPanel>();
  panel.league = object.Add<LeagueLeaderboardView>();
  panel.NextButton = object.Add<Button>();
  panel.RankUpText = AddObject("Title").Add<Label>();
  ladder_[1].secondaryColor = "#203040";
  ladder_[1].bottomColor = "#405060";
  ladder_[1].parallaxData.screenBgColor = "#102030";
  panel.ShowRankUpPanel(ladder_[1]);
  EXPECT_EQ(panel.league->bottomColor, Color::Hex("#102030"));
  EXPECT_EQ(panel.RankUpText->Color(), Color::Hex("#203040"));
  ladder_[1].parallaxData = {};
  panel.ShowRankUpPanel(ladder_[1]);
  EXPECT_EQ(panel.league->bottomColor, Color::Hex("#405060"));
}

TEST_F(LeaguesTest, LeagueArtworkKeepsNothingOfThePreviousLeague) {
  ParallaxUIController& artwork = AddObject("Artwork").Add<ParallaxUIController>();
  const Picture &frame = *(artwork.frameImage = AddObject("Frame").Add<Picture>()),
                &title = *(artwork.titleImage = AddObject("Title").Add<Picture>());
  artwork.frameImage->SetColor(Color::Hex("#506070"));
  artwork.titleImage->Object().SetActive(false);
  ParallaxUIData own;
  own.titleSprite = "icons/star";
  own.frameColor = "#102030";
  artwork.SetUp(own);
  EXPECT_EQ(frame.Color(), Color::Hex("#102030"));
  EXPECT_TRUE(title.Object().IsActive());
  artwork.SetUp({});
  EXPECT_EQ(frame.Color(), Color::Hex("#506070"));
  EXPECT_FALSE(title.Object().IsActive());
}

TEST_F(LeaguesTest, APromotionClosedFromOutsideLeadsNowhereAndHidesItsArtwork) {
  Start(11);
  Rect& canvas = AddObject("Canvas").Add<Canvas>().Area();
  RankUpPanel& panel = AddRankUp(canvas.AddPanel("Panel", Layout::Fill()));
  panel.league->trophy = nullptr;  // the artwork shows the medal
  panel.parallaxUIController = AddObject("Artwork").Add<ParallaxUIController>();
  board_->leaguesDynamicLeaderboardScreen = AddClimb(canvas);
  SuccessView& win = AddObject("Win").Add<SuccessView>();
  board_->LevelWon();
  win.Show();
  panel.Show(ladder_[1], ladder_[2]);
  Run(4);
  ASSERT_TRUE(panel.NextButton->Object().IsActive());
  panel.OnNextClicked();
  panel.Object().SetActive(false);
  Run(1);
  EXPECT_TRUE(win.IsAtLeaderboard());
  EXPECT_FALSE(panel.parallaxUIController->Object().IsActive());

  panel.Object().SetActive(true);
  panel.Show(ladder_[1], ladder_[2]);
  EXPECT_TRUE(panel.parallaxUIController->Object().IsActive());
  panel.Object().SetActive(false);  // closed before a tap
  Run(1);
  EXPECT_FALSE(panel.parallaxUIController->Object().IsActive());
}

TEST_F(LeaguesTest, ALeagueColoursEitherItsNameOrTheOutline) {
  LeagueLeaderboardView& view = AddObject("League").Add<LeagueLeaderboardView>();
  view.leagueName = AddObject("Name").Add<Label>();
  const Color dark = Color::Hex(ladder_[0].secondaryColor = "#102030");
  view.colorsName = false;
  view.SetUpView(ladder_[0]);
  EXPECT_EQ(view.leagueName->Color(), Color::White);
  EXPECT_EQ(view.leagueName->Style().outlineColor, dark);
  view.colorsName = true;
  view.SetUpView(ladder_[0]);
  EXPECT_EQ(view.leagueName->Color(), dark);
  EXPECT_NE(view.leagueName->Style().outlineColor, dark);
}

static LeagueInfoPanel& AddLadder(Rect& screen, const std::vector<League>& ladder) {
  LeagueInfoPanel& info = screen.Object().Add<LeagueInfoPanel>();
  info.sky = screen.Object().Add<LeagueLeaderboardView>();
  info.closeButton = screen.AddChild<Button>("Close", Layout::Fill());
  info.playersPercentageText = screen.AddChild<Label>("Players", Layout::Fill());
  info.avatar = screen.AddChild<Picture>("Face", Layout::Fill());
  info.highlightMask = info.avatarIndicator = screen.AddPanel("Here", Layout::Fill());
  Rect& banner = screen.AddPanel("Banner", Layout::Center({100, 100}, {30, 0}));
  for (std::size_t i = 0; i < ladder.size(); ++i) {
    Rect& area = screen.AddPanel("Slot", Layout::Center({100, 100}, {0, 100.0f * static_cast<float>(i)}));
    LeagueInfoSlot& slot = info.slots.emplace_back();
    slot.area = area;
    area.Place().SetScale(2);
    slot.leagueName = slot.playersPercentage = area.AddChild<Label>("Name", Layout::Fill());
    slot.trophy = slot.chest = area.AddChild<Picture>("Chest", Layout::Fill());
    slot.raysGroup = area.AddPanel("Rays", Layout::Fill()).Object();
    slot.highlightBanner = banner;
  }
  return info;
}

TEST_F(LeaguesTest, TheLadderHighlightsThePlayersLeague) {
  Start(11);
  Preferences::Set(league, 1);
  LeagueInfoPanel& info = AddLadder(AddObject("Canvas").Add<Canvas>().Area(), ladder_);
  info.sky = nullptr;  // without a sky
  info.closeButton = nullptr;
  info.avatar = nullptr;
  info.Show(*leagues_);
  Run(1);
  for (std::size_t i = 0; i < ladder_.size(); ++i) {
    EXPECT_EQ(info.slots[i].raysGroup->IsActive(), i == 1);
    EXPECT_NEAR(info.slots[i].area->Place().Scale().x, i == 1 ? 2.2f : 2, 0.001f);
  }
  EXPECT_EQ(info.avatarIndicator->Position().y, 100);
  EXPECT_EQ(info.slots[0].highlightBanner->Position(), (Vec2{30, 100}));
}

TEST_F(LeaguesTest, AfterAPromotionTheLadderChangesThePlayersPercentage) {
  Start(11);
  Preferences::Set(league, 1);
  ladder_[0].usersPercentage = 90;
  ladder_[1].usersPercentage = 80;
  LeagueInfoPanel& info = AddLadder(AddObject("Canvas").Add<Canvas>().Area(), ladder_);
  const Label& share = *info.playersPercentageText;
  info.ShowRankUp(*leagues_);
  Run(1.5);
  EXPECT_EQ(info.avatarIndicator->Position().y, 100);
  EXPECT_EQ(share.Text(), leagues_->GetPlayersPercentage(0, true));
  EXPECT_GT(share.Place().Scale().x, 1.5f);
  Run(0.7);
  EXPECT_EQ(share.Text(), leagues_->GetPlayersPercentage(1, true));
  EXPECT_NEAR(share.Place().Scale().x, 1, 0.001f);

  for (int twice = 0; twice < 2; ++twice) {
    info.ShowRankUp(*leagues_);
    Run(1.5);
  }
  info.Show(*leagues_);  // during the animation
  EXPECT_EQ(share.Text(), leagues_->GetPlayersPercentage(1, true));
  EXPECT_NEAR(share.Place().Scale().x, 1, 0.001f);
}

TEST_F(LeaguesTest, InASceneWithoutPopupsTheRaceOfferMakesRoomForTheLadder) {
  const ConfigOverride fromTheFirstLevelOn(KWZRaceModeRemoteConfig{.RaceModeAskStart = 1});
  Start(11);
  Rect& screen = AddObject("Canvas").Add<Canvas>().Area().AddPanel("Ladder", Layout::Fill());
  LeagueTab& tab = leagues_->Object().Add<LeagueTab>();
  tab.infoTab = AddLadder(screen, ladder_);
  screen.Object().SetActive(false);
  RaceModeManager& race = leagues_->Object().Add<RaceModeManager>();
  race.raceStartPopup = AddObject("Offer").Add<RaceModePopupStart>();
  Run(0.1);
  ASSERT_TRUE(race.GetPopupStatus());
  tab.OpenLeagueTab();
  EXPECT_FALSE(race.GetPopupStatus());
  tab.CloseLeagueTab();
  EXPECT_TRUE(race.GetPopupStatus());
}

TEST_F(LeaguesTest, APromotionIsShownInASceneWithoutPopups) {
  Start(11);
  Rect& canvas = AddObject("Canvas").Add<Canvas>().Area();
  const auto add = [&canvas](auto build) -> auto& {
    Rect& screen = canvas.AddPanel("Panel", Layout::Fill());
    auto& panel = build(screen);
    screen.Object().SetActive(false);
    return panel;
  };
  LeagueTab& tab = leagues_->Object().Add<LeagueTab>();
  const LeagueRewardPanel& chest = *(leagues_->leagueRewardPanel = add(AddChest));
  RankUpPanel& rankUp = *(leagues_->rankUpPanel = add(AddRankUp));
  const LeagueInfoPanel& info =
      *(tab.infoTab = add([this](Rect& screen) -> auto& { return AddLadder(screen, ladder_); }));
  Run(0.1);
  const auto open = [&] {
    return std::array{chest.Object().IsActive(), rankUp.Object().IsActive(), info.Object().IsActive()};
  };
  leagues_->LeagueRankUp();
  leagues_->ShowRewardPanel();
  EXPECT_EQ(open(), (std::array{true, false, false}));
  leagues_->leagueRewardPanel->CloseRewardPanel();
  EXPECT_EQ(open(), (std::array{false, true, false}));
  leagues_->ToggleLeaguesInfoPanel(true);
  EXPECT_EQ(open(), (std::array{false, false, true}));
  leagues_->ToggleLeaguesInfoPanel(false);
  leagues_->ToggleRankUpPanel(true);
  Run(4);
  rankUp.OnNextClicked();
  Run(1);
  EXPECT_EQ(open(), (std::array{false, false, true})) << "the first promotion must lead to the ladder";
  Run(3);
  EXPECT_EQ(open(), (std::array{false, false, false}));

  SuccessView& win = AddObject("Win").Add<SuccessView>();  // also from a win panel
  leagues_->rankUpPanel->Object().SetActive(true);
  board_->leaguesDynamicLeaderboardScreen = AddClimb(canvas);
  board_->LevelWon();
  win.Show();
  leagues_->ToggleRankUpPanel(false);
  EXPECT_EQ(open(), (std::array{false, false, true}));
  EXPECT_TRUE(win.IsAtLeaderboard());
  Run(3);
  EXPECT_EQ(open(), (std::array{false, false, false}));
  EXPECT_FALSE(win.IsAtLeaderboard());
}

TEST_F(LeaguesTest, AChestLeadsToNoPromotionWhenTheLeaderboardIsDisabled) {
  Start(11);
  Rect& canvas = AddObject("Canvas").Add<Canvas>().Area();
  Rect &first = canvas.AddPanel("Chest", Layout::Fill()), &second = canvas.AddPanel("New league", Layout::Fill());
  leagues_->leagueRewardPanel = AddChest(first);
  leagues_->rankUpPanel = AddRankUp(second);
  second.Object().SetActive(false);
  leagues_->LeagueRankUp();
  const ConfigOverride off(WorldLeaderboardConfig{.IsEnabled = false});
  leagues_->ShowRewardPanel();
  EXPECT_TRUE(first.Object().IsActive());
  leagues_->leagueRewardPanel->CloseRewardPanel();
  EXPECT_FALSE(first.Object().IsActive());
  EXPECT_FALSE(second.Object().IsActive());
}

TEST_F(LeaguesTest, AChestWithoutAPromotionBelongsToThePreviousLeague) {
  Start(11);
  for (League& one : ladder_) one.chestRewardData.rewardAmount = 10 + static_cast<int>(&one - ladder_.data());
  LeagueRewardPanel& panel = *(leagues_->leagueRewardPanel = AddChest(AddObject("Canvas").Add<Canvas>().Area()));
  Preferences::Set(league, 2);
  const int before = CurrencyManager::GetCurrency();
  leagues_->ShowRewardPanel();
  panel.Claim();
  Run(5);
  EXPECT_EQ(CurrencyManager::GetCurrency() - before, 11);
}

TEST_F(LeaguesTest, DamagedPreferencesGiveAValidLeague) {
  Start(11);
  for (const int stored : {-7, 99}) {
    Preferences::Set(league, stored);
    Preferences::Set(rank, stored);
    Win();
    EXPECT_GE(leagues_->GetCurrentRank(), 1);
  }
}

TEST_F(PopupTest, ALevelCountsOnceWhenItsClimbIsRequestedTwice) {
  constexpr const char* id = DynamicLeaderboardController::popup;
  Templates().Add("Test climb", [](GameObject& popup) {
    popup.Add<BoundPopupView>();
    AddClimb(popup.Add<Rect>());
  });
  AddManager({.popups = {{.id = id, .resourcesPath = "Test climb"}}});
  GameObject& scene = AddObject("Leagues");
  scene.Add<LeaguesManager>();
  DynamicLeaderboardController& board = scene.Add<DynamicLeaderboardController>();
  scene.Add<ScenePopupBindings>().Bind(id, board, &DynamicLeaderboardController::leaguesDynamicLeaderboardScreen);
  for (const int total : {10, 20}) {
    board.ShowDynamicLeaderboard(10);
    board.ShowDynamicLeaderboard(10);
    board.Play();
    Run(0.1);
    EXPECT_EQ(DynamicLeaderboardController::GetCurrentScore(), total);
    EXPECT_TRUE(board.Play().IsPlaying());
    board.Hide();
    Run(0.1);
  }
}

TEST_F(PopupTest, ALeaguePageClosedBeforeItsTurnDoesNotOpen) {
  constexpr const char *page = LeagueTab::popup, *promotion = "league-rank-up";
  AddManager({.popups = {Row(promotion), Row(page)}});
  GameObject& scene = AddObject("Leagues");
  ScenePopupBindings& popups = scene.Add<ScenePopupBindings>();
  popups.Add(page);
  popups.Add(promotion);
  scene.Add<LeaguesManager>();
  LeagueTab& tab = scene.Add<LeagueTab>();
  ScenePopupBindings::Show(tab, promotion);
  Run(0.1);

  tab.OpenLeagueTab();  // queued behind the other popup
  EXPECT_TRUE(ScenePopupBindings::IsShowing(tab, page));
  tab.CloseLeagueTab();
  Run(0.1);
  EXPECT_FALSE(ScenePopupBindings::IsShowing(tab, page));
  EXPECT_TRUE(ScenePopupBindings::IsShowing(tab, promotion));

  tab.AutoOpenInfo();
  tab.CloseLeagueTab();
  Run(0.1);
  EXPECT_FALSE(ScenePopupBindings::IsShowing(tab, promotion))
      << "closing the tab must also close the promotion, so that the game continues";
}

TEST_F(PopupTest, TheRaceOfferMakesRoomForTheLeaguePage) {
  const ConfigOverride fromTheFirstLevelOn(KWZRaceModeRemoteConfig{.RaceModeAskStart = 1});
  AddManager({.popups = {Row(RaceHost::startPopup), Row(LeagueTab::popup)}});
  GameObject& scene = AddObject("Leagues");
  ScenePopupBindings& popups = scene.Add<ScenePopupBindings>();
  popups.Add(RaceHost::startPopup);
  popups.Add(LeagueTab::popup);
  scene.Add<LeaguesManager>();
  LeagueTab& tab = scene.Add<LeagueTab>();
  const RaceModeManager& race = scene.Add<RaceModeManager>();
  Run(0.1);
  for (int twice = 0; twice < 2; ++twice) {
    ASSERT_TRUE(race.GetPopupStatus());
    tab.OpenLeagueTab();
    tab.OpenLeagueTab();
    Run(0.1);
    EXPECT_FALSE(race.GetPopupStatus());
    EXPECT_EQ(manager->Top(), ScenePopupBindings::HandleFor(tab, LeagueTab::popup));
    tab.CloseLeagueTab();
    Run(0.1);
  }
  EXPECT_TRUE(race.GetPopupStatus());
}

TEST_F(PopupTest, TheNavigationBarWorksAgainAfterALeaguePageReplacedARaceOffer) {
  const ConfigOverride fromTheFirstLevelOn(KWZRaceModeRemoteConfig{.RaceModeAskStart = 1});
  AddManager({.popups = {Row(LeagueTab::popup)}});
  GameObject& navigation = AddObject("Navigation bar");
  navigation.SetActive(false);
  NavBarCanvasSwitcher& switcher = navigation.Add<NavBarCanvasSwitcher>();
  Group& bar = navigation.Add<Canvas>().Area().AddChild<Group>("Bar", Layout::Fill());
  switcher.Active().navBarCanvas = bar;
  navigation.Add<NavBarManager>().canvasSwitcher = switcher;
  navigation.SetActive(true);
  GameObject& scene = AddObject("Leagues");
  scene.Add<ScenePopupBindings>().Add(LeagueTab::popup);
  scene.Add<LeaguesManager>();
  LeagueTab& tab = scene.Add<LeagueTab>();
  RaceModeManager& race = scene.Add<RaceModeManager>();
  GameObject& offer = AddObject("Offer");  // placed in the scene
  offer.SetActive(false);
  race.raceStartPopup = offer.Add<RaceModePopupStart>();
  Run(0.1);
  ASSERT_TRUE(offer.IsActive());
  tab.OpenLeagueTab();
  Run(0.1);
  EXPECT_FALSE(offer.IsActive());
  tab.CloseLeagueTab();
  Run(0.1);
  EXPECT_TRUE(offer.IsActive());
  race.CloseStartPopup();
  EXPECT_TRUE(bar.IsInteractable());
}

TEST_F(LeaguesTest, TheLeaderboardWorksWithoutLeagues) {
  const ConfigOverride off(KWZLeagueConfig{.Enabled = false});
  const ConfigOverride start(WorldLeaderboardConfig{.StartingRank = 9000});
  Start(11);
  board_->settings.scrollRanksMinMax = {101, 101};
  Preferences::Set(rank, 50);
  for (const int reached : {8900, 8800}) {
    Win();
    EXPECT_EQ(board_->GetCurrentRank(), reached);
  }
  board_->SetCurrentRank(20);
  Win();
  EXPECT_EQ(board_->GetCurrentRank(), 1);
  EXPECT_EQ(Preferences::GetInt(rank), 50);  // the rank of the league is unchanged
  EXPECT_FALSE(LeaguesManager::IsChestWaiting());
  board_->Object().Destroy();
  Start(11);
  EXPECT_EQ(board_->GetCurrentRank(), 1500);
}

TEST_F(LeaguesTest, AClimbWithoutLeaguesDoesNotChangeTheLeagueRank) {
  DynamicLeaderboardController& board = AddObject("Board").Add<DynamicLeaderboardController>();
  board.settings.scrollRanksMinMax = {11, 11};
  Preferences::Set(rank, 50);
  board.ShowDynamicLeaderboard(10);
  EXPECT_EQ(board.GetCurrentRank(), 14990);
  EXPECT_EQ(Preferences::GetInt(rank), 50);
}

TEST_F(LeaguesTest, AClimbWithoutTheWinScreenCallsBackAfterThePromotion) {
  Start(11);
  DynamicLeaderboardScreen& screen = AddClimb(AddObject("Canvas").Add<Canvas>().Area());
  screen.playerListItem->places = nullptr;  // optional
  board_->leaguesDynamicLeaderboardScreen = screen;
  Preferences::Set(rank, 12);
  board_->ShowDynamicLeaderboard(10);
  Run(3);
  EXPECT_EQ(screen.playerListItem->rankText->Text(), "#12");
  board_->Play();
  Run(3);
  EXPECT_EQ(ends_, 0);
  Run(2);
  EXPECT_EQ(screen.playerListItem->rankText->Text(), "#1");
  EXPECT_EQ(ends_, 1);
}

TEST_F(LeaguesTest, AClimbCanLeadToTheMapOrToTheSecondMode) {
  const GameManager& game = AddObject("Game").Add<GameManager>();
  const DynamicLeaderboardScreen& screen = AddClimb(AddObject("Canvas").Add<Canvas>().Area());
  const std::tuple<Ref<Button>, bool, bool> cases[] = {
      {screen.toTowerButton, true, true}, {screen.toMapButton, true, false}, {screen.noThanksButton, false, false}};
  for (const auto& [button, toMap, toTower] : cases) {
    button->Clicked.Raise();
    EXPECT_EQ(std::tie(game.isOpenMap, game.isOpenTower), std::tie(toMap, toTower));
  }
}

TEST_F(LeaguesTest, AClimbOverNoRanksMovesDownOneRank) {
  Start(0);
  Preferences::Set(rank, 50);
  Win();
  EXPECT_EQ(leagues_->GetCurrentRank(), 51);
}

TEST_F(LeaguesTest, AClimbEndsWhenItsScreenIsReleased) {
  PlayerProfileData::SetName("Ada");
  for (const bool hasLeagues : {true, false}) {
    const ConfigOverride leagues(KWZLeagueConfig{.Enabled = hasLeagues});
    Start(11);
    DynamicLeaderboardScreen& screen = AddClimb(AddObject("Canvas").Add<Canvas>().Area());
    board_->leaguesDynamicLeaderboardScreen = board_->dynamicLeaderboardScreen = screen;
    Win();
    EXPECT_EQ(screen.playerListItem->playerText->Text(), hasLeagues ? "Ada" : "You");
    screen.Finish.Raise();
    EXPECT_EQ(std::exchange(ends_, 0), 1);
    EXPECT_TRUE(board_->Play().IsPlaying());
    board_->ReleaseScreen(PopupCompletion::Closed);
    screen.Finish.Raise();
    EXPECT_EQ(ends_, 0);
    EXPECT_FALSE(board_->Play().IsPlaying());
    board_->Object().Destroy();
    Run(0.1);
  }
}

TEST_F(LeaguesTest, AClimbInTheSceneIsHiddenWhenThePlayerContinues) {
  const ConfigOverride leagues(KWZLeagueConfig{.Enabled = true});
  Start(11);
  DynamicLeaderboardScreen& screen = AddClimb(AddObject("Canvas").Add<Canvas>().Area());
  board_->leaguesDynamicLeaderboardScreen = screen;
  GameObject& around = AddObject("Around");
  board_->leaderboardUIGroup = around;
  SuccessView& win = AddObject("Win").Add<SuccessView>();
  for (const bool wantsVideo : {false, true}) {  // no video is loaded
    board_->LevelWon();
    win.Show();
    EXPECT_TRUE(win.IsAtLeaderboard());
    EXPECT_TRUE(screen.Object().IsActive() && around.IsActive());
    wantsVideo ? board_->OnMultiplierClick() : board_->OnNextClicked();
    EXPECT_FALSE(win.IsAtLeaderboard());
    EXPECT_FALSE(screen.Object().IsActive() || around.IsActive());
  }
}

TEST_F(LeaguesTest, AVideoDoublesOnlyTheClimbOfItsOwnLevel) {
  Start(11);
  Rect& canvas = AddObject("Canvas").Add<Canvas>().Area();
  DynamicLeaderboardScreen& screen = AddClimb(canvas);
  board_->leaguesDynamicLeaderboardScreen = screen;
  SuccessView& win = AddObject("Win").Add<SuccessView>();
  win.newWinPanel = canvas.AddPanel("Panel", Layout::Fill()).Object().Add<NewWinPanel>();
  for (const bool seesClimb : {false, true}) {
    board_->LevelWon();
    win.Show();
    if (seesClimb) win.newWinPanel->Next.Raise();
    win.Hide();
    EXPECT_FALSE(win.newWinPanel->isVisible());
    EXPECT_FALSE(win.IsAtLeaderboard());
  }
  EXPECT_FALSE(screen.Object().IsActive());
  board_->LevelWon();
  win.Show();
  win.newWinPanel->Next.Raise();
  EXPECT_EQ(leagues_->GetCurrentRank(), 70);
  board_->RvWatch.Raise(true);
  EXPECT_EQ(leagues_->GetCurrentRank(), 60);
}

TEST_F(LeaguesTest, ATapWhileTheScoreArrivesKeepsTheScoresSize) {
  DynamicLeaderboardScreen& screen = AddClimb(AddObject("Canvas").Add<Canvas>().Area());
  const LeaderboardPlayerListItemView& row = *screen.playerListItem;
  const DynamicLeaderboardSettingsModel settings;
  LeaderboardClimb climb;
  climb.settings = settings;
  climb.score = climb.totalScore = 10;
  screen.Show(climb);
  screen.Play();
  Run(1.1);
  EXPECT_NE(row.scoreText->Place().Scale().x, 1);
  screen.Skip();
  Run(0.5);
  EXPECT_EQ(row.scoreText->Place().Scale().x, 1);
}

TEST_F(LeaguesTest, StartingAClimbTwiceDoesNotRepeatIt) {
  DynamicLeaderboardScreen& screen = AddClimb(AddObject("Canvas").Add<Canvas>().Area());
  const DynamicLeaderboardSettingsModel settings;
  LeaderboardClimb climb;
  climb.settings = settings;
  climb.startPosition = 50;
  climb.ranks = 11;
  for (const float seconds : {0.3f, 2.0f, 4.0f}) {  // before, during and after the climb
    screen.Show(climb);
    screen.Play();
    Run(seconds);
    const std::string before = screen.playerListItem->rankText->Text();
    screen.Play();
    Run(1.5);
    EXPECT_LE(screen.playerListItem->rankText->Text(), before);
    Run(2);
    EXPECT_EQ(screen.playerListItem->rankText->Text(), "#40");
    EXPECT_FALSE(screen.skipButton->Object().IsActive());
  }
}

TEST_F(LeaguesTest, AClimbEndsAtItsRankWhileTheScreenIsHidden) {
  DynamicLeaderboardScreen& screen = AddClimb(AddObject("Canvas").Add<Canvas>().Area());
  int ends = 0;
  screen.Finish.Add([&ends] { ++ends; });
  const DynamicLeaderboardSettingsModel settings;
  LeaderboardClimb climb;
  climb.settings = settings;
  climb.startPosition = climb.ranks = 11;
  climb.promotes = true;
  for (const float seconds : {0.3f, 2.0f, 3.4f}) {  // before and during the climb, and before the chest
    screen.Show(climb);
    screen.Play();
    Run(seconds);
    screen.Object().SetActive(false);
    Run(0.1);
    screen.Object().SetActive(true);
    Run(4);
    EXPECT_EQ(screen.playerListItem->rankText->Text(), "#1");
    EXPECT_EQ(std::exchange(ends, 0), 1) << seconds;
  }
}

TEST_F(LeaguesTest, ATapShowsTheVideoButtonAtOnceAndTheOthersLater) {
  DynamicLeaderboardScreen& screen = AddClimb(AddObject("Canvas").Add<Canvas>().Area());
  const GameObject &video = screen.multiplierButton->Object(), &goOn = screen.noThanksButton->Object();
  DynamicLeaderboardSettingsModel settings;
  settings.showMultiplierDelay = settings.showNoThanksDelay = 1;
  LeaderboardClimb climb;
  climb.settings = settings;
  for (const bool wantsVideo : {false, true}) {
    screen.Show(climb);
    screen.OfferVideo();
    screen.Play();
    Run(1.5);  // during the climb
    EXPECT_FALSE(video.IsActive());
    screen.Skip();
    EXPECT_TRUE(video.IsActive());
    if (wantsVideo) screen.multiplierButton->Clicked.Raise();
    Run(0.8);
    EXPECT_FALSE(goOn.IsActive());
    Run(0.4);
    EXPECT_EQ(goOn.IsActive(), !wantsVideo);
  }
}

TEST_F(LeaguesTest, APlayerWhoStaysFirstCanContinueImmediately) {
  DynamicLeaderboardScreen& screen = AddClimb(AddObject("Canvas").Add<Canvas>().Area());
  screen.overWaysOn = 300;
  screen.league = AddObject("League").Add<LeagueLeaderboardView>();
  const Transform& arrows = *(screen.league->highlightArrows = AddObject("Arrows").Place());
  const DynamicLeaderboardSettingsModel settings;
  LeaderboardClimb climb;
  climb.settings = settings;
  climb.score = climb.totalScore = 10;
  for (const bool stays : {false, true}) {
    climb.staysFirst = stays;
    screen.Show(climb);
    screen.Play();
    Run(0.1);
    EXPECT_EQ(screen.noThanksButton->Object().IsActive(), stays);
    EXPECT_EQ(screen.plusScoreText->Area().Position().y, stays ? 300 : 0);  // above the buttons
    Run(1.08);
    EXPECT_NEAR(screen.plusScoreText->Area().Center().y, screen.playerListItem->scoreText->Area().Center().y, 5);
    EXPECT_EQ(arrows.Scale().x > 0, !stays) << "the arrows must appear only when the player rises in this league";
  }
  Run(4);
  EXPECT_EQ(screen.playerListItem->scoreText->Text(), "10");
}

TEST_F(LeaguesTest, AfterAVideoTheArrowsShowOnlyIfThePlayerCanRise) {
  Start(11);
  leagues_->Object().Add<LeagueTab>();
  board_->leaguesDynamicLeaderboardScreen = AddClimb(AddObject("Canvas").Add<Canvas>().Area());
  LeagueLeaderboardView& header = AddObject("League").Add<LeagueLeaderboardView>();
  board_->leaguesDynamicLeaderboardScreen->league = header;
  const Transform& arrows = *(header.highlightArrows = AddObject("Arrows").Place());
  int answers = 0;
  board_->OnHighlightArrow.Add([&answers] { ++answers; });
  Run(0.1);
  Preferences::Set(league, 2);
  for (const bool staysFirst : {false, true}) {
    LeaguesManager::SessionNumberOne = staysFirst;
    Preferences::Set(rank, staysFirst ? 1 : 50);
    Win();
    board_->Play();
    board_->OnMultiplierClick();
    Run(1.5);
    EXPECT_EQ(arrows.Scale().x > 0, !staysFirst);
  }
  EXPECT_EQ(answers, 2);
}

TEST_F(LeaguesTest, ThePlayersRowTakesTheColourOfTheReachedRank) {
  DynamicLeaderboardScreen& screen = AddClimb(AddObject("Canvas").Add<Canvas>().Area());
  DynamicLeaderboardSettingsModel settings;
  settings.leagueCount = 10;
  settings.leagueColors = {"FF0000", "00FF80"};
  LeaderboardClimb climb;
  climb.settings = settings;
  climb.startPosition = 25;
  climb.ranks = 11;
  const Ref<LeaderboardPlayerListItemView> row = screen.playerListItem;
  for (const float secondsToTap : {0.5f, 1.3f, 4.0f}) {  // before, during and after the climb
    screen.Show(climb);
    screen.Play();
    EXPECT_NE(row->Shown().NameBackgroundColor, Color::Hex("00FF80"));
    Run(secondsToTap);
    screen.Skip();
    EXPECT_EQ(row->Shown().NameBackgroundColor, Color::Hex("00FF80"));
  }
}

TEST(LeaderboardClimb, UnevenScoresKeepTheOrderOfTheRanks) {
  const struct {
    std::int64_t score;
    int ranks;
  } climbs[] = {{8104, 33}, {3, 40}, {0, 1}, {9'000'000'000, 3}};
  for (const auto& [score, ranks] : climbs) {
    LeaderboardClimb climb;
    climb.hasUnevenScores = true;
    climb.startPosition = 240;
    climb.ranks = ranks;
    climb.scoreBelow = 1000;
    climb.score = score;
    climb.totalScore = climb.scoreBelow + score;
    std::set<std::int64_t> distances;
    for (int row = climb.Places() + 1; row < climb.Places() + 9; ++row) {
      EXPECT_GT(climb.ScoreOf(row), climb.totalScore) << score;
      distances.insert(climb.ScoreOf(row + 1) - climb.ScoreOf(row));
    }
    for (int row = 1; row < climb.Places(); ++row) {
      EXPECT_GE(climb.ScoreOf(row), climb.scoreBelow) << score;
      EXPECT_LE(climb.ScoreOf(row), climb.ScoreOf(row + 1)) << score;
    }
    for (int row = -1; row > -9; --row) {
      EXPECT_LT(climb.ScoreOf(row), row == -1 ? climb.scoreBelow : climb.ScoreOf(row + 1)) << score;
    }
    EXPECT_GT(distances.size(), 2) << score;
    EXPECT_GT(*distances.begin(), 0) << score;
  }
}

TEST(LeaderboardClimb, WithoutLeaguesTheRowColoursChangeWithTheRank) {
  DynamicLeaderboardSettingsModel settings;
  settings.leagueCount = 10;
  settings.leagueColors = {"FF0000", "00FF80"};
  settings.backgroundColorSaturationAdd = -0.5f;
  LeaderboardClimb climb;
  climb.settings = settings;
  climb.startPosition = 25;
  const Color red = Color::Hex("FF0000"), green = Color::Hex("00FF80");
  EXPECT_EQ(climb.GetListItem(0).NameBackgroundColor, red);
  EXPECT_EQ(climb.GetListItem(6).NameBackgroundColor, green);
  EXPECT_EQ(climb.GetListItem(20).NameBackgroundColor, red);
  const Color pale = climb.GetListItem(6).BackgroundColor;
  EXPECT_NEAR(pale.r, 0.5f, 0.01f);
  EXPECT_NEAR(pale.g, 1, 0.01f);
  EXPECT_NEAR(pale.b, 0.75f, 0.01f);
}

TEST(LeaderboardClimb, RivalsScoresLieBetweenTheOldAndTheNewScore) {
  const ConfigOverride names(KWZLeagueConfig{.MaxNameCharacters = 3});
  LeaderboardClimb climb;
  climb.startPosition = 50;
  climb.ranks = 5;
  climb.score = 10;
  climb.totalScore = 110;
  climb.scoreBelow = 100;
  climb.spacing = 1;
  climb.rivals = {{"Chloé", nullptr, ""}, {"Éva", nullptr, ""}};
  const std::int64_t scores[] = {96, 98, 110, 102, 105, 108, 110, 112};  // halves are rounded to the even number
  for (int row = -2; row < 6; ++row) EXPECT_EQ(climb.ScoreOf(row), scores[row + 2]) << row;
  EXPECT_EQ(climb.ScoreOf(-80), 0);
  EXPECT_EQ(climb.EndPosition(), 46);
  EXPECT_EQ(climb.GetListItem(4).Rank, 46);
  EXPECT_EQ(climb.GetListItem(4).Profile.Name, "Chl");
  EXPECT_EQ(climb.GetListItem(1).Profile.Name, "Éva");
}

}  // namespace
}  // namespace game
