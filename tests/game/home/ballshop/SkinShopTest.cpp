// Prices of balls, delays between videos, and older ways to win and buy balls.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "engine/Loop.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollArea.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/TweenAnimation.h"
#include "game/home/ballshop/CasualUIManager.h"
#include "game/home/ballshop/Skin.h"
#include "game/home/ballshop/SkinButtonHolder.h"
#include "game/home/ballshop/SkinBuyButtons.h"
#include "game/home/ballshop/SkinManager.h"
#include "game/home/ballshop/SkinParent.h"
#include "game/home/ballshop/SkinShopView.h"
#include "game/parts/popups/BoundPopupView.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/parts/widgets/ResourceCounter.h"
#include "game/run/ballskins/ChallengeManager.h"
#include "game/run/ballskins/SkinAchievementManager.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/ballskins/SkinRewardButtonsTypeSwitch.h"
#include "game/save/CurrencyManager.h"
#include "tests/game/parts/popups/PopupTest.h"

namespace game {
namespace {

// The tests build a small scene from game objects, call the shop's methods and then read the
// preferences, the coins, the texts and the scales that result. Unlocked balls and the price
// factor are kept in preferences, so the constructor empties these, otherwise one test would
// change the prices and draws of the next. Most screens are built inactive, get their references
// and are switched on last, so that their components start with everything in place. Lotteries and
// animations are advanced by running frames of the Loop, and the destructor quits it.
class SkinShopTest : public testing::Test {
 protected:
  SkinShopTest() {
    MainThread::Adopt();
    Files::SetPlayerFolder(testing::TempDir() + "skinshop");
    Preferences::DeleteAll();
  }
  ~SkinShopTest() override { Loop::Quit(); }
  static GameObject& AddObject(const char* name) { return Scenes::Active().AddObject(name); }
  // The template is registered by the initializer of a static variable, so it is added once per
  // process, however many tests ask for it. Its light starts inactive, and a test can therefore
  // tell from IsActive which cell the lottery has lit.
  static Template Cell() {
    static const bool known = [] {
      Templates().Add("Test cell", [](GameObject& cell) {
        GameObject& light = cell.AddChild("Light");
        light.SetActive(false);
        cell.Add<Skin>().selectionSpriteObject = light;
      });
      return true;
    }();
    // Reading the variable here keeps it from being reported as unused. Its value is true whenever
    // this line is reached.
    EXPECT_TRUE(known);
    return Template::Named("Test cell");
  }
  // A page with this ball alone, not opened since five other balls were bought.
  static CurrencySkinBuyButton& AddPage(SkinData& ball) {
    // The nine entries of the catalogue are other objects than the ball on the page. A test keeps
    // its own SkinData and looks there to see whether it was unlocked, so that object must live as
    // long as the test uses the page.
    AddObject("Catalogue").Add<SkinDatabase>().loadAssets = [] {
      SkinDatabase::Assets all;
      for (int id = 0; id < 9; ++id) all.push_back(std::make_unique<SkinData>());
      return all;
    };
    AddObject("Skins").Add<SkinManager>();
    GameObject& popup = AddObject("Popup");
    // The popup stays inactive, which is how the page remains unopened while its parts are added.
    popup.SetActive(false);
    SkinParent& page = popup.Add<SkinParent>();
    page.scroll = popup.AddChild("Balls").Add<ScrollArea>();
    AddObject("Shop").Add<CasualUIManager>().view = popup.Add<SkinShopView>();
    page.CreateSkin(Cell(), ball);
    // The factor counts the balls already obtained. One more ball turns 5 into 6, whether it was
    // bought or won.
    Preferences::Set("Morvik_SkinPriceFactor", 5);
    // The button is a child of the popup, so tests get back to the popup through the parent of its
    // Place().
    return popup.AddChild("Buy").Add<CurrencySkinBuyButton>();
  }
};

// The expected row is 500 * (1 + bought * 0.5), with the product rounded to a whole number first.
// After 1 ball the product 0.5 becomes 0 and the price stays 500, after 3 balls 1.5 becomes 2 and
// gives 1500, and after 5 balls 2.5 also becomes 2, so 1500 appears three times in a row.
TEST_F(SkinShopTest, EachBoughtBallRaisesTheNextPrice) {
  const CurrencyData data{.m_StartingPrice = 500, .m_IncreaseFactor = 0.5f};
  std::vector<int> prices;
  for (int bought = 0; bought < 8; ++bought) prices.push_back(data.PriceAfter(bought));
  EXPECT_THAT(prices, testing::ElementsAre(500, 500, 1000, 1500, 1500, 1500, 2000, 2500))
      << "half a step must be rounded to the nearest even number";
  // As a float, 5 * 0.1f is exactly 0.5 and rounds to 0. The same product in double is slightly
  // above 0.5, because 0.1f is slightly above 0.1, and would round to 1 and double the price.
  const CurrencyData tenths{.m_StartingPrice = 500, .m_IncreaseFactor = 0.1f};
  EXPECT_EQ(tenths.PriceAfter(5), 500) << "this is half a step, too, and must be rounded down";
}

// There is no page with a locked ball here, so both the paid and the free way must end without a
// winner. The 5000 coins must stay untouched, and the price factor must not count a ball that was
// not given out.
TEST_F(SkinShopTest, APlayerWithAllBallsPaysNothing) {
  AddObject("Shop").Add<CasualUIManager>();
  AddObject("Skins").Add<SkinManager>();
  CurrencyManager::SetCurrency(5000);
  GameObject& object = AddObject("Buy");
  object.Add<Button>();
  CurrencySkinBuyButton& button = object.Add<CurrencySkinBuyButton>();
  button.BuySkin();
  button.UnlockRandomSkin();
  EXPECT_EQ(CurrencyManager::GetCurrency(), 5000);
  EXPECT_EQ(Preferences::GetInt("Morvik_SkinPriceFactor"), 0);
}

// UnlockRandomSkin gives a ball without taking coins, yet it must raise the same factor that a
// purchase raises, here from 5 to 6.
TEST_F(SkinShopTest, AFreeBallRaisesTheNextPriceToo) {
  SkinData ball;
  AddPage(ball).UnlockRandomSkin();
  EXPECT_TRUE(ball.isUnlocked);
  EXPECT_EQ(Preferences::GetInt("Morvik_SkinPriceFactor"), 6);
}

// The listener destroys the popup, and with it the button whose BuySkin is still running. The ball
// and the payment must be stored nevertheless: the price after five balls is 1800, which leaves
// 3200 of 5000 coins.
TEST_F(SkinShopTest, ABallIsPaidForWhenTheShopIsClosedImmediately) {
  SkinData ball;
  CurrencySkinBuyButton& button = AddPage(ball);
  CurrencyManager::SetCurrency(5000);
  // The parent is looked up when the lambda is created, so the listener does not have to go
  // through the button, which disappears together with the popup.
  CasualUIManager::Instance()->OnSkinShopLotteryStatusChanged.Add(
      [popup = button.Place().Parent()](bool) { popup->Object().Destroy(); });
  button.BuySkin();
  EXPECT_EQ(Preferences::GetInt("Skin0Unlocked"), 1);
  EXPECT_EQ(CurrencyManager::GetCurrency(), 3200);
}

// The test watches the lights of three cells while a lottery runs, and writes down the order in
// which they come on. That order must be long enough, must end with the unlocked ball, and must
// contain this ball earlier as well, so that the passing light does not give the winner away by
// leaving it out.
TEST_F(SkinShopTest, TheLotteryPassesAllBallsIncludingTheWinner) {
  AddObject("Skins").Add<SkinManager>();
  Rect& screen = AddObject("Popup").Add<Canvas>().Area();
  screen.Object().SetActive(false);
  SkinShopView& view = screen.Object().Add<SkinShopView>();
  view.closeButton = screen.AddChild<Button>("Close", Layout::Fill());
  CasualUIManager& shop = AddObject("Shop").Add<CasualUIManager>();
  shop.view = view;
  SkinParent& page = screen.Object().Add<SkinParent>();
  page.scroll = screen.AddChild<ScrollArea>("Balls", Layout::Fill());
  // The three cells get different places, starting at this position and moving on by cellStep.
  page.firstCell = {0, 20};
  page.cellStep = {10, 10};
  std::vector<SkinData> balls(3);
  for (SkinData& ball : balls) page.CreateSkin(Cell(), ball);
  screen.Object().SetActive(true);
  Loop::RunFrame(0.01);

  shop.StartSkinShopLottery(ESkinType::CURRENCY);
  std::vector<const Skin*> lights;
  const Skin* before = nullptr;
  // The limit of 2000 frames, which is 10 seconds of game time, ends the test with a failure
  // rather than a hang if the lottery does not stop.
  for (int frame = 0; frame < 2000 && shop.IsLotteryRunning(); ++frame) {
    for (const Ref<Skin>& cell : page.Skins()) {
      // The exchange stores the lit cell and returns the one before it, so a ball is listed when
      // the light arrives and not again for the frames in which it stays. If a step kept the light
      // on the same ball, the list would be one entry short.
      if (cell->selectionSpriteObject->IsActive() && std::exchange(before, cell.Get()) != cell.Get()) {
        lights.push_back(before);
      }
    }
    Loop::RunFrame(0.005);
  }
  ASSERT_GE(lights.size(), 21U) << "the light must move to another ball with each step";
  EXPECT_TRUE(lights.back()->CurrentSkinData->isUnlocked);
  EXPECT_GT(std::ranges::count(lights, lights.back()), 1);
  EXPECT_TRUE(SkinManager::Instance()->skinAutoSelected) << "the lottery has selected the ball, not the player";
}

// Three requests are made at once, and a fourth comes from the listener at the end of the third
// lottery. They must wait for one another, and the new request must not be lost although it is
// made while the end is still being announced. Four draws from five balls leave one that is still
// locked.
TEST_F(SkinShopTest, LotteriesRunOneByOneAndHideTheBuyButton) {
  std::vector<SkinData> balls(5);
  for (SkinData& ball : balls) ball.m_SkinType = ESkinType::CURRENCY;
  CurrencySkinBuyButton& button = AddPage(balls[0]);
  button.Place().Parent()->Object().Add<SkinButtonHolder>().skinBuyButtons = {button};
  CasualUIManager& shop = *CasualUIManager::Instance();
  // The loop starts at 1 because AddPage has already put the first ball on the page.
  for (std::size_t i = 1; i < balls.size(); ++i) shop.GetSkinParents()[0]->CreateSkin(Cell(), balls[i]);
  int ended = 0;
  shop.OnSkinShopLotteryStatusChanged.Add([&](bool runs) {
    // Starts are skipped by the check of runs, so the counter rises with ended lotteries alone.
    if (!runs && ++ended == 3) button.UnlockRandomSkin();
  });
  for (int won = 0; won < 3; ++won) button.UnlockRandomSkin();
  for (int frame = 0; frame < 5000 && ended < 4; ++frame) {
    Loop::RunFrame(0.01);
    // The button must be hidden exactly while a lottery runs, also in the frames between two
    // lotteries.
    EXPECT_NE(button.Object().IsActive(), shop.IsLotteryRunning());
  }
  EXPECT_EQ(ended, 4);
}

// A second animation starts while the first one has the counter enlarged. If it took the enlarged
// size as the size to return to, the counter would stay too big, so after 3 more seconds the scale
// must be exactly 1.
TEST_F(SkinShopTest, TheCoinCounterKeepsItsSizeWhenCoinsLandDuringItsPulse) {
  Rect& screen = AddObject("Shop view").Add<Canvas>().Area();
  screen.Object().SetActive(false);
  SkinShopView& view = screen.Object().Add<SkinShopView>();
  view.closeButton = screen.AddChild<Button>("Close", Layout::Fill());
  Rect& purse = screen.AddPanel("Purse", Layout::Fill());
  view.coinCounter = purse.Place();
  view.coinIcon = purse.AddPanel("Coin", Layout::Fill()).Place();
  CasualUIManager& shop = AddObject("Shop").Add<CasualUIManager>();
  shop.view = view;
  shop.skinShopCoinFly = screen.AddChild<Rect>("Coins", Layout::Fill()).Object().Add<CurrencyFlyFx>();
  shop.skinShopCoinFly->defaultConfig.visual.texture = "icons/coin";
  screen.Object().SetActive(true);
  Loop::RunFrame(0.01);
  shop.LaunchSkinShopCoinCounterRewardAnimation(view.closeButton->Place());
  // The coin lies inside the purse, so its size on the screen is the product of both scales. The
  // product shows a pulse on either of them.
  const auto shown = [&] { return purse.Place().Scale().x * view.coinIcon->Scale().x; };
  for (int frame = 0; shown() < 1.02f && frame < 300; ++frame) Loop::RunFrame(0.01);
  ASSERT_GT(shown(), 1) << "the counter must pulse, since a coin has landed";
  shop.LaunchSkinShopCoinCounterLockedAnimation();
  for (int frame = 0; frame < 300; ++frame) Loop::RunFrame(0.01);
  EXPECT_EQ(shown(), 1);
}

// The 100 coins are already saved when three coins start to fly, but the counter begins at 100 -
// 100 = 0 and follows the landings. One coin shows 33, two show 66 instead of 66.7, and the last
// one must reach the full 100 without a rest from rounding.
TEST_F(SkinShopTest, TheCoinCounterShowsWholeNumbersOfLandedCoins) {
  Rect& screen = AddObject("Shop view").Add<Canvas>().Area();
  screen.Object().SetActive(false);
  ResourceCoin& purse = screen.AddPanel("Purse", Layout::Fill()).Object().Add<ResourceCoin>();
  purse.text = screen.AddChild<Label>("Coins", Layout::Fill());
  CasualUIManager& shop = AddObject("Shop").Add<CasualUIManager>();
  shop.skinShopCoinFly = screen.AddPanel("Flying coins", Layout::Fill()).Object().Add<CurrencyFlyFx>();
  shop.skinShopCoinFly->defaultConfig.visual.texture = "icons/coin";
  shop.rewardAnimationData = {screen.Place(), purse.Place(), 3};
  screen.Object().SetActive(true);
  Loop::RunFrame(0.01);
  CurrencyManager::SetCurrency(100);
  shop.LaunchSkinShopCoinCounterRewardAnimation(nullptr, 100);
  std::vector<std::string> seen;
  // The frames last one millisecond, so that two landings hardly share a frame and no number in
  // between is missed.
  for (int frame = 0; frame < 3000; ++frame) {
    if (seen.empty() || seen.back() != purse.text->Text()) seen.push_back(purse.text->Text());
    Loop::RunFrame(0.001);
  }
  EXPECT_THAT(seen, testing::ElementsAre("0", "33", "66", "100"));
}

// The shop gets no view from the test and must work with the one that is in the scene. A second
// view with its own close button stands beside it, and a click there must leave the shop open.
TEST_F(SkinShopTest, AShopInTheSceneOpensWithoutAPopup) {
  SkinManager& skins = AddObject("Skins").Add<SkinManager>();
  skins.casualUiSkinItemPrefab = Cell();
  AddObject("Catalogue").Add<SkinDatabase>().loadAssets = [] {
    SkinDatabase::Assets all;
    all.push_back(std::make_unique<SkinData>());
    all.back()->m_SkinType = ESkinType::CURRENCY;
    return all;
  };
  Rect& screen = AddObject("Shop view").Add<Canvas>().Area();
  screen.Object().SetActive(false);
  SkinShopView& view = screen.Object().Add<SkinShopView>();
  GameObject& root = screen.Object().AddChild("Root");
  SkinParent& page = root.AddChild("Page").Add<SkinParent>();
  page.scroll = page.Object().AddChild("Balls").Add<ScrollArea>();
  view.rootObject = root;
  view.pageObjects = {page.Object()};
  view.tabNotifications = {nullptr};  // this tab has no badge
  screen.Object().SetActive(true);
  GameObject& spare = AddObject("Another view");
  spare.SetActive(false);
  // The button is assigned to the view and then copied to the variable, so both refer to the same
  // button.
  const Ref<Button> closesNothing = spare.Add<SkinShopView>().closeButton = spare.AddChild("Close").Add<Button>();
  spare.SetActive(true);
  CasualUIManager& shop = AddObject("Shop").Add<CasualUIManager>();
  shop.playObject = AddObject("Play");
  std::vector<bool> heard;
  shop.OnSkinShopStatusChanged.Add([&](bool open) { heard.push_back(open); });
  Loop::RunFrame(0.01);
  EXPECT_FALSE(view.IsOpen());
  // The second visit shows that closing leaves a state from which the shop opens again, and that
  // the page still has one cell instead of a second copy of the ball.
  for (int visit = 0; visit < 2; ++visit) {
    shop.OpenSkinShop(ETrackingEventActionFrom::MAINVIEW);
    shop.OpenSkinShop(ETrackingEventActionFrom::MAINVIEW);  // changes nothing
    closesNothing->Clicked.Raise();
    EXPECT_TRUE(view.IsOpen());
    EXPECT_FALSE(shop.playObject->IsActive());
    EXPECT_EQ(page.Skins().size(), 1U);
    shop.CloseSkinShop();
    EXPECT_FALSE(view.IsOpen());
    EXPECT_TRUE(shop.playObject->IsActive());
  }
  // Four calls opened the shop, but two of them found it open already and must not be announced.
  EXPECT_THAT(heard, testing::ElementsAre(true, false, true, false));

  shop.OpenSkinShop(ETrackingEventActionFrom::MAINVIEW);
  int dressed = 0;
  // The counting begins after the shop was opened, so that just the changes made while closing are
  // counted. Both calls below belong to closing and must not dress the ball twice.
  SkinManager::OnMCSkinChanged.Add(&skins, [&](const SkinData*) { ++dressed; });
  skins.OnSkinPanelClosed(false);
  shop.CloseSkinShop();
  EXPECT_EQ(dressed, 1) << "the ball must get its skin exactly once when the shop closes";
}

// The shop is closed in the middle of an animation that has enlarged the counter. The popup is
// used again on the next visit, so a scale left over from the first one would still be visible.
TEST_F(PopupTest, AReopenedShopHasItsCoinCounterInOriginalSize) {
  Templates().Add("Shop popup", [](GameObject& object) {
    object.Add<BoundPopupView>();
    GameObject& screen = object.AddChild("Shop");
    SkinShopView& view = screen.Add<SkinShopView>();
    view.rootObject = screen;
    view.closeButton = screen.AddChild("Back").Add<Button>();
    view.coinCounter = screen.AddChild("Purse").Place();
  });
  AddManager({.popups = {{.id = "skin-shop", .resourcesPath = "Shop popup"}}});
  CasualUIManager& shop = AddObject("Casual UI").Add<CasualUIManager>();
  AddObject("Scene").Add<ScenePopupBindings>().Bind("skin-shop", shop, &CasualUIManager::view);
  shop.OpenSkinShop(ETrackingEventActionFrom::MAINVIEW);
  Run(0.1);
  ASSERT_TRUE(shop.view);
  // This reference is kept from the first visit and is compared with the counter of the second
  // one.
  const Ref<Transform> purse = shop.view->coinCounter;
  shop.LaunchSkinShopCoinCounterLockedAnimation();
  Run(0.1);
  EXPECT_GT(purse->Scale().x, 1.1f);
  shop.CloseSkinShop();
  Run(0.1);
  shop.OpenSkinShop(ETrackingEventActionFrom::MAINVIEW);
  Run(0.1);
  ASSERT_EQ(shop.view->coinCounter, purse)
      << "the same coin counter must be used again, otherwise this test proves nothing";
  EXPECT_EQ(purse->Scale().x, 1);
}

// 3723 seconds are 1 * 3600 + 2 * 60 + 3. Below one hour the hours are left out, so 3599 gives 59
// * 60 + 59.
TEST_F(SkinShopTest, TheVideoButtonShowsTheWaitingTime) {
  GameObject& object = AddObject("Button");
  object.SetActive(false);  // there are no adverts in this test
  object.Add<Button>();
  RVSkinBuyButton& button = object.Add<RVSkinBuyButton>();
  button.rVTimeText = object.AddChild("Time").Add<Label>();
  button.UpdateBuyTimer(3723);
  EXPECT_EQ(button.rVTimeText->Text(), "01:02:03");
  button.UpdateBuyTimer(3599);
  EXPECT_EQ(button.rVTimeText->Text(), "59:59");
  EXPECT_NO_THROW(button.UpdateBuyTimer(-1)) << "a negative time must be allowed before the page was opened";
}

// The object is inactive throughout, so the reward of 100 coins must not depend on anything that
// is prepared when the button is shown.
TEST_F(SkinShopTest, AVideoPaysItsCoinsWhenItsPageWasNeverOpened) {
  GameObject& object = AddObject("Button");
  object.SetActive(false);
  CurrencyManager::SetCurrency(10);
  object.Add<CurrencyRVBuyButton>().OnRVFinished(true);
  EXPECT_EQ(CurrencyManager::GetCurrency(), 110);
}

// Black stands for a colour chosen in the scene. The button has to remember it before it shows
// that 10 coins are too few, and must bring it back when the currency changes to 300, with no
// other call to the button.
TEST_F(SkinShopTest, AnAffordablePriceKeepsTheColourOfTheScene) {
  GameObject& object = AddObject("Buy");
  object.SetActive(false);
  object.Add<Button>();
  const Ref<Label> price = object.AddChild("Price").Add<Label>();
  price->SetColor(Color::Black);
  object.Add<CurrencySkinBuyButton>().buyButtonTxt = price;
  CurrencyManager::SetCurrency(10);
  object.SetActive(true);
  EXPECT_NE(price->Color(), Color::Black);
  CurrencyManager::SetCurrency(300);
  EXPECT_EQ(price->Color(), Color::Black);
}

TEST_F(SkinShopTest, ALoadedVideoShowsItsButtonAndChangesNoOther) {
  SkinButtonHolder& holder = AddObject("Page").Add<SkinButtonHolder>();
  // The returned reference is to the button itself and not to an entry of skinBuyButtons, so it
  // stays valid when the vector grows.
  const auto add = [&](const char* name) -> SkinBuyButton& {
    GameObject& object = holder.Object().AddChild(name);
    object.Add<Button>();
    holder.skinBuyButtons.push_back(&object.Add<SkinBuyButton>());
    return *holder.skinBuyButtons.back();
  };
  const SkinBuyButton &coins = add("Coins"), &watched = add("Watched"), &video = add("Video");
  // This button cannot be pressed but is visible. It must not be taken for a missing one.
  watched.Object().Get<Button>()->SetInteractable(false);
  video.Object().SetActive(false);
  holder.OpenMissingButtons();
  EXPECT_EQ(coins.Place().Scale().x, 1);
  EXPECT_EQ(watched.Place().Scale().x, 1) << "a visible button must keep its size";
  EXPECT_TRUE(video.Object().IsActive());
  EXPECT_EQ(video.Place().Scale().x, 0) << "a button that appears must grow";
}

// The first call sets the scale to 0 and no frame runs afterwards. The second call must therefore
// set it to 1 itself, as the button would otherwise stay invisible beside its own animation.
TEST_F(SkinShopTest, AButtonWithItsOwnAnimationHasItsSizeImmediately) {
  SkinBuyButton& button = AddObject("Buy").Add<SkinBuyButton>();
  button.LaunchOpenAnimation();
  EXPECT_EQ(button.Place().Scale().x, 0) << "a button that appears must grow";
  button.Object().Add<TweenAnimation>();
  button.LaunchOpenAnimation();
  EXPECT_EQ(button.Place().Scale().x, 1);
}

TEST_F(SkinShopTest, OnlyABallOffersTheEquipButton) {
  GameObject& object = AddObject("Chest");
  SkinRewardButtonsTypeSwitch& buttons = object.Add<SkinRewardButtonsTypeSwitch>();
  buttons.chestClaimButtons = {object.AddChild("Claim").Add<Button>()};
  buttons.chestEquipButtons = {object.AddChild("Equip").Add<Button>()};
  int claimed = 0, equipped = 0;
  // The callbacks of this reward add 100 and the later ones add 1, so the sum tells which of them
  // ran. If the old one were still connected, the click below would give 101.
  buttons.ConfigureChestReward(true, [&] { claimed += 100; }, [&] { equipped += 100; });
  EXPECT_TRUE(buttons.chestEquipButtons[0]->Object().IsActive());
  buttons.ConfigureChestReward(false, [&] { ++claimed; }, [&] { ++equipped; });
  EXPECT_FALSE(buttons.chestEquipButtons[0]->Object().IsActive());
  // Without the equip button beside it, the claim button moves to the middle.
  EXPECT_EQ(buttons.chestClaimButtons[0]->Area().Position().x, 0);
  buttons.chestClaimButtons[0]->Clicked.Raise();
  EXPECT_EQ(claimed, 1) << "the callback of the earlier reward must not be called";

  buttons.chestClaimButtons.resize(3, buttons.chestClaimButtons[0]);  // for any layout
  buttons.chestEquipButtons.resize(3, buttons.chestEquipButtons[0]);
  // Once there are buttons for a reward without a choice, ClaimButton() returns one of these and
  // the usual claim button is hidden. A ball brings the usual pair back.
  buttons.onlyButtons.assign(3, object.AddChild("Only").Add<Button>());
  buttons.ConfigureChestReward(false, [&] { ++claimed; }, [&] { ++equipped; });
  EXPECT_EQ(buttons.ClaimButton().Get(), buttons.onlyButtons[0].Get());
  EXPECT_FALSE(buttons.chestClaimButtons[0]->Object().IsActive());
  buttons.onlyButtons[0]->Clicked.Raise();
  EXPECT_EQ(claimed, 2);
  buttons.ConfigureChestReward(true, [&] { ++claimed; }, [&] { ++equipped; });
  EXPECT_EQ(buttons.ClaimButton().Get(), buttons.chestClaimButtons[0].Get());
  const ConfigOverride noShop(KWZCasualUIConfig{.SkinShop = false});
  buttons.ConfigureChestReward(true, [&] { ++claimed; }, [&] { ++equipped; });
  EXPECT_FALSE(buttons.chestEquipButtons[0]->Object().IsActive())
      << "without a shop, the next start would take the ball off again";
}

// The hint is hidden at first and appears with the tap. It must outlast the update for the locked
// ball and the next frames, while LaunchOpenAnimation, which makes other buttons appear, must hide
// it.
TEST_F(SkinShopTest, ATapOnALockedBallShowsItsChallenge) {
  GameObject& page = AddObject("Page");
  AchievementSkinBuyButton& hint = page.AddChild("Hint").Add<AchievementSkinBuyButton>();
  hint.buyButtonTxt = hint.Object().AddChild("Text").Add<Label>();
  hint.ActivateBuyButton(false);  // as in the shop
  AchievementSkinData ball;
  hint.LaunchLockedAnimation();
  hint.UpdateBuyButton(ball);
  for (int i = 0; i < 3; ++i) Loop::RunFrame(0.01);
  EXPECT_TRUE(hint.Object().IsActive());
  hint.LaunchOpenAnimation();
  EXPECT_FALSE(hint.Object().IsActive());
}

TEST_F(SkinShopTest, ChallengesCountTheirProgress) {
  using Feats = SkinAchievementManager;
  const SkinChallenge levels = SkinChallenge::ThirtyLevel;
  // No challenge has this number. Its required value is the largest int, so no counted progress
  // gets past it.
  const int none = 12;
  EXPECT_EQ(Feats::GetCounterString(levels), "0 / 30");
  EXPECT_EQ(Feats::GetCounterString(SkinChallenge::SixFloors), std::nullopt);
  EXPECT_EQ(Feats::GetDescription(none), std::nullopt);
  EXPECT_EQ(Feats::GetRequiredValue(none), 2147483647);
  for (int i = 0; i < 30; ++i) Feats::IncreaseValue(levels);
  // Progress is a fraction of the required value, here 30 / 30.
  EXPECT_EQ(Feats::GetProgressValue(levels), 1);
  Feats::CheckResults();
  EXPECT_TRUE(Feats::IsChallengeDone(levels));
  EXPECT_TRUE(Feats::IsChallengeDone(9)) << "the challenge must also be found by its number";
  EXPECT_FALSE(Feats::IsChallengeDone(SkinChallenge::TenAccelerators));
  // A stored value of 2 does not mean done.
  Preferences::Set("SCD_11", 2);
  EXPECT_FALSE(Feats::IsChallengeDone(SkinChallenge::SixFloors));
  // ChallengeManager has its own record of finished challenges, so the same number is not done
  // there.
  EXPECT_FALSE(ChallengeManager::isChallengeDone(9));
}

}  // namespace
}  // namespace game
