#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/meta/rewards/chests/spare/ChestPanelView.h"
#include "game/ui/kits/TuftCurrencyExplosion.h"
#include "tests/game/kits/KitTest.h"

namespace game {
namespace {

class ChestPanel : public KitTest {
 protected:
  ChestPanel() {
    Templates templates;
    templates.Add("Test key", [](GameObject& key) { key.Add<Rect>(); });
    templates.Add("Test counter", [](GameObject& object) {
      ChestCurrencyView& view = object.Add<ChestCurrencyView>();
      view.iconImage = object.AddChild("Icon").Add<Picture>();
      view.amountText = object.AddChild("Amount").Add<Label>();
    });
    Rect& screen = AddObject("Canvas").Add<Canvas>().Area().AddPanel("Panel", Layout::Fill());
    screen.Object().SetActive(false);
    panel = screen.Object().Add<ChestPanelView>();
    panel->topImage = screen.AddChild<Picture>("Top", Layout::Fill());
    panel->currencyTemplate = Template::Named("Test counter");
    panel->keyTemplate = Template::Named("Test key");
    panel->currencyContainer = screen.AddPanel("Counters", Layout::Fill()).Place();
    panel->keyContainer = screen.AddPanel("Keys", Layout::Fill()).Place();
    panel->keyText = screen.AddChild<Label>("Text", Layout::Fill());
    panel->rvButton = screen.AddChild<Button>("Video", Layout::Fill());
    panel->closeButton = screen.AddChild<Button>("Close", Layout::Fill());
    panel->currencyExplosion = screen.AddChild<TuftCurrencyExplosion>("Burst", Layout::Fill());
    for (int i = 0; i < 3; ++i) {
      Rect& place = screen.AddPanel("Chest", Layout::Fill());
      ChestItemView& item = place.Object().Add<ChestItemView>();
      item.button = place.AddChild<Button>("Button", Layout::Fill());
      item.rewardIconImage = place.AddChild<Picture>("Reward", Layout::Fill());
      item.rewardIconBigImage = place.AddChild<Picture>("Thing", Layout::Fill());
      item.rewardText = place.AddChild<Label>("Amount", Layout::Fill());
      item.chestIcon = place.AddPanel("Closed", Layout::Fill()).Object();
      panel->chestItemViews.push_back(item);
    }
    panel->OnComplete.Add([this](const std::vector<PanelChest>& chests) {
      ++completed;
      given = chests;
    });
  }
  void Tap(int chest) { panel->chestItemViews[static_cast<std::size_t>(chest)]->button->Clicked.Raise(); }

  const ChestPanelView::Currency coins = std::make_shared<ChestCurrency>();
  const ChestPanelView::Currency ball = std::make_shared<ChestCurrency>(ChestCurrency{.IsConsumable = false});
  Ref<ChestPanelView> panel;
  std::vector<PanelChest> given;
  int completed = 0;
};

TEST_F(ChestPanel, GivesWhatThePlayerOpenedAndShowsTheRest) {
  panel->Init(1, {coins, ball}, {{coins, 120, "", 1}, {ball, 1, "Ball7", 0}, {coins, 5, "", 0}}, nullptr);
  EXPECT_FALSE(panel->closeButton->Object().IsActive());
  Tap(1);
  Tap(1);
  Tap(0);  // without a key
  EXPECT_EQ(panel->Keys(), 0);
  EXPECT_EQ(panel->currencyContainer->Object().FindBelow<ChestCurrencyView>()->amountText->Text(), "120");
  EXPECT_TRUE(panel->closeButton->Object().IsActive());
  panel->closeButton->Clicked.Raise();
  for (const Ref<ChestItemView>& item : panel->chestItemViews) EXPECT_TRUE(item->Opened);
  EXPECT_EQ(completed, 0) << "the player looks at them";
  Run(1.6);
  EXPECT_EQ(completed, 1);
  ASSERT_EQ(given.size(), 1U);
  EXPECT_EQ(given[0].Value, 120);
  EXPECT_FALSE(panel->Object().IsActive());
}

TEST_F(ChestPanel, CanBeUsedAgainAndWithFewerChestsThanPlaces) {
  for (int round = 0; round < 2; ++round) {
    panel->Init(3, {coins}, {{coins, 10, "", 1}}, coins);
    EXPECT_EQ(panel->Keys(), 3);
    for (const int chest : {0, 1, 2}) Tap(chest);
    EXPECT_EQ(panel->Keys(), 2) << "an empty place takes no key";
    panel->closeButton->Clicked.Raise();
    Run(1.6);
    EXPECT_EQ(given.size(), 1U);
  }
  EXPECT_EQ(completed, 2);
}

}  // namespace
}  // namespace game
