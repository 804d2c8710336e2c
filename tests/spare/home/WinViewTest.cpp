#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/LeagueConfigs.h"
#include "game/save/CurrencyManager.h"
#include "spare/home/WinCoinView.h"
#include "spare/home/WinPanelView.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

class WinViews : public KitTest {
 protected:
  Rect& screen_ = AddObject("Canvas").Add<Canvas>().Area();
};

TEST_F(WinViews, TheRewardLandsAfterTheCoinsWereCounted) {
  Templates().Add("Win icon", [](GameObject& icon) { icon.Add<Picture>().Area(); });
  WinCoinView& view = screen_.AddPanel("Win", Layout::Fill()).Object().Add<WinCoinView>();
  view.coinTxt = screen_.AddChild<Label>("Coins", {});
  view.genericRewardAnimator = view.Object().Add<GenericRewardAnimator>();
  view.rewardAnimationData.reward.reward = Template::Named("Win icon");
  view.rewardAnimationData.quantity = 2;
  view.rewardAnimationData.from = screen_.AddPanel("Chest", Layout::Bottom({100, 100}, 300));
  view.rewardAnimationData.to = screen_;
  int over = 0;
  const Subscription subscription = WinCoinView::OnWinCoinRewardOver.Add([&] { ++over; });
  CurrencyManager::SetCurrency(80);
  view.Show();
  EXPECT_EQ(view.coinTxt->Text(), "30");
  Run(1);
  const Ref<Rect> icon = view.Object().FindAllBelow<ItemToAnimate>().front()->Get<Rect>();
  EXPECT_NEAR((icon->Center() - view.rewardAnimationData.from->Center()).Length(), 0, 0.01)
      << "the reward must start at its configured place";
  Run(0.5);
  EXPECT_EQ(view.coinTxt->Text(), "80");
  GenericRewardAnimator::OnGroupedCompleted.Raise(AddObject("Somebody else's icon").Add<ItemToAnimate>());
  EXPECT_EQ(over, 0);
  Run(3);
  EXPECT_EQ(over, 1);
  EXPECT_FALSE(view.Object().IsActive());
  WinCoinView::OnWinCoinRewardOver.Remove(subscription);

  view.rewardAnimationData.quantity = 0;
  view.Show();
  Run(1.5);
  EXPECT_FALSE(view.Object().IsActive()) << "without a reward, the view must close after the coins were counted";
}

TEST_F(WinViews, TheCoinViewHidesWhenItsRewardNeverLands) {
  Templates().Add("Lost icon", [](GameObject& icon) { icon.Add<Picture>().Area(); });
  WinCoinView& view = screen_.AddPanel("Win", Layout::Fill()).Object().Add<WinCoinView>();
  GameObject& animator = screen_.AddPanel("Icons", Layout::Fill()).Object();
  view.genericRewardAnimator = animator.Add<GenericRewardAnimator>();
  view.rewardAnimationData = {{"", Template::Named("Lost icon")}, 2, screen_, screen_};
  for (const double secondsInFlight : {0.0, 0.3, 1.0}) {  // later, the coins are being counted
    animator.SetActive(secondsInFlight > 0);
    view.Show();
    Run(0.3 + secondsInFlight);
    animator.SetActive(false);
    Run(1.5);
    EXPECT_FALSE(view.Object().IsActive()) << secondsInFlight;
  }
}

class CountingWinPanel : public WinPanelView {
 public:
  int ends = 0;
  void OnContinueButtonTimerEnd() override { ++ends; }
};

TEST_F(WinViews, TheContinueButtonAppearsSoonerEachTime) {
  GameObject& panel = screen_.AddPanel("Win", Layout::Fill()).Object();
  panel.SetActive(false);
  CountingWinPanel& view = panel.Add<CountingWinPanel>();
  view.continueButton = screen_.AddChild<Button>("Continue", {});
  view.skipButton = screen_.AddChild<Button>("Skip", {});
  view.winButtons = {{EButtonType::SKIN, screen_.AddPanel("Skin", {}).Object()}};
  view.winButtonData.winButtonsChance = {{EButtonType::SKIN, 100}};
  Preferences::Set("alreadyPlayedLevel", 1);
  const ConfigOverride plain(WorldLeaderboardConfig{.IsEnabled = false});
  view.Show();
  EXPECT_TRUE(view.GetWinButtonByType(EButtonType::SKIN)->IsActive());
  EXPECT_FALSE(view.continueButton->Object().IsActive());
  view.Show();
  EXPECT_TRUE(view.continueButton->Object().IsActive());
  Run(2);
  EXPECT_EQ(view.ends, 0) << "the timer of the first Show must not end the second one";

  const ConfigOverride ranked(WorldLeaderboardConfig{.IsEnabled = true});
  view.skipButton->Clicked.Add([] {
    ADD_FAILURE() << "the skip button must only press the continue button, and call no subscriber of its own";
  });
  view.timerContinueButton = 2;
  view.Show();
  view.skipButton->Clicked.Raise();
  Run(2);
  EXPECT_EQ(view.ends, 0) << "the player has already continued, so the timer must do nothing";
}

TEST_F(WinViews, APanelDeactivatedBrieflyContinuesItsTimer) {
  CountingWinPanel& view = screen_.AddPanel("Win", Layout::Fill()).Object().Add<CountingWinPanel>();
  view.Show();
  Run(1);
  view.Object().SetActive(false);
  view.Object().SetActive(true);
  Run(1.1);
  EXPECT_EQ(view.ends, 1);
  view.Show();
  view.Object().SetActive(false);
  Run(2.1);
  EXPECT_EQ(view.ends, 1) << "the timer must wait while the view is hidden";
}

}  // namespace
}  // namespace game
