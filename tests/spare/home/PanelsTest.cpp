/*
 * Covers three older panel parts: the vibration setting, the burst of coins and components whose
 * references are not set. The settings are checked against stored values, and the coins by
 * counting the pictures below the burst and following their positions while time passes.
 */
#include "engine/scene/Template.h"
#include "engine/tween/Animator.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Picture.h"
#include "engine/ui/ShapeBrush.h"
#include "game/common/helpers/TweenAnimation.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/run/hud/FeedbackUI.h"
#include "game/run/lives/LifeReviveCountdown.h"
#include "spare/home/CoinAnimScript.h"
#include "spare/home/SettingsView.h"
#include "spare/home/WinPanelView.h"
#include "spare/parts/PlayerCard.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

TEST_F(KitTest, TheOlderSettingsStoreVibrationSeparately) {
  GameObject& object = AddObject("Settings");
  // The object is activated after the group and both vibration objects are set.
  object.SetActive(false);
  GameObject &on = object.AddChild("On"), &off = object.AddChild("Off");
  SettingsView& view = object.Add<SettingsView>();
  view.group = object.Add<Group>();
  view.vibrationObjects = {on, off};
  object.SetActive(true);
  struct Case {
    std::optional<int> stored;
    bool isOn;
  };
  // Vibration is on if nothing was stored or if 1 was; any other number, such as 2, means off. A
  // change then writes the opposite state as 0 or 1, so a stored 2 becomes 1.
  for (const Case& one : {Case{{}, true}, Case{1, true}, Case{0, false}, Case{2, false}}) {
    // Removes the value written in the previous round, or the case without a stored value would
    // not be tested.
    Preferences::Delete("VibrationOn");
    if (one.stored) Preferences::Set("VibrationOn", *one.stored);
    view.Show();
    EXPECT_EQ(on.IsActive(), one.isOn) << one.stored.value_or(-1);
    EXPECT_EQ(off.IsActive(), !one.isOn);
    view.ChangeVibrateState();
    EXPECT_EQ(view.VibrationActive(), !one.isOn);
    EXPECT_EQ(Preferences::GetInt("VibrationOn"), one.isOn ? 0 : 1);
  }
}

TEST_F(KitTest, CoinsBurstAndFlyToTheirTarget) {
  Rect& screen = AddObject("Canvas").Add<Canvas>().Area();
  Templates().Add("Burst coin",
                  [](GameObject& coin) { coin.Add<Picture>().Area().SetLayout(Layout::TopLeft({50, 50}, {9, 9})); });
  Rect &burst = screen.AddPanel("Burst", Layout::Center({0, 0})),
       &purse = screen.AddPanel("Purse", Layout::Center({100, 100}, {300, 500}));
  CoinAnimScript& coins = burst.Object().Add<CoinAnimScript>();
  coins.coin = Template::Named("Burst coin");
  int arrived = 0;
  // A burst without coins must leave no picture behind. Both calls together raise arrived to 1, so
  // the callback is not called for each coin.
  coins.PlayAnim(0, false, purse, [&] { ++arrived; });
  coins.PlayAnim(4, false, purse, [&] { ++arrived; });
  Run(0.3);
  const auto flying = burst.Object().FindAllBelow<Picture>();
  ASSERT_EQ(flying.size(), 4);
  // The coins spread in a circle: of four, the first flies to the right and the third to the left.
  EXPECT_GT(flying[0]->Area().Position().x, 50);
  EXPECT_FLOAT_EQ(flying[0]->Area().Center().y, burst.Center().y)
      << "the coins must start at the burst, wherever their template is";
  EXPECT_LT(flying[2]->Area().Position().x, -50);
  purse.SetPosition({-2000, 0});  // slides in during the burst
  float leftmost = 0;
  // The position is sampled after each step, because the coins vanish when they arrive and a
  // single check at the end would find none.
  for (int i = 0; i < 80; ++i) {
    Run(0.016);
    for (const auto& coin : burst.Object().FindAllBelow<Picture>()) {
      leftmost = std::min(leftmost, coin->Area().Position().x);
    }
  }
  // The purse was moved after the burst began, so the coins must follow its current place and not
  // the one it had at the call.
  EXPECT_LT(leftmost, -1500);
  EXPECT_EQ(arrived, 1);
  EXPECT_TRUE(burst.Object().FindAllBelow<Picture>().empty());
  coins.PlayAnim(4, false, purse, [&] { ++arrived; });
  coins.SetEnabled(false);
  Run(1.6);
  EXPECT_EQ(arrived, 2) << "the callback must be called, although the component was disabled";
  burst.Object().SetActive(false);
  // Nothing can move the coins while the object is inactive.
  coins.PlayAnim(4, false, purse);
  burst.Object().SetActive(true);
  Run(0.1);
  EXPECT_TRUE(burst.Object().FindAllBelow<Picture>().empty()) << "coins that do not move must not stay visible";
}

// There are no expectations here: the test passes if no call throws or crashes. The card even
// takes its data from itself, and the coins have no template, target or callback.
TEST_F(KitTest, ComponentsWorkWithMissingParts) {
  GameObject& object = AddObject("Canvas").Add<Canvas>().Area().AddPanel("Bare", Layout::Fill()).Object();
  PlayerCard& card = object.Add<PlayerCard>();
  card.SetRandomUser();
  card.SetUser(card);
  WinPanelView& win = object.Add<WinPanelView>();
  win.Show();
  win.Hide();
  object.Add<CoinAnimScript>().PlayAnim(3, false);
  // Some frames must pass too, since the components could also use a missing part in their
  // updates.
  Run(0.05);
}

}  // namespace
}  // namespace game
