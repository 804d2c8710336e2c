/*
 * Builds a win panel in code, lets simulated time pass and checks which parts are visible, what
 * the texts say and how often the panel raises Next. The fixture shows the panel once in its
 * constructor. Tests that change something the panel reads call Show() again, which starts the
 * sequence anew. Button events are raised directly, so no touch or layout is involved. Times given
 * to Run add up within a test, so a changed delay moves every later check. A second fixture adds
 * an advert network whose videos end when the test calls the stored callback.
 */
#include "base/MainThread.h"
#include "engine/physics/Body.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/TweenAnimation.h"
#include "game/parts/widgets/CurrencyFlyFx.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/ball/PlayerRunFlow.h"
#include "game/run/ball/mc.h"
#include "game/run/finish/NewWinPanel.h"
#include "game/run/missions/SingularMissionProgressView.h"
#include "game/run/missions/SingularMissionsConfiguration.h"
#include "game/run/missions/SingularMissionsManager.h"
#include "game/run/tower/Base.h"
#include "game/save/CurrencyManager.h"
#include "tests/game/common/helpers/KitTest.h"
#include "tests/game/run/adverts/AdNetwork.h"

namespace game {
namespace {

// Has only the required parts: no wallet, no flying coins, no hint.
class WinPanel : public KitTest {
 protected:
  WinPanel() {
    Rect& screen = AddObject("Canvas").Add<Canvas>().Area();
    GameObject& object = screen.AddPanel("Win", Layout::Fill()).Object();
    // The panel stays inactive while its parts are assigned; Show() at the end of the constructor
    // starts it.
    object.SetActive(false);
    // All parts lie on top of each other at the centre, which does no harm because the tests raise
    // Clicked themselves.
    const auto area = [&](const char* name) -> Rect& {
      return object.Get<Rect>()->AddPanel(name, Layout::Center({100, 100}));
    };
    const auto label = [&](const char* name) -> Label& { return area(name).Object().Add<Label>(); };
    const auto button = [&](const char* name) -> Button& { return area(name).Object().Add<Button>(); };
    panel_ = object.Add<NewWinPanel>();
    panel_->titlePhase = area("Title phase").Object();
    panel_->rewardPhase = area("Reward phase").Object();
    panel_->title = area("Title").Place();
    panel_->skipButton = button("Skip title");
    panel_->rewardSkipButton = button("Skip reward");
    panel_->perfectPanel = area("Perfect").Object();
    panel_->scorePanel = area("Score").Object();
    panel_->praiseText = label("Praise");
    panel_->levelText = label("Level");
    panel_->scoreText = label("Digits");
    panel_->coinText = label("Coins");
    panel_->highScoreText = label("Best");
    // The label is the object that carries the score text, so both references lead to the same
    // part.
    panel_->highScoreLabel = panel_->highScoreText->Object();
    panel_->coinGroup = area("Pile");
    Picture& coin = area("Coin").Object().Add<Picture>();
    coin.SetSprite("icons/coin");
    panel_->coinPileImage = coin;
    // Differs from the coin sprite above, so that a test can tell which of the two pictures is in
    // use.
    panel_->missionPileSprite = "icons/money-bag";
    panel_->nextButton = button("Next");
    panel_->rvButton = button("Double");
    panel_->rvCoinText = label("Doubled");
    panel_->missionView = area("Mission").Object().Add<SingularMissionProgressView>();
    panel_->missionView->isWinScreenCopy = true;
    panel_->Next.Add([this] { ++next_; });
    panel_->Show();
  }
  // A part that is still growing already counts as there. Only the horizontal scale is read, so
  // this does not tell whether the object is active.
  bool IsThere(const Ref<GameObject>& part) const { return part->Place().Scale().x > 0; }

  // As a member it is in force before the constructor body calls Show(), and it lasts as long as
  // the fixture.
  const ConfigOverride<VTL_NewWinScreenConfig> withoutTitle_{{.ShowTitlePhase = false}};
  Ref<NewWinPanel> panel_;
  int next_ = 0;
};

// The checks fall at 0.45, 0.85, 1.25 and 1.85 seconds after Show(). The first three each find one
// part present and the following one still missing, which fixes the order as well as the rough
// timing.
TEST_F(WinPanel, ShowsItsPartsOneAfterAnother) {
  Run(0.45);
  EXPECT_TRUE(IsThere(panel_->perfectPanel));
  EXPECT_FALSE(IsThere(panel_->scorePanel));
  Run(0.4);
  EXPECT_TRUE(IsThere(panel_->scorePanel));
  EXPECT_FALSE(IsThere(panel_->coinGroup->Object()));
  Run(0.4);
  EXPECT_TRUE(IsThere(panel_->coinGroup->Object()));
  EXPECT_FALSE(IsThere(panel_->nextButton->Object()));
  Run(0.6);
  EXPECT_TRUE(IsThere(panel_->nextButton->Object()));
  EXPECT_FALSE(panel_->rewardSkipButton->Object().IsActive());
}

// The end takes between 0.3 and 0.5 seconds after the press. The second press comes before any
// time has passed and must not raise Next again, not even 5 seconds later.
TEST_F(WinPanel, ContinuesOnceWithoutAWallet) {
  Run(2);
  panel_->nextButton->Clicked.Raise();
  panel_->nextButton->Clicked.Raise();
  Run(0.3);
  EXPECT_EQ(next_, 0);
  Run(0.2);
  EXPECT_EQ(next_, 1);
  Run(5);
  EXPECT_EQ(next_, 1);
}

// Hiding the panel at 0.3 seconds interrupts its sequence, and it is switched on again without
// Show(). No Run follows the tap, so the button must appear within the click itself.
TEST_F(WinPanel, ATapShowsTheButtonsAfterItWasHidden) {
  Run(0.3);
  panel_->Object().SetActive(false);
  panel_->Object().SetActive(true);
  Run(3);
  panel_->rewardSkipButton->Clicked.Raise();
  EXPECT_TRUE(IsThere(panel_->nextButton->Object()));
}

TEST_F(WinPanel, ATapAddsTheMissionBonusImmediately) {
  SingularMissionsConfiguration missions;
  missions.Missions = {SingularMissionConfig("BREAK_PLATFORMS", "Break {0} rings")};
  Base::SetCurrentLevel(10);
  SingularMissionsManager& manager = AddObject("Missions").Add<SingularMissionsManager>();
  manager.Configuration = &missions;
  Run(0.4);
  manager.CompleteMission();
  // Shown again because the mission was completed after the fixture had shown the panel.
  panel_->Show();
  EXPECT_EQ(panel_->coinText->Text(), "0");
  Run(0.1);
  // Only 0.1 seconds have passed, so the amount is not counted up yet. The tap must set the final
  // text, picture and buttons without another frame.
  panel_->rewardSkipButton->Clicked.Raise();
  EXPECT_EQ(panel_->coinText->Text(), "75");
  EXPECT_EQ(panel_->coinPileImage->SpriteName(), "icons/money-bag");
  EXPECT_TRUE(IsThere(panel_->nextButton->Object()));

  manager.PrepareForNewLevel();
  panel_->Show();
  EXPECT_EQ(panel_->coinPileImage->SpriteName(), "icons/coin")
      << "this level has no mission, so the usual picture must return";
}

// The 60 coins of the run are already part of the balance, so the wallet starts at the balance
// minus 60 and climbs to the full balance. Three rounds check this without flying coins, with
// them, and with a skip during the flight.
TEST_F(WinPanel, ShowsTheFullBalanceAtTheEnd) {
  GameObject& ball = AddObject("Ball");
  ball.Add<Body>().SetUsesGravity(false);
  ball.Add<mc>().PlayerRunFlowSystem().SetProgress({.coinsPaid = 60});
  // Brings the balance to exactly 100, whatever it was before.
  CurrencyManager::AddCurrency(100 - CurrencyManager::GetCurrency());
  Rect& screen = *panel_->FindAbove<Canvas>()->Get<Rect>();
  panel_->walletText = screen.AddChild<Label>("Purse", Layout::Fill());
  panel_->wallet = panel_->walletText->Object();
  panel_->coinFly = screen.AddPanel("Coins", Layout::Fill()).Object().Add<CurrencyFlyFx>();
  panel_->Show();
  Run(2);
  panel_->nextButton->Clicked.Raise();
  Run(0.1);
  EXPECT_EQ(panel_->walletText->Text(), "100");
  Run(0.4);
  EXPECT_EQ(next_, 1);

  // From here on the coins have a picture and a target, which the first round lacked.
  panel_->coinFly->defaultConfig.visual.texture = "icons/coin";
  panel_->walletIcon = screen;
  panel_->Show();
  Run(2);
  panel_->nextButton->Clicked.Raise();
  // 100 - 60 = 40 is shown at the press. With the 5 coins added below, the count must end at 105
  // and not at the 100 known when it began.
  EXPECT_EQ(panel_->walletText->Text(), "40");
  CurrencyManager::AddCurrency(5);  // from another source, while the coins fly
  Run(3);
  EXPECT_EQ(panel_->walletText->Text(), "105");

  panel_->Show();
  Run(2);
  panel_->nextButton->Clicked.Raise();
  EXPECT_EQ(panel_->walletText->Text(), "45");
  // Waits in small steps until the text leaves 45, which is 105 - 60, so that the skip comes while
  // coins are arriving. The limit of 120 steps keeps a wallet that never changes from hanging the
  // test.
  for (int frame = 0; frame < 120 && panel_->walletText->Text() == "45"; ++frame) Run(0.01);
  // Posted so that the tap is handled inside the next Run, in the middle of a frame. That step
  // must draw 105 while next_ is still 2, and the step after it raises Next for the third time.
  base::MainThread::Post([this] { panel_->rewardSkipButton->Clicked.Raise(); });
  Run(0.01);
  EXPECT_EQ(panel_->walletText->Text(), "105") << "a skip while coins fly must show the full balance";
  EXPECT_EQ(next_, 2) << "the last amount must be drawn before the panel fades out";
  Run(0.01);
  EXPECT_EQ(panel_->walletText->Text(), "105");
  EXPECT_EQ(next_, 3);
}

class WinPanelWithVideo : public WinPanel {
 protected:
  WinPanelWithVideo() {
    auto provider = std::make_unique<AdNetwork>();
    // The pointer is taken before the move, because the SDK owns the provider afterwards.
    network_ = provider.get();
    network_->appears = false;
    sdk::MorvikAds::Initialize(std::move(provider), true);
    AddObject("Adverts").Add<VortelAdsManager>();
  }
  // Runs before the base fixture is taken down, and lets the next test initialize the SDK with its
  // own network.
  ~WinPanelWithVideo() override { sdk::MorvikAds::Close(); }
  AdNetwork* network_;
};

TEST_F(WinPanelWithVideo, DoublesItsCoinsOnce) {
  GameObject& ball = AddObject("Ball");
  ball.Add<Body>().SetUsesGravity(false);
  ball.Add<mc>().PlayerRunFlowSystem().SetProgress({.coinsPaid = 60});
  Run(0.1);
  const int before = CurrencyManager::GetCurrency();
  panel_->rewardSkipButton->Object().Destroy();  // the skip area, which would cover the buttons from now on
  panel_->Show();
  Run(3);
  // A video that was not watched to its end pays nothing and leaves the button usable; the watched
  // one pays the 60 coins a second time.
  for (const bool watched : {false, true}) {
    panel_->rvButton->Clicked.Raise();
    network_->shown.back()(watched);
    Run(0.1);
    EXPECT_EQ(CurrencyManager::GetCurrency() - before, watched ? 60 : 0);
  }
  panel_->rvButton->Clicked.Raise();
  EXPECT_EQ(network_->shown.size(), 2u) << "no further video may start while the coins are counted";
  Run(3);
  // Next comes without a press of the Next button, as the watched video also ends the panel.
  EXPECT_EQ(next_, 1);
}

// With an introduction level of 6, six wins are not enough and seven are, so the limit itself is
// excluded.
TEST_F(WinPanelWithVideo, OffersAVideoOnlyWhenThePlayerKnowsTheShop) {
  panel_->waitsForShop = true;
  const ConfigOverride arrivesLate(GeneralConfig{.ShopIntroductionLevel = 6});
  for (const int wins : {6, 7}) {
    Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, wins);
    Run(0.1);
    panel_->Show();
    EXPECT_EQ(panel_->rvButton->Object().IsActive(), wins == 7);
  }
}

// The tap follows the end of the video with no frame between them, and Next must come within half
// a second.
TEST_F(WinPanelWithVideo, ATapAfterTheVideoSkipsTheCoinAnimation) {
  Run(0.1);
  panel_->Show();
  Run(3);
  panel_->rvButton->Clicked.Raise();
  network_->shown.back()(true);
  panel_->rewardSkipButton->Clicked.Raise();
  Run(0.5);
  EXPECT_EQ(next_, 1);
}

TEST_F(WinPanel, UsesTheCoinAnimationOfTheScene) {
  std::vector<float> shown;
  TweenAnimation& appear = panel_->coinGroup->Object().Add<TweenAnimation>();
  appear.duration = 0.5f;
  appear.show = [&](float part) { shown.push_back(part); };
  panel_->coinAppear = appear;
  // Fields not named here take their defaults, so the title phase has to be switched off again. At
  // double speed the coins, which otherwise appear between 0.85 and 1.25 seconds, begin between
  // 0.42 and 0.62.
  const ConfigOverride<VTL_NewWinScreenConfig> twiceAsFast({.RewardPhase = 2, .ShowTitlePhase = false});
  panel_->Show();
  Run(0.42);
  EXPECT_EQ(shown.back(), 0);
  Run(0.2);
  EXPECT_GT(shown.back(), 0);
  EXPECT_FALSE(IsThere(panel_->nextButton->Object()));
  Run(0.3);
  EXPECT_EQ(shown.back(), 1);
  EXPECT_TRUE(IsThere(panel_->nextButton->Object()));
  // Hiding the panel must put the scene's animation back to its start.
  panel_->Object().SetActive(false);
  EXPECT_EQ(shown.back(), 0);
}

TEST_F(WinPanel, LogsNothingAboutMissingParts) {
  // Created first, so that it also records what building and showing the panel logs.
  const LogCapture log;
  GameObject& object = AddObject("Canvas").Add<Canvas>().Area().AddPanel("Bare", Layout::Fill()).Object();
  object.SetActive(false);
  NewWinPanel& bare = object.Add<NewWinPanel>();
  bare.nextButton = object.Get<Rect>()->AddChild<Button>("Next", Layout::Fill());
  bare.highScoreLabel = object.Get<Rect>()->AddChild<Label>("Best", Layout::Fill()).Object();
  bare.Next.Add([this] { ++next_; });
  bare.Show();
  Run(1);
  // Only the label was assigned; the panel must find the text on that object by itself.
  EXPECT_EQ(bare.highScoreText, bare.highScoreLabel->Get<Label>());
  bare.nextButton->Clicked.Raise();
  Run(1);
  EXPECT_EQ(next_, 1);
  EXPECT_EQ(log.text, "");
}

// Show() arrives while the end started by the press is still running. That end must be dropped, or
// Next would be raised for a panel that has just begun again.
TEST_F(WinPanel, CanRestartDuringItsEnd) {
  Run(2);
  panel_->nextButton->Clicked.Raise();
  panel_->Show();
  Run(1);
  EXPECT_EQ(next_, 0) << "the new panel must not continue without a press";
}

}  // namespace
}  // namespace game
