// A minimal older shop with a row of balls.
#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollArea.h"
#include "game/common/helpers/TweenAnimation.h"
#include "game/home/ballshop/SkinBuyButtons.h"
#include "game/home/ballshop/SkinManager.h"
#include "game/home/ballshop/SkinParent.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/flow/FSMManager.h"
#include "game/save/CurrencyManager.h"
#include "spare/home/ShopButton.h"
#include "spare/home/SideScrollPanel.h"
#include "spare/home/SkinsNotification.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

// Each call of add makes a new item, so add(1) after the purchase knows nothing of the item called
// first and can be unblocked only by what was stored.
TEST_F(KitTest, APurchaseInTheOlderMenuIsStored) {
  const auto add = [](int number) -> ShopButton& {
    ShopButton& item = AddObject("Item").Add<ShopButton>();
    item.iD = number;
    item.price = 60;
    return item;
  };
  // The item with iD 0 belongs to the player from the start, without coins or a purchase.
  EXPECT_TRUE(add(0).IsUnblocked());
  CurrencyManager::SetCurrency(100);
  ShopButton& first = add(1);
  // 100 - 60 leaves 40 coins, too few for the next item at 60.
  first.BuySkin();
  EXPECT_TRUE(first.IsUnblocked());
  first.BuySkin();
  add(2).BuySkin();
  EXPECT_EQ(CurrencyManager::GetCurrency(), 40)
      << "only the first purchase costs coins: the second is owned, and the third too expensive";
  EXPECT_TRUE(add(1).IsUnblocked()) << "the purchase must be stored";
  EXPECT_FALSE(add(2).IsUnblocked());
}

TEST_F(KitTest, TheOlderMenuMovesItsMarkToTheItemInUse) {
  SkinManager& skins = AddObject("Skins").Add<SkinManager>();
  Rect& mark = AddObject("Mark").Add<Rect>();
  // Away from the origin, so the check below proves that the mark is placed anew in its item and
  // does not keep its old offset.
  mark.SetPosition({300, 20});
  const auto add = [&mark](int number) -> ShopButton& {
    ShopButton& item = AddObject("Item").Add<ShopButton>();
    item.iD = number;
    item.selectBg = mark.Place();
    return item;
  };
  // Both items share one mark, so the item that is not in use must leave it alone.
  add(0);
  const ShopButton& worn = add(1);
  skins.currentSkin = 1;
  Loop::RunFrame(0.01);
  EXPECT_EQ(mark.Place().Parent().Get(), &worn.Place());
  EXPECT_EQ(mark.Position(), Vec2());
}

TEST_F(KitTest, TheOlderMenuStopsAtTheNearestItem) {
  const SkinManager& skins = AddObject("Skins").Add<SkinManager>();
  // Builds a menu with the given number of items, numbered from 0, and activates it when all parts
  // are set, since it reads its items and its stored choice when it starts.
  const auto addMenu = [](int things) -> SideScrollPanel& {
    GameObject& object = AddObject("Menu");
    object.SetActive(false);
    SideScrollPanel& menu = object.Add<SideScrollPanel>();
    menu.skinType = SideScrollPanel::SkinType::Splash;
    menu.nativeContainer = object.AddChild("Placed").Add<Rect>();
    menu.scrollableContainer = object.AddChild("Shown").Add<Rect>();
    for (Ref<Button>* button : {&menu.applyButton, &menu.closeButton, &menu.buyButton}) {
      *button = object.AddChild("Button").Add<Button>();
    }
    menu.description = object.AddChild("Description");
    for (int i = 0; i < things; ++i) {
      GameObject& thing = menu.nativeContainer->Object().AddChild("Thing");
      thing.Add<Rect>();
      ShopButton& item = thing.Add<ShopButton>();
      item.iD = i;
      item.price = 60;
      // Makes the item change currentSkinPlatform, which the checks below read, and not
      // currentSkin.
      item.isPlatform = true;
    }
    object.SetActive(true);
    return menu;
  };
  const auto frames = [](int count) {
    for (; count > 0; --count) Loop::RunFrame(1.0 / 60);
  };
  CurrencyManager::SetCurrency(100);
  SideScrollPanel& menu = addMenu(4);
  frames(2);
  Input::Report(Input::Touch::Press, {400, 100});
  frames(1);
  // The finger moves by 212.5 - 400 = -187.5 and the row by twice that, -375. With items 250 apart
  // this is 1.5 items, exactly between two of them.
  Input::Report(Input::Touch::Move, {212.5f, 100});  // the row moves twice as far
  frames(60);
  EXPECT_NEAR(menu.scrollableContainer->Position().x, -375, 1);
  EXPECT_EQ(menu.Chosen(), 2) << "a position between two items must be rounded to the even one";
  Input::Report(Input::Touch::Release, {212.5f, 100});
  // After the release the row glides to the chosen item: 2 * -250 = -500.
  frames(60);
  EXPECT_NEAR(menu.scrollableContainer->Position().x, -500, 1);
  // The second press comes without a release. The jump from 400 to 800 must not count as a drag,
  // or the row would move by 800.
  for (const float place : {400.0f, 800.0f}) {  // another finger takes over
    Input::Report(Input::Touch::Press, {place, 100});
    frames(60);
    EXPECT_NEAR(menu.scrollableContainer->Position().x, -500, 1);
  }
  Input::Report(Input::Touch::Release, {800, 100});
  frames(1);
  // Item 2 is not owned yet, so the menu shows its description and hides the button that applies
  // it.
  EXPECT_TRUE(menu.description->IsActive());
  EXPECT_FALSE(menu.applyButton->Object().IsActive());
  menu.UpdatePanel();  // returns to the item in use
  frames(60);
  EXPECT_FALSE(menu.description->IsActive());
  // A drag by -250 moves the row by -500, to item 2 again, so that the buttons below act on an
  // item that is tried on but not bought.
  Input::Report(Input::Touch::Press, {400, 100});
  frames(1);
  Input::Report(Input::Touch::Move, {150, 100});
  frames(60);
  Input::Report(Input::Touch::Release, {150, 100});
  frames(60);

  menu.closeButton->Clicked.Raise();
  EXPECT_EQ(skins.currentSkinPlatform, 0) << "closing the menu must undo a ball that was only tried on";
  // The menu still has item 2 chosen after closing. Buying it costs 60 of 100 coins and puts it to
  // use at once.
  menu.buyButton->Clicked.Raise();
  EXPECT_EQ(CurrencyManager::GetCurrency(), 40);
  EXPECT_EQ(skins.currentSkinPlatform, 2);
  EXPECT_TRUE(menu.applyButton->Object().IsActive());
  EXPECT_FALSE(menu.buyButton->IsInteractable()) << "a bought item cannot be bought again";
  menu.applyButton->Clicked.Raise();
  EXPECT_EQ(Preferences::GetInt("SMenu_Splash"), 2);
  // A new menu must start at the item that the apply button stored, not at the first one.
  EXPECT_EQ(addMenu(4).Chosen(), 2);

  const SideScrollPanel& empty = addMenu(0);
  // Without items there is nothing to choose, apply or buy, and the clicks must simply do nothing.
  for (const auto& button : {empty.applyButton, empty.closeButton, empty.buyButton}) button->Clicked.Raise();
}

TEST_F(KitTest, AMenuHasABadgeForANewBallUnlessDisabled) {
  SkinDatabase& skins = AddObject("Skins").Add<SkinDatabase>();
  // Replaces the real assets by two balls, so the result does not depend on the game's data. The
  // caller owns the list, which is made anew for each call.
  skins.loadAssets = [] {
    SkinDatabase::Assets all;
    for (const int id : {0, 34}) {
      all.push_back(std::make_unique<SkinData>());
      all.back()->m_ID = id;
    }
    return all;
  };
  GameObject &menu = AddObject("Menu"), &badge = AddObject("Badge");
  SkinsNotification& notification = menu.Add<SkinsNotification>();
  notification.root = badge;
  // The badge is updated when the game enters the main menu, so each check raises that change and
  // gives the component two frames to react.
  const auto isShownInMenu = [&badge] {
    FSMManager::onGamePhaseChanged.Raise(GamePhase::SUCCESS, GamePhase::MAIN_MENU);
    for (int frame = 0; frame < 2; ++frame) Loop::RunFrame(0.01);
    return badge.IsActive();
  };
  EXPECT_FALSE(isShownInMenu());
  notification.SetEnabled(false);
  // Unlocked while the notification is disabled. It must find the new ball later from the state of
  // the database, as it may have missed the unlocking itself.
  skins.GetSkinData(34)->Unlock();
  EXPECT_FALSE(isShownInMenu());
  notification.SetEnabled(true);
  EXPECT_TRUE(isShownInMenu());
}

}  // namespace
}  // namespace game
