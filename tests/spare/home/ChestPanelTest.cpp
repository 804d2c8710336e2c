/*
 * Drives a chest panel, built by hand from bare objects, through opening, tapping, closing and
 * reporting. The fixture wires three places into the panel while its object is inactive, and its
 * OnComplete subscriber counts the reports and keeps the latest list. The tests open the panel
 * with Init and raise button events directly. Where they press the close button and want the
 * report, they then run the game for 1.6 seconds, since the panel reports after a delay.
 */
#include "base/Errors.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "spare/home/ChestPanelView.h"
#include "spare/parts/TuftCurrencyExplosion.h"
#include "tests/game/common/helpers/KitTest.h"
#include "tests/game/run/adverts/AdNetwork.h"

namespace game {
namespace {

class ChestPanel : public KitTest {
 protected:
  ChestPanel() {
    Templates templates;
    // Both names must match those given to Template::Named below, since the panel gets its keys
    // and counters by name.
    templates.Add("Test key", [](GameObject& key) { key.Add<Rect>(); });
    templates.Add("Test counter", [](GameObject& object) {
      ChestCurrencyView& view = object.Add<ChestCurrencyView>();
      view.iconImage = object.AddChild("Icon").Add<Picture>();
      view.amountText = object.AddChild("Amount").Add<Label>();
    });
    Rect& screen = AddObject("Canvas").Add<Canvas>().Area().AddPanel("Panel", Layout::Fill());
    // The object is inactive while its parts are set, and the tests rely on Init to show it.
    screen.Object().SetActive(false);
    panel_ = screen.Object().Add<ChestPanelView>();
    panel_->topImage = screen.AddChild<Picture>("Top", Layout::Fill());
    panel_->currencyTemplate = Template::Named("Test counter");
    panel_->keyTemplate = Template::Named("Test key");
    panel_->currencyContainer = screen.AddPanel("Counters", Layout::Fill()).Place();
    panel_->keyContainer = screen.AddPanel("Keys", Layout::Fill()).Place();
    panel_->keyText = screen.AddChild<Label>("Text", Layout::Fill());
    panel_->rvButton = screen.AddChild<Button>("Video", Layout::Fill());
    panel_->closeButton = screen.AddChild<Button>("Close", Layout::Fill());
    panel_->currencyExplosion = screen.AddChild<TuftCurrencyExplosion>("Burst", Layout::Fill());
    // Three places, so Tap takes 0 to 2. Some tests below pass fewer or more chests than that on
    // purpose.
    for (int i = 0; i < 3; ++i) {
      Rect& place = screen.AddPanel("Chest", Layout::Fill());
      ChestItemView& item = place.Object().Add<ChestItemView>();
      item.button = place.AddChild<Button>("Button", Layout::Fill());
      item.rewardIconImage = place.AddChild<Picture>("Reward", Layout::Fill());
      item.rewardIconBigImage = place.AddChild<Picture>("Thing", Layout::Fill());
      item.rewardText = place.AddChild<Label>("Amount", Layout::Fill());
      item.chestIcon = place.AddPanel("Closed", Layout::Fill()).Object();
      panel_->chestItemViews.push_back(item);
    }
    // The panel must still be active while it reports. A later report replaces the list in given_,
    // so tests that open the panel again see the last result.
    panel_->OnComplete.Add([this](const std::vector<PanelChest>& chests) {
      ++completed_;
      EXPECT_TRUE(panel_->Object().IsActive());
      given_ = chests;
    });
  }
  // The subscriber captures this fixture, and its members are destroyed before the base class is.
  // It must be dropped here, or a late report would write to dead members.
  ~ChestPanel() override { panel_->OnComplete = {}; }  // the end of the game hides an open panel
  void Tap(int chest) { panel_->chestItemViews[static_cast<std::size_t>(chest)]->button->Clicked.Raise(); }

  const ChestPanelView::Currency coins_ = std::make_shared<ChestCurrency>();
  const ChestPanelView::Currency ball_ = std::make_shared<ChestCurrency>(ChestCurrency{.IsConsumable = false});
  Ref<ChestPanelView> panel_;
  std::vector<PanelChest> given_;
  int completed_ = 0;
};

TEST_F(ChestPanel, GivesTheOpenedRewardsAndRevealsTheRest) {
  // The reward does not follow from the tapped place: place 1 is tapped, yet the first entry, 120,
  // is expected. That entry ends in 1 and the others in 0, which makes the result predictable.
  panel_->Init(1, {coins_, ball_}, {{coins_, 120, "", 1}, {ball_, 1, "Ball7", 0}, {coins_, 5, "", 0}}, nullptr);
  EXPECT_FALSE(panel_->closeButton->Object().IsActive());
  Tap(1);
  Tap(1);
  Tap(0);  // without a key
  EXPECT_EQ(panel_->Keys(), 0);
  EXPECT_EQ(panel_->currencyContainer->Object().FindBelow<ChestCurrencyView>()->amountText->Text(), "120");
  EXPECT_TRUE(panel_->closeButton->Object().IsActive());
  panel_->closeButton->Clicked.Raise();
  // Closing opens every place at once, but the report must still hold just the one chest that was
  // paid for with a key.
  for (const Ref<ChestItemView>& item : panel_->chestItemViews) EXPECT_TRUE(item->Opened);
  EXPECT_EQ(completed_, 0) << "the player must see the other rewards before the panel closes";
  Run(1.6);
  EXPECT_EQ(completed_, 1);
  ASSERT_EQ(given_.size(), 1U);
  EXPECT_EQ(given_[0].Value, 120);
  EXPECT_FALSE(panel_->Object().IsActive());
  EXPECT_EQ(ChestPanelView::Instance(), panel_) << "the closed panel must still be found";
}

TEST_F(ChestPanel, CanBeClosedWhenOpenedWithoutAKey) {
  // Without a key there is nothing to tap, so the way out must be open from the start. Subscribers
  // then get an empty list.
  panel_->Init(0, {coins_}, {{coins_, 10, "", 1}}, nullptr);
  EXPECT_TRUE(panel_->closeButton->Object().IsActive());
  panel_->closeButton->Clicked.Raise();
  Run(1.6);
  EXPECT_EQ(completed_, 1);
  EXPECT_TRUE(given_.empty());
}

TEST_F(ChestPanel, CanBeLeftWhenKeysAreAddedOrRemoved) {
  panel_->Init(1, {coins_}, {{coins_, 10}, {coins_, 20}}, nullptr);
  // The close button follows the number of keys in both directions: 1 - 1 = 0 keys shows it, and 0
  // + 2 = 2 keys hides it again.
  panel_->RemoveKey();
  EXPECT_TRUE(panel_->closeButton->Object().IsActive());
  panel_->AddKeys(2);
  EXPECT_FALSE(panel_->closeButton->Object().IsActive());
  EXPECT_TRUE(panel_->keyText->Object().IsActive());
  Tap(0);
  EXPECT_EQ(panel_->Keys(), 1);
}

TEST_F(ChestPanel, RefusesAMissingCurrency) {
  // A null currency must be refused both in the list of currencies and inside a chest. The panel
  // has to stay hidden, so Init must check its arguments before it shows anything.
  EXPECT_THROW(panel_->Init(1, {nullptr}, {}, nullptr), base::ArgumentNullError);
  EXPECT_THROW(panel_->Init(1, {coins_}, {{nullptr, 1, "Ball7"}}, nullptr), base::ArgumentNullError);
  EXPECT_FALSE(panel_->Object().IsActive());
}

TEST_F(ChestPanel, WaitsForTheVideoThatBringsKeys) {
  auto provider = std::make_unique<AdNetwork>();
  // Taken before the move below. Moving the pointer leaves the provider where it is, so this
  // reference stays valid as long as the provider lives.
  const std::vector<std::function<void(bool)>>& shown = provider->shown;
  sdk::MorvikAds::Initialize(std::move(provider), true);
  AddObject("Adverts").Add<VortelAdsManager>();
  Run(0.1);
  // Both ways on from the panel, the video and closing, must be locked and unlocked together.
  const auto expectWaysOn = [this](bool interactable) {
    for (const Ref<Button>& way : {panel_->rvButton, panel_->closeButton}) {
      EXPECT_EQ(way->IsInteractable(), interactable);
    }
  };
  panel_->Init(1, {coins_}, {{coins_, 10}, {coins_, 10}}, nullptr);
  Tap(0);
  // The video is first broken off and then watched. After the failed one the next pass expects the
  // button back, so the player can try again; the watched one raises the keys from 0 to 3.
  for (const bool watched : {false, true}) {
    // An assertion, because without the click no callback would be recorded, and back() on an
    // empty vector is undefined.
    ASSERT_TRUE(panel_->rvButton->Object().IsActive());
    expectWaysOn(true);
    panel_->rvButton->Clicked.Raise();
    expectWaysOn(false);
    shown.back()(watched);
    Run(0.1);
  }
  expectWaysOn(true);
  EXPECT_EQ(panel_->Keys(), 3);
  // Five chests meet three places. With 3 keys none is left after the taps and with 4 one is, and
  // in both cases no video may be offered. Init is also called here while the panel is still open.
  for (const int keys : {3, 4}) {
    panel_->Init(keys, {coins_}, std::vector<PanelChest>(5, {coins_, 10}), nullptr);
    for (const int chest : {0, 1, 2}) Tap(chest);
    EXPECT_FALSE(panel_->rvButton->Object().IsActive())
        << "the panel has no place for further chests, so no video is offered";
    EXPECT_TRUE(panel_->closeButton->Object().IsActive());
  }
  sdk::MorvikAds::Close();
}

TEST_F(ChestPanel, ReportsTheRewardsWhenItsScreenIsHiddenFirst) {
  const Ref<GameObject> screen = panel_->FindAbove<Canvas>()->Object();
  int openings = 0;
  // The screen is hidden once with the panel open and once during the delay after closing. Each
  // opening must be reported exactly once, at the moment of hiding, and the run of 1.6 seconds
  // shows that the delayed close does not report it again.
  for (const bool isClosing : {false, true}) {
    screen->SetActive(true);
    panel_->Init(2, {coins_}, {{coins_, 10, "", 1}, {coins_, 10, "", 1}}, nullptr);
    Tap(0);
    if (isClosing) panel_->closeButton->Clicked.Raise();
    screen->SetActive(false);
    EXPECT_EQ(completed_, ++openings);
    EXPECT_EQ(given_.size(), 1U);
    Run(1.6);
    EXPECT_EQ(completed_, openings);
  }
}

TEST_F(ChestPanel, ReopeningInACompleteSubscriberKeepsTheResultOfOthers) {
  std::size_t heard = 0;
  // Subscribed before the next one, so the panel is already open again when that one is called. It
  // must still receive the one chest of the first round, not the emptied list of the new one.
  panel_->OnComplete.Add([this](const auto&) { panel_->Init(1, {coins_}, {{coins_, 5, "", 1}}, nullptr); });
  panel_->OnComplete.Add([&heard](const std::vector<PanelChest>& chests) { heard = chests.size(); });
  panel_->Init(1, {coins_}, {{coins_, 10, "", 1}}, nullptr);
  Tap(0);
  panel_->closeButton->Clicked.Raise();
  Run(1.6);
  EXPECT_EQ(heard, 1U);
  // The panel stays open at the end of this test, so the fixture's destructor also has to drop the
  // subscriber that refers to the local variable heard.
  EXPECT_TRUE(panel_->Object().IsActive());
}

TEST_F(ChestPanel, CanBeReusedWithFewerChestsThanPlaces) {
  for (int round = 0; round < 2; ++round) {
    panel_->Init(3, {coins_}, {{coins_, 10, "", 1}}, coins_);
    EXPECT_EQ(panel_->Keys(), 3);
    // All places are tapped, so the test need not know which one holds the chest. One of three
    // keys is spent, which leaves 2, and the second round must start with 3 again.
    for (const int chest : {0, 1, 2}) Tap(chest);
    EXPECT_EQ(panel_->Keys(), 2) << "an empty place must not cost a key";
    panel_->closeButton->Clicked.Raise();
    Run(1.6);
    EXPECT_EQ(given_.size(), 1U);
  }
  EXPECT_EQ(completed_, 2);
}

}  // namespace
}  // namespace game
