// The interface of the second mode in its own scene, controlled by the same commands as in the game.
#include "engine/platform/Clock.h"
#include "engine/platform/Window.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/CanvasPlace.h"
#include "game/island/SystemEventHandler.h"
#include "game/island/panels/BottomBar.h"
#include "game/island/panels/EventCollectionBar.h"
#include "game/island/panels/EventNavButton.h"
#include "game/island/panels/MasterStore.h"
#include "game/island/panels/PanelCloudController.h"
#include "game/island/panels/PanelMenuController.h"
#include "game/island/panels/PanelOpponentController.h"
#include "game/island/panels/PanelShopController.h"
#include "game/island/panels/PanelStartController.h"
#include "game/island/panels/PanelSymbolRewardsController.h"
#include "game/island/panels/RaidNotificationPopup.h"
#include "game/island/panels/ScreenNotifier.h"
#include "game/parts/islandcommands/GSUIEffectManager.h"
#include "game/parts/islandcommands/GSUIEventHandler.h"
#include "game/parts/islandcommands/GSUITutorialHandler.h"
#include "game/parts/islandcommands/GSUITutorialTag.h"
#include "game/parts/islandcommands/GSUIWorldTag.h"
#include "game/parts/islandcommands/RewardCounter.h"
#include "game/parts/islandcommands/TutorialTextContainer.h"
#include "tests/scenes/island/Rounds.h"

namespace game {
namespace {

class CommandsTest : public RoundTest {
 protected:
  CommandsTest() {
    SymbolCollectionEvent::Instance().SetData(Economy::Current());
    player_.cashResource.visibleAmount = player_.cashResource.amount;
    for (const char* panel : {"PanelShop", "PanelStart", "PanelMenu"}) Send("UI", "OPEN", panel);
  }
  static void Send(const char* channel, const char* action, const std::string& parameter = "") {
    GSEvents::Tower().TriggerEvent(channel, action, parameter);
  }
  int Count(const std::string& command) const { return rounds->Count(command); }
  PlayerInfo& player_ = PlayerInfo::Instance();
};

TEST_F(CommandsTest, RewardsFlyToTheirCounter) {
  const int before = player_.cashResource.visibleAmount;
  Send("SYSTEM", "ADD", "CASH|45");
  Send("UI", "COLLECT_ITEM", "CASH|45|500;900;0|true|true|true");
  EXPECT_EQ(player_.cashResource.visibleAmount, before);
  EXPECT_TRUE(RunUntil(4, [&] { return player_.cashResource.visibleAmount == before + 45; }));
  EXPECT_EQ(Count("SOUND PLAY_SFX REWARD_FLY"), 20);
  Run(1);
  EXPECT_EQ(player_.cashResource.visibleAmount, player_.cashResource.amount);
  for (const char* nothing : {"CASH|0|500;900;0|true|true|true", "CASH|-5|500;900;0|true|true|true"}) {
    Send("UI", "COLLECT_ITEM", nothing);
    Run(1);
    EXPECT_EQ(player_.cashResource.visibleAmount, player_.cashResource.amount) << nothing;
  }
  EXPECT_EQ(Count("SOUND PLAY_SFX REWARD_SHOW"), 1);
}

TEST_F(CommandsTest, ARewardIsCountedWhileItsCounterIsHidden) {
  player_.energyResource.UpdateVisibleAmount();
  First<BottomBar>()->SetLayout(BottomBar::Layout::Attack);
  Run(0.5);
  Send("SYSTEM", "ADD", "ENERGY|70");  // as after a late answer of the store
  Send("UI", "COLLECT_ITEM", "ENERGY|70|500;900;0|true|true|true");
  Run(0.5);
  EXPECT_EQ(player_.energyResource.visibleAmount, player_.energyResource.amount);
}

TEST_F(CommandsTest, BoughtEnergyIsAddedToEnergyThatTimeHasRefilled) {
  player_.energyResource.amount = 30;
  player_.lastEnergyUpdate = Date::UtcNow().AddSeconds(-2.5 * 3600);
  Send("SYSTEM", "ADD", "ENERGY|40");
  EXPECT_EQ(player_.energyResource.amount, 30 + 2 * player_.energyFillAmount + 40);
}

TEST_F(CommandsTest, TheRewardCounterShowsTheCollectedAmount) {
  const Ref<Label> text = First<GSUIEffectManager>()->counter->text;
  Send("UI", "COLLECT_ITEM", "CASH|1200|500;900;0");
  Send("UI", "COLLECT_COUNTER", "1200");
  Send("UI", "COLLECT_ITEM", "STAR|1|500;900;0");  // from another source
  Run(0.5);
  EXPECT_EQ(text->Text(), "<sprite name=\"icons/cash!\"> 1200");
  Send("UI", "COLLECT_COUNTER", "7|2");
  Run(2);
  EXPECT_EQ(text->Text(), "14");
}

TEST_F(CommandsTest, TheLargestAmountFitsBetweenTheButtons) {
  const Ref<RewardCounter> counter = First<GSUIEffectManager>()->counter;
  Send("UI", "COLLECT_ITEM", "CASH|3000000|500;900;0");
  Send("UI", "COLLECT_COUNTER", "30000|100");
  float widest = 0;
  for (int i = 0; i < 130; ++i) {
    Run(0.02);
    widest = std::max(widest, counter->text->TextSize().x * counter->Place().Scale().x);
  }
  EXPECT_GT(widest, 700);
  EXPECT_LT(widest, 800);
}

TEST_F(CommandsTest, ALessonWithoutItsTargetIsDroppedAndBlocksNothing) {
  std::vector<GSUITutorialItem> steps(1);
  steps[0].id = "note";
  steps[0].pointerObjectTag = "nobody";
  steps[0].IsCoverClickToNext = true;
  First<GSUITutorialHandler>()->tutorialItems = &steps;
  Send("UI", "CLOSE_ALL");
  Send("TUTORIAL", "PLAY", "note");
  Run(0.5);
  EXPECT_EQ(Count("UI FRONT_BLOCKER SHOW"), 1);
  EXPECT_FALSE(First<GSUIEventHandler>()->frontCover->IsActive());
}

TEST_F(CommandsTest, ALessonShowsItsTextAndHandAtTheConfiguredPlace) {
  const Ref<GSUITutorialHandler> lessons = First<GSUITutorialHandler>();
  Rect& bubble = lessons->Get<Rect>()->AddPanel("Corner", Layout::TopRight({300, 100}, {40, 70}));
  auto& speech = bubble.Object().Add<TutorialTextContainer>();
  speech.text = bubble.AddChild<Label>("Text", Layout::Fill());
  lessons->textContainers.push_back(speech);
  Rect& hand = lessons->Get<Rect>()->AddPanel("Shake", Layout::At({0, 0.5f}, {90, 90}, {60, 0}));
  lessons->cursors.push_back(hand);
  lessons->isGentle = false;
  std::vector<GSUITutorialItem> steps(3);
  steps[0].id = steps[0].tutorialText = "tour";
  steps[0].tutorialTextContainer = "Corner";
  steps[0].containerOffset = {-30, -50, 0};
  steps[1].id = "gesture";
  steps[1].IsPointerFocusToPopup = true;  // without an object to point at
  steps[1].tutorialCursor = "Shake";
  steps[1].cursorOffset = {20, 10, 0};
  steps[2].id = "low";
  steps[2].pointerObjectTag = "play";  // at the lower edge
  steps[2].cursorOffset = {60, -70, 0};
  lessons->tutorialItems = &steps;
  const Vec2 place = bubble.Center() + Vec2{-30, -50}, shown = hand.Center() + Vec2{20, 10};
  for (int times = 1; times <= 2; ++times) {
    Send("TUTORIAL", "PLAY", "tour");
    Run(0.5);
    lessons->StartRoutine(lessons->MakeTutorialScreen("tour"));  // again
    Run(0.5);
    EXPECT_TRUE(bubble.Object().IsActive());
    EXPECT_LT((bubble.Center() - place).Length(), 1) << times;
    Send("TUTORIAL", "PLAY", "gesture");
    Run(0.5);
    EXPECT_TRUE(hand.Object().IsActive());
    EXPECT_LT((hand.Center() - shown).Length(), 1) << times;
  }
  Send("TUTORIAL", "PLAY", "low");
  const auto tags = All<GSUITutorialTag>();
  const auto play = std::ranges::find(tags, "play", [](const auto& tagged) { return tagged->GetTag(); });
  for (const int height : {1920, 1440}) {  // the phone is unfolded
    Window::Pretend(1080, height);
    Run(0.5);
    const Vec2 away = lessons->cursors.front()->Center() - (*play)->Get<Rect>()->Center();
    EXPECT_LT((away - Vec2{60, -70}).Length(), 1) << height;
  }
  Window::Pretend(1080, 1920);
}

TEST_F(CommandsTest, AnItemFliesAcrossTheScreenAndDisappears) {
  const Ref<GSUIEffectManager> effects = First<GSUIEffectManager>();
  const auto shown = [&] { return effects->container->Children().size(); };
  effects->ShowItem("cash", "200;300;0", "800;900;0", 0.5f, true);
  ASSERT_EQ(shown(), 1u);
  const Ref<Rect> item = effects->container->Children().front()->Get<Rect>();
  EXPECT_NEAR(item->Center().x, 200, 1);
  Run(0.45);
  EXPECT_GT(item->Center().x, 700);
  Run(0.2);
  EXPECT_EQ(shown(), 0u);
  effects->ShowItem("gold", "200;300;0", "800;900;0", 0.5f, true);
  EXPECT_EQ(shown(), 0u);
}

TEST_F(CommandsTest, AnObjectMovedToTheEffectsKeepsItsPlaceOnTheScreen) {
  const Ref<GSUIEffectManager> effects = First<GSUIEffectManager>();
  Rect& corner = First<PanelMenuController>()->Get<Rect>()->AddPanel("Corner", Layout::TopRight({300, 200}, {40, 70}));
  corner.Place().SetScale(0.5f);
  Rect& prize = corner.AddPanel("Prize", Layout::At({0, 1}, {100, 50}, {10, 20}));
  prize.Place().SetLocalPosition({15, -5, 0});
  prize.Object().Add<GSUIWorldTag>().tag = "prize";
  const Vec2 from = prize.ToCanvas({}), to = prize.ToCanvas(prize.Size());
  Send("UI", "EFFECT_TAGGED", "prize");
  EXPECT_EQ(prize.Place().Parent(), effects->container);
  EXPECT_LT((prize.ToCanvas({}) - from).Length(), 0.1f);
  EXPECT_LT((prize.ToCanvas(prize.Size()) - to).Length(), 0.1f);
}

TEST_F(CommandsTest, ButtonsReportTheirTargetScreen) {
  Send("UI", "SET_DATA_TO", "PanelMenu|MODE|shop");
  First<PanelMenuController>()->OnBottomButton("build");
  EXPECT_EQ(Count("SYSTEM BUTTON_MUTED shop|build|build"), 1);
  First<BottomBar>()->SetLayout(BottomBar::Layout::Base);
  First<BottomBar>()->OnBtnPlay();
  EXPECT_EQ(Count("SYSTEM BUTTON build|play|lobby"), 1);
  const LogCapture log;
  Send("SYSTEM", "BUTTON", "shop");
  EXPECT_TRUE(log.Has("TriggerEventSYSTEM:BUTTON:shop"));
}

TEST_F(CommandsTest, AnInvalidCommandChangesNothingAndIsLogged) {
  const int cash = player_.cashResource.amount, energy = player_.energyResource.amount;
  const std::vector<std::pair<const char*, const char*>> commands = {
      {"ADD", "CASH|12x"}, {"ADD", "CASH|"}, {"ADD", "ENERGY"}, {"CHECK_REMOTE_CONFIG", ""}, {"ENABLE", "99"}};
  for (const auto& [action, parameter] : commands) {
    const LogCapture log;
    Send("SYSTEM", action, parameter);
    EXPECT_TRUE(log.Has(Format("TriggerEventSYSTEM:{}:{}", action, parameter))) << action << parameter;
  }
  EXPECT_EQ(player_.cashResource.amount, cash);
  EXPECT_EQ(player_.energyResource.amount, energy);
}

TEST_F(CommandsTest, AMissingFieldIsLogged) {
  const LogCapture log;
  Send("SYSTEM", "ADD", "ENERGY");
  EXPECT_TRUE(log.Has("Error: a field is missing")) << log.text;
}

TEST_F(CommandsTest, APanelIgnoresCommandsForOtherPanels) {
  const LogCapture log;
  Send("UI", "SET_DATA_ALL", "HIDE");
  EXPECT_FALSE(log.Has("TriggerEvent")) << log.text;
}

TEST_F(CommandsTest, AButtonShowsWhenItsVideoIsNotAvailable) {
  player_.energyResource.Add(5, true);
  Run(0.2);
  for (const Ref<GameObject>& button :
       {First<PanelStartController>()->btnRvHammer, First<PanelShopController>()->buttonRewardBanner}) {
    const bool turns = std::ranges::any_of(button->FindAllBelow<Picture>(), [](const Ref<Picture>& picture) {
      return picture->IsEnabled() && (picture->Place().LocalRotation() * Vec3{1, 0, 0}).x < 0.9f;
    });
    EXPECT_TRUE(turns) << "the loading wheel does not turn on " << button->Name();
  }
}

// Without adverts, the run would wait for an answer for ever.
TEST_F(CommandsTest, AnAdvertCommandAlwaysGetsAnAnswer) {
  Send("SYSTEM", "AD_RV", "video|CORE|SET|a|b");
  Send("SYSTEM", "AD_IS", "break|CORE|AFTER");
  Send("SYSTEM", "AD_IS", "silent");
  EXPECT_EQ(Count("CORE SET a|b|false"), 1);
  EXPECT_EQ(Count("CORE AFTER false"), 1);

  const LogCapture log;
  const std::size_t before = rounds->sent.size();
  Send("SYSTEM", "AD_RV", "video|CORE");  // the video is shown nevertheless
  EXPECT_EQ(rounds->sent.size(), before + 1) << "without an action, no answer may be sent";
  EXPECT_FALSE(log.Has("TriggerEvent")) << log.text;
}

TEST_F(CommandsTest, APurchaseIsDeliveredOnceAlsoAfterAKill) {
  const int before = player_.energyResource.amount;
  Send("SYSTEM", "SHOP", "PURCHASE|hammerpack2");
  EXPECT_TRUE(RunUntil(3, [&] { return player_.energyResource.amount != before; }));
  EXPECT_EQ(player_.energyResource.amount, before + 70);
  EXPECT_TRUE(MasterStore::Paid().empty());

  MasterStore::Instance().Buy("hammerpack1", [](bool) {});  // without a handler for the purchase
  Run(2);
  EXPECT_EQ(MasterStore::Paid().size(), 1);
  const Ref<SystemEventHandler> system = First<SystemEventHandler>();
  system->SetEnabled(false);
  system->Object().Add<SystemEventHandler>();  // the next start
  Run(0.1);
  EXPECT_EQ(player_.energyResource.amount, before + 95);
  EXPECT_TRUE(MasterStore::Paid().empty());
  player_.LoadData(true);  // as each start does during the first lessons
  EXPECT_EQ(player_.energyResource.amount, before + 95);
}

TEST_F(CommandsTest, APaidPackGivesTheAmountForWhichThePlayerPaid) {
  const Ref<SystemEventHandler> system = First<SystemEventHandler>();
  const int energy = player_.energyResource.amount, cash = player_.cashResource.amount;
  system->SetEnabled(false);
  // The second pack was stored by an earlier release. The others are no longer for sale.
  Preferences::Set("MasterPaidPurchases", "hammerpack6:4500|hammerpack1|com.game.hammerpack7:9000|cashpack9:12");
  system->Object().Add<SystemEventHandler>();
  Run(0.1);
  EXPECT_EQ(player_.energyResource.amount, energy + 4500 + 25 + 9000);
  EXPECT_EQ(player_.cashResource.amount, cash + 12);
  EXPECT_TRUE(MasterStore::Paid().empty());
}

TEST_F(CommandsTest, AShopPackGivesItsListedAmount) {
  ShopPacks& packs = ShopPacks::Instance();
  const ShopPacks usual = packs;
  packs._energyIAPDatas.push_back({"starter", "$1", 7});
  packs._cashIAPDatas.push_back({"cashhammer", "$1", 300});
  const int energy = player_.energyResource.amount, cash = player_.cashResource.amount;
  for (const char* id : {"starter", "cashhammer"}) First<PanelShopController>()->GetRewards(id);
  EXPECT_EQ(player_.energyResource.amount, energy + 7);
  EXPECT_EQ(player_.cashResource.amount, cash + 300);
  packs = usual;
}

TEST_F(CommandsTest, TheShopShowsTheTimeToItsNextVideo) {
  const Ref<PanelShopController> shop = First<PanelShopController>();
  Send("UI", "SET_DATA_TO", "PanelShop|TIME|21600");
  for (const auto& [ago, isReady] : {std::pair(5000.5, false), std::pair(21600.0, true)}) {
    player_.lastShopRVUpdate = Date::UtcNow().AddSeconds(-ago);
    player_.UpdateTimer();
    EXPECT_EQ(shop->buttonRewardBanner->IsActive(), isReady) << ago;
    EXPECT_EQ(shop->textRewardBannerTime->Object().IsActive(), !isReady) << ago;
    if (!isReady) EXPECT_EQ(shop->textRewardBannerTime->Text(), "04:36:40");
  }
}

TEST_F(CommandsTest, TheShopStopsWaitingForASilentStore) {
  class SilentStore : public MasterStore {
    std::string PriceOf(const std::string&) override { return "$1"; }
    void Order(const std::string&, std::function<void(bool)>) override {}
  } silent;
  MasterStore& usual = MasterStore::Instance();
  MasterStore::Use(silent);
  First<PanelShopController>()->OnShopItem("hammerpack1");
  Run(10);
  EXPECT_EQ(Count("UI LOADING_COVER HIDE"), 0);
  Clock::StandStill(6);  // the player touches nothing
  Run(0.1);
  EXPECT_EQ(Count("UI LOADING_COVER HIDE"), 1);
  MasterStore::Use(usual);
}

TEST_F(CommandsTest, ALatePriceIsShownImmediately) {
  class SlowStore : public MasterStore {
   public:
    void Answer(const std::string& price) {
      price_ = price;
      PriceCame("hammerpack1");
    }

   private:
    std::string PriceOf(const std::string&) override { return price_; }
    void Order(const std::string&, std::function<void(bool)>) override {}
    std::string price_;
  } slow;
  MasterStore& usual = MasterStore::Instance();
  const std::string before = ShopPacks::Instance().Find("hammerpack1")->price;
  MasterStore::Use(slow);
  First<PanelShopController>()->DrawScreen();
  const Ref<Label> price = First<ShopItem>()->textPrice;
  EXPECT_EQ(price->Text(), before);
  slow.Answer("1,09 €");
  EXPECT_EQ(price->Text(), "1,09 €");
  MasterStore::Use(usual);
  ShopPacks::Instance().Find("hammerpack1")->price = before;
}

TEST_F(CommandsTest, AnAlreadyDeliveredOrderDoesNotBlockTheShop) {
  class RepeatingStore : public MasterStore {
    std::string PriceOf(const std::string&) override { return "$1"; }
    void Order(const std::string&, std::function<void(bool)> onComplete) override { onComplete(true); }
    std::string OrderIdOf(const std::string&) override { return "the same"; }
  } repeating;
  MasterStore& usual = MasterStore::Instance();
  MasterStore::Use(repeating);
  const int before = player_.energyResource.amount;
  for (int times = 1; times <= 2; ++times) {
    First<PanelShopController>()->OnShopItem("hammerpack1");
    EXPECT_EQ(player_.energyResource.amount, before + 25);
    EXPECT_EQ(Count("UI LOADING_COVER HIDE"), times);
  }
  MasterStore::Use(usual);
}

TEST_F(CommandsTest, ALatePaymentIsDeliveredAsSoonAsNoVideoIsAwaited) {
  class LateStore : public MasterStore {
   public:
    using MasterStore::Deliver;

   private:
    std::string PriceOf(const std::string&) override { return "$1"; }
    void Order(const std::string&, std::function<void(bool)>) override {}
  } late;
  Run(0.1);  // packs of an earlier session have been delivered
  const int before = player_.energyResource.amount;
  Send("UI", "LOADING_COVER", "SHOW");
  late.Deliver("hammerpack1");
  Run(0.1);
  EXPECT_EQ(player_.energyResource.amount, before);
  Send("UI", "LOADING_COVER", "HIDE");
  Run(0.1);
  EXPECT_EQ(player_.energyResource.amount, before + 25);
  EXPECT_TRUE(MasterStore::Paid().empty());
}

// During the first lessons, each start loads an earlier save.
TEST_F(CommandsTest, TheShopsVideoStaysUsedAfterAKill) {
  const Ref<GameObject> video = First<PanelShopController>()->buttonRewardBanner;
  Send("UI", "SET_DATA_TO", "PanelShop|RV_SHOP|true");
  player_.LoadData(true);
  First<PanelShopController>()->OnTimeChange();
  EXPECT_FALSE(video->IsActive());
}

TEST_F(CommandsTest, ASecondRaidNoticeIsShownAsLongAsTheFirst) {
  Ref<RaidNotificationPopup> notice;
  const auto isShown = [&] {
    for (const auto& one : All<RaidNotificationPopup>()) {
      if (one->Object().Name() == "Damaged") notice = one;
    }
    return notice && notice->Object().IsActive();
  };
  for (int raid = 0; raid < 2; ++raid) {
    Send("UI", "SET_DATA_TO", "PanelMenu|DAMAGED|nobody|Raid|Something is broken");
    Run(4);
    EXPECT_TRUE(isShown());
  }
  Run(2);
  EXPECT_FALSE(isShown());
  EXPECT_EQ(notice->Place().Scale().x, 1)
      << "a hidden notice must keep its size, otherwise it would be invisible next time";

  notice->Object().SetActive(true);
  notice->SetData("", "Raid", "", 1);
  Run(0.9);  // the notice begins to shrink
  notice->SetData("", "Rival", "");
  Run(1);
  EXPECT_TRUE(isShown());
  EXPECT_EQ(notice->Place().Scale().x, 1);

  notice->AutoClose(60);
  Run(21);
  Clock::StandStill(39);  // the player touches nothing
  Run(0.3);
  EXPECT_FALSE(isShown());
}

TEST_F(CommandsTest, ASecondNoticeRestartsItsMovementWithoutFlashing) {
  const Ref<BottomBar> bar = First<BottomBar>();
  const Ref<ScreenNotifier> notice = bar->screenNotifier;
  Run(0.1);
  EXPECT_FALSE(notice->Object().IsActive());
  bar->OnBtnBet();
  EXPECT_EQ(notice->canvasGroup->Alpha(), 0);
  Run(0.5);
  bar->OnBtnBet();
  EXPECT_EQ(notice->canvasGroup->Alpha(), 1);
  EXPECT_EQ(notice->Place().LocalPosition().y, 0);
  Run(0.8);  // the end of the first notice's time
  EXPECT_EQ(notice->canvasGroup->Alpha(), 1);
  EXPECT_EQ(notice->Place().LocalPosition().y, 100);
  Run(0.5);
  EXPECT_FALSE(notice->Object().IsActive());

  notice->canvasGroup->FadeTo(0, 3).Play(bar);  // an animation of other code
  notice->ShowText("!");
  Run(0.5);
  EXPECT_EQ(notice->canvasGroup->Alpha(), 1);
}

// A steal that continues after a restart can end with the first safe.
TEST_F(CommandsTest, TheTitleOfAStealHidesWhileItStillAppears) {
  Send("UI", "OPEN", "PanelOpponent");
  Run(1.15);
  Send("UI", "SET_DATA_TO", "PanelOpponent|HIDE");
  Run(1);
  EXPECT_EQ(First<PanelOpponentController>()->imageAttack->Place().Scale().x, 0);
}

TEST_F(CommandsTest, ARivalsCardIsAboveTheCloudsAndCoveredByTheNextOnes) {
  const auto isOverClouds = [] {
    return First<PanelOpponentController>()->Get<Canvas>()->Order() >
           First<PanelCloudController>()->Get<Canvas>()->Order();
  };
  Send("UI", "OPEN", "PanelCloud");
  Send("UI", "OPEN", "PanelOpponent");
  Run(0.7);
  EXPECT_TRUE(isOverClouds());
  Run(1);
  Send("UI", "OPEN", "PanelCloud");
  EXPECT_FALSE(isOverClouds());
}

TEST_F(CommandsTest, ANoticeOfTheTowerHidesWhenThePanelMovesAway) {
  const Ref<ScreenNotifier> notice = First<BottomBar>()->screenNotifier;
  notice->ShowText("!", 5);
  Run(0.5);
  Send("UI", "SET_DATA_TO", "PanelStart|MOVE|-2|0.2");
  Run(0.1);
  EXPECT_FALSE(notice->Object().IsActive());
}

TEST_F(CommandsTest, ALessonRaisesItsButtonAndReturnsIt) {
  Ref<GSUITutorialTag> play;
  for (const auto& tag : All<GSUITutorialTag>()) {
    if (tag->GetTag() == "play") play = tag;
  }
  const Ref<Rect> area = play->Get<Rect>();
  const Ref<Transform> home = play->Place().Parent();
  const Vec2 place = area->Center();
  const int index = static_cast<int>(std::ranges::find(home->Children(), &play->Place()) - home->Children().begin());
  Send("TUTORIAL", "PLAY", "attack_0");
  EXPECT_EQ(player_.attackTutorial, "attack_0");
  EXPECT_EQ(player_.stealTutorial, "attack_0");  // the attacks were completed before
  Run(2);
  EXPECT_NE(play->Place().Parent(), home);
  EXPECT_LT((area->Center() - place).Length(), 1);
  Send("TUTORIAL", "CONTINUE", "bet");  // the lesson waits for another command
  play->SetEnabled(false);
  play->ForceClick();
  EXPECT_NE(play->Place().Parent(), home);
  play->SetEnabled(true);
  play->ForceClick();
  EXPECT_EQ(Count("CORE MODE lobby"), 2);
  EXPECT_EQ(play->Place().Parent(), home);
  EXPECT_EQ(home->Children()[static_cast<std::size_t>(index)], &play->Place());
  EXPECT_LT((area->Center() - place).Length(), 1);
}

TEST_F(CommandsTest, ALessonWaitsUntilItsButtonHasAppeared) {
  player_.IsAutoplayEnabled = true;
  Send("UI", "SET_DATA_TO", "PanelStart|IS_INGAME|false");
  Run(1);
  const Ref<Toggle> button = First<PanelStartController>()->btnAutoPlay2;
  const float size = UnitOf(button->Area());
  Send("UI", "SET_DATA_TO", "PanelMenu|MODE|build");
  Run(1);
  Send("UI", "SET_DATA_TO", "PanelMenu|MODE|lobby");
  Send("TUTORIAL", "PLAY", "autoPlayAuto");
  const Ref<Transform> home = button->Place().Parent();
  EXPECT_TRUE(RunUntil(2, [&] { return button->Place().Parent() != home; }));
  EXPECT_NEAR(UnitOf(button->Area()), size, 0.01f);
  player_.IsAutoplayEnabled = false;
}

TEST_F(CommandsTest, ALessonContinuesOnceWhicheverTriggerComesFirst) {
  std::vector<GSUITutorialItem> items(2);
  GSUITutorialItem &timed = items[0], &hint = items[1];
  timed.id = "autoPlayAuto";
  timed.pointerObjectTag = "play";
  timed.nextId = hint.id = "hint";
  timed.IsTimeToNext = hint.IsCoverClickToNext = true;
  timed.timeToNext = 1;
  timed.eventsNext = hint.eventsNext = {{"SOUND", "PLAY_SFX", "COLLECT"}};
  hint.tutorialText = "Look!";
  hint.nextId = "over";
  const Ref<GSUITutorialHandler> lessons = First<GSUITutorialHandler>();
  lessons->tutorialItems = &items;
  Rect& note = lessons->Get<Rect>()->AddPanel("Note", Layout::Center({400, 100}));
  const Ref<TutorialTextContainer> bubble = note.Object().Add<TutorialTextContainer>();
  bubble->text = note.AddChild<Label>("Text", Layout::Fill());
  lessons->textContainers.push_back(bubble);
  hint.tutorialTextContainer = "Note";
  const auto points = [&] {
    return std::ranges::any_of(lessons->cursors, [](const Ref<Rect>& hand) { return hand->Object().IsActive(); });
  };
  Send("TUTORIAL", "PLAY", "autoPlayAuto");
  EXPECT_EQ(player_.autoPlayTutorial, "autoPlay");
  Run(0.5);
  EXPECT_TRUE(points());
  Send("TUTORIAL", "ON_COVER");  // has no effect yet
  for (int taps = 0; taps < 2; ++taps) Send("TUTORIAL", "CONTINUE", "play");
  Run(2);  // longer than its own time
  EXPECT_EQ(Count("SOUND PLAY_SFX COLLECT"), 1);
  EXPECT_FALSE(lessons->textContainers.front()->Object().IsActive());
  EXPECT_TRUE(bubble->Object().IsActive());
  EXPECT_EQ(bubble->text->Text(), "Look!");
  EXPECT_FALSE(points());
  EXPECT_TRUE(lessons->IsWaitCover);
  for (int taps = 0; taps < 2; ++taps) Send("TUTORIAL", "ON_COVER");
  Run(0.1);
  EXPECT_EQ(Count("SOUND PLAY_SFX COLLECT"), 2);
  EXPECT_EQ(player_.attackTutorial, "over");
  EXPECT_FALSE(GSUITutorialHandler::TakesTouches());
}

TEST_F(CommandsTest, ACompletedLessonIsSkipped) {
  player_.currentTowerSegmentLevels[0] = static_cast<int>(Economy::Current().SegmentsOf(0).at(0).costs.size());
  Send("UI", "OPEN", "PanelBase");
  Run(0.5);
  Send("TUTORIAL", "PLAY", "tower_0");
  Run(4);
  EXPECT_EQ(player_.attackTutorial, "attack_0");
}

TEST_F(CommandsTest, AHintWorksWithoutAnObjectToPointAt) {
  const Ref<GSUITutorialHandler> lessons = First<GSUITutorialHandler>();
  const auto isShown = [&] { return lessons->textContainers.front()->Object().IsActive(); };
  const LogCapture log;
  Send("UI", "SET_DATA_TO", "PanelMenu|MODE|ingame");  // the mode without PLAY
  Send("TUTORIAL", "PLAY", "attack_5");
  Run(2);
  EXPECT_TRUE(isShown());
  EXPECT_FALSE(GSUITutorialHandler::TakesTouches());
  Send("UI", "FRONT_BLOCKER", "SHOW");  // from another source
  Run(4);
  EXPECT_FALSE(isShown());
  EXPECT_TRUE(First<GSUIEventHandler>()->frontCover->IsActive());

  Send("TUTORIAL", "PLAY", "attack_5");
  Send("UI", "CLOSE_ALL");  // the player leaves
  Run(2);
  EXPECT_FALSE(isShown());
  EXPECT_FALSE(log.Has("cannot point at"));

  lessons->isGentle = false;
  Send("TUTORIAL", "PLAY", "attack_5");
  EXPECT_TRUE(GSUITutorialHandler::TakesTouches());
}

TEST_F(CommandsTest, AStepWithoutALessonIsStoredAndEndsTheRunningLesson) {
  Send("TUTORIAL", "PLAY", "attack_0");
  Run(1);
  EXPECT_TRUE(GSUITutorialHandler::TakesTouches());
  Send("TUTORIAL", "PLAY", "steal_someday");
  EXPECT_FALSE(GSUITutorialHandler::TakesTouches());
  player_.LoadData(true);
  EXPECT_EQ(player_.stealTutorial, "steal_someday");

  GSEvents::Tower().Sent.Add(&*rounds, [](const std::string&, const std::string&, const std::string& parameter) {
    if (parameter == "build") Send("TUTORIAL", "PLAY", "steal_someday");  // the mode in which the next lesson begins
  });
  Send("TUTORIAL", "PLAY", "tower_0");
  Run(2);
  EXPECT_FALSE(GSUITutorialHandler::TakesTouches());
}

// The run waits while the player sees the symbols fill two steps.
TEST_F(CommandsTest, CompletedSymbolStepsPayAndTheRoundContinues) {
  SymbolCollectionEvent::Instance().Unlock();
  Send("UI", "SET_DATA_TO", "PanelMenu|SYMBOL_ACQUIRED|25|0|CASH|100|ENERGY|5|CASH|20");
  EXPECT_TRUE(RunUntil(15, [] { return First<PanelSymbolRewardsController>() != nullptr; }));
  const Ref<PanelSymbolRewardsController> rewards = First<PanelSymbolRewardsController>();
  Run(0.5);
  EXPECT_TRUE(rewards->collectButton->IsInteractable());
  rewards->collectButton->Clicked.Raise();
  EXPECT_EQ(
      std::ranges::count_if(
          rounds->sent, [](const std::string& command) { return command.starts_with("UI COLLECT_ITEM CASH|120|"); }),
      1);
  EXPECT_EQ(Count("CORE MODE ingame_resume_symbol_collect"), 1);
  EXPECT_FALSE(First<PanelSymbolRewardsController>());
}

TEST_F(CommandsTest, AnUnknownRewardDoesNotAffectTheOthers) {
  Send("UI", "OPEN", "PanelSymbolRewards");
  Send("UI", "SET_DATA_TO", "PanelSymbolRewards|ENERGY|5|MEDAL|1|CASH|100");
  First<PanelSymbolRewardsController>()->OnCollectClick();
  const auto isCollected = [](const std::string& command) { return command.starts_with("UI COLLECT_ITEM "); };
  EXPECT_EQ(std::ranges::count_if(rounds->sent, isCollected), 2);
}

TEST_F(CommandsTest, ANewSymbolEventFirstGivesTheRewardsOfTheLastOne) {
  SymbolCollectionEvent::Instance().Unlock();
  Send("UI", "SET_DATA_TO", "PanelMenu|SYMBOL_ACQUIRED|25|0|CASH|100");
  Run(0.8);
  SymbolCollectionEvent::Instance().TriggerNextEvent();
  EXPECT_TRUE(First<PanelSymbolRewardsController>());
}

TEST_F(CommandsTest, EachCallbackOfTheSymbolBarIsCalledOnce) {
  SymbolCollectionEvent::Instance().Unlock();
  int told = 0;
  const Ref<EventCollectionBar> bar = First<EventCollectionBar>();
  bar->CollectSymbols(1, 0, 0, 0, [] { throw std::runtime_error("no panel"); });
  for (int i = 0; i < 2; ++i) {
    bar->CollectSymbols(25, 0, 0, 0, [&] { ++told; });
    Run(0.3);
  }
  Run(10);
  EXPECT_EQ(told, 2);
}

TEST_F(CommandsTest, TheRewardOfASymbolStepReturnsInItsColourAndSize) {
  SymbolCollectionEvent::Instance().Unlock();
  const Ref<EventCollectionBar> bar = First<EventCollectionBar>();
  bar->rightIconText->SetColor(Color::Black);
  bar->rightIcon->Place().SetScale(0.7f);
  bar->CollectSymbols(12, 0, 0, 0, nullptr);
  EXPECT_TRUE(RunUntil(3, [&] { return bar->rightIconText->Color().a == 0; }));
  Run(3);
  EXPECT_EQ(bar->rightIconText->Color(), Color::Black);
  EXPECT_FLOAT_EQ(bar->rightIcon->Place().Scale().x, 0.7f);
}

TEST_F(CommandsTest, SymbolsKeepFlyingWhenTheBarIsReset) {
  SymbolCollectionEvent::Instance().Unlock();
  const Ref<EventCollectionBar> bar = First<EventCollectionBar>();
  bar->PlayParticles(5);
  bar->Init(true);
  Run(3);
  EXPECT_EQ(Count("SOUND PLAY_SFX SYMBOL_REWARD_FLY"), 5);
}

TEST_F(CommandsTest, AutomaticPlayCollectsTheRewardsOfTheSymbolEvent) {
  PlayerInfo::Instance().SetIsAutoPlayRequested(true);
  Send("UI", "OPEN", "PanelSymbolRewards");
  Send("UI", "SET_DATA_TO", "PanelSymbolRewards|ENERGY|5");
  Run(4);
  EXPECT_EQ(Count("CORE MODE ingame_resume_symbol_collect"), 1);
  EXPECT_FALSE(First<PanelSymbolRewardsController>());

  PlayerInfo::Instance().SetIsAutoPlayRequested(true);
  Send("UI", "OPEN", "PanelSymbolRewards");
  for (int i = 0; i < 2; ++i) Send("UI", "SET_DATA_TO", "PanelSymbolRewards|ENERGY|5");
  First<PanelSymbolRewardsController>()->OnCollectClick();
  Run(4);
  EXPECT_EQ(Count("CORE MODE ingame_resume_symbol_collect"), 2)
      << "the player has already collected the reward, so it must not be collected again";
}

TEST_F(CommandsTest, ALockedSymbolEventShowsWhatUnlocksIt) {
  SymbolCollectionEvent& event = SymbolCollectionEvent::Instance();
  event.ResetAllData();
  const auto show = [] { Send("UI", "SET_DATA_TO", "PanelMenu|MODE|lobby"); };
  player_.stealTutorial = "steal_2";
  show();
  EXPECT_FALSE(First<MasterEventNavButton>());  // not before the end of the lessons
  player_.stealTutorial = "DONE";
  show();
  const Ref<MasterEventNavButton> button = First<MasterEventNavButton>();
  ASSERT_TRUE(button);
  button->timerText->SetText("");
  button->StartTimer();
  EXPECT_FALSE(button->timerText->Text().empty());
  for (const bool isOpen : {true, false, true}) {
    button->button->Clicked.Raise();
    Run(0.3);
    EXPECT_EQ(button->tooltipRectTransform->Object().IsActive(), isOpen);
  }
  button->SetEnabled(false);
  EXPECT_FALSE(button->tooltipRectTransform->Object().IsActive());
  button->button->Clicked.Raise();
  EXPECT_FALSE(button->tooltipRectTransform->Object().IsActive());
  button->SetEnabled(true);
  event.Unlock();
  show();
  EXPECT_FALSE(First<MasterEventNavButton>());
}

TEST_F(CommandsTest, AutomaticPlayNeedsTokens) {
  const Ref<PanelStartController> start = First<PanelStartController>();
  player_.tokenResource.Add(0, true);
  start->btnAutoPlay->SetOn(true);
  start->btnAutoPlay->Changed.Raise(true);
  EXPECT_FALSE(start->btnAutoPlay->IsOn());
  EXPECT_EQ(Count("CORE TOGGLE_AUTOPLAY False"), 1);
  EXPECT_NE(start->notifier->text->Text().find("0/1 "), std::string::npos)
      << "the notice must show how many tokens are missing";
  player_.tokenResource.Add(5, true);
  start->btnAutoPlay->SetOn(true);
  Send("UI", "SET_DATA_TO", "PanelStart|MOVE|-2|0");
  EXPECT_TRUE(start->btnAutoPlay->IsOn());
  Send("UI", "SET_DATA_TO", "PanelStart|MOVE|1|0");
  EXPECT_FALSE(start->btnAutoPlay->IsOn());
  for (const auto& [energy, isOffered] : {std::pair(10, true), std::pair(11, false)}) {
    player_.energyResource.Add(energy, true);
    EXPECT_EQ(start->btnRvHammer->IsActive(), isOffered) << energy;
  }
}

TEST_F(CommandsTest, ThePlayButtonShowsOnlyEnergyThatWillArrive) {
  player_.lastEnergyUpdate = Date::UtcNow();
  const Ref<PlayButton> button = First<PlayButton>();
  for (const auto& [missing, promised] : {std::pair(9, "+5"), std::pair(3, "+3"), std::pair(0, "")}) {
    player_.energyResource.Add(player_.energyMax - missing, true);
    button->OnTimeChange();
    const std::string text = button->textTime->Text();
    EXPECT_EQ(text.substr(0, 2), promised) << text;
  }
}

TEST_F(CommandsTest, APanelEndsWhereItWasMovedLast) {
  Send("UI", "SET_DATA_TO", "PanelShop|MOVE|1|0.3");
  Send("UI", "SET_DATA_TO", "PanelShop|MOVE|-3|0");
  Run(0.5);
  const Ref<Rect> area = First<PanelShopController>()->Get<Rect>();
  EXPECT_FLOAT_EQ(area->Position().x, -3 * area->Size().x);
}

}  // namespace
}  // namespace game
