#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/config/MetaConfigs.h"
#include "game/save/CurrencyManager.h"
#include "game/ui/shell/spare/WinCoinView.h"
#include "game/ui/shell/spare/WinPanelView.h"
#include "tests/game/kits/KitTest.h"

namespace game {
namespace {

class WinViews : public KitTest {
 protected:
  Rect& screen = AddObject("Canvas").Add<Canvas>().Area();
};

TEST_F(WinViews, TheRewardLandsAlsoWhenTheCoinsAreCountedBefore) {
  Templates().Add("Win icon", [](GameObject& icon) { icon.Add<Picture>().Area(); });
  WinCoinView& view = screen.AddPanel("Win", Layout::Fill()).Object().Add<WinCoinView>();
  view.m_CoinTxt = screen.AddChild<Label>("Coins", {});
  view.m_GenericRewardAnimator = view.Object().Add<GenericRewardAnimator>();
  view.m_RewardAnimationData.reward.reward = Template::Named("Win icon");
  view.m_RewardAnimationData.quantity = 2;
  view.m_RewardAnimationData.from = view.m_RewardAnimationData.to = screen;
  int over = 0;
  const Subscription subscription = WinCoinView::OnWinCoinRewardOver.Add([&] { ++over; });
  CurrencyManager::SetCurrency(80);
  view.Show();
  EXPECT_EQ(view.m_CoinTxt->Text(), "30");
  Run(1.5);
  EXPECT_EQ(view.m_CoinTxt->Text(), "80");
  EXPECT_EQ(over, 0);
  Run(3);
  EXPECT_EQ(over, 1);
  EXPECT_FALSE(view.Object().IsActive());
  WinCoinView::OnWinCoinRewardOver.Remove(subscription);
}

TEST_F(WinViews, TheButtonToGoOnComesSoonerEachTime) {
  GameObject& panel = screen.AddPanel("Win", Layout::Fill()).Object();
  panel.SetActive(false);
  WinPanelView& view = panel.Add<WinPanelView>();
  view.m_ContinueButton = screen.AddChild<Button>("Continue", {});
  view.m_SkipButton = screen.AddChild<Button>("Skip", {});
  view.m_WinButtons = {{EButtonType::SKIN, screen.AddPanel("Skin", {}).Object()}};
  view.m_WinButtonData.m_WinButtonsChance = {{EButtonType::SKIN, 100}};
  Preferences::Set("alreadyPlayedLevel", 1);
  const ConfigOverride plain(WorldLeaderboardConfig{.IsEnabled = false});
  view.Show();
  EXPECT_TRUE(view.GetWinButtonByType(EButtonType::SKIN)->IsActive());
  EXPECT_FALSE(view.m_ContinueButton->Object().IsActive());
  view.Show();
  EXPECT_TRUE(view.m_ContinueButton->Object().IsActive());
}

}  // namespace
}  // namespace game
