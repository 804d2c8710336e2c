// The panels of island, attack, steal, raids and islands, in the running scene.
#include <gmock/gmock.h>

#include "BaseTest.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/ScrollList.h"
#include "game/common/config/Config.h"
#include "game/common/config/MasterConfigs.h"
#include "game/island/buildings/BuildingSign.h"
#include "game/island/buildings/PanelBaseController.h"
#include "game/island/buildings/PanelSagaController.h"
#include "game/island/buildings/SagaItem.h"
#include "game/island/buildings/SegmentPanel.h"
#include "game/island/fights/BotProfiles.h"
#include "game/island/fights/PanelAttackController.h"
#include "game/island/fights/PanelStealController.h"
#include "game/island/fights/PanelTimelineController.h"
#include "game/island/fights/TimelineEntry.h"
#include "game/island/fights/VideoOffer.h"
#include "game/island/panels/RaidNotificationPopup.h"
#include "game/parts/islanddata/RaidData.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "sdk/ads/MorvikAds.h"
#include "sdk/ads/SimulatedAds.h"
#include "tests/game/parts/AnalyticsEvents.h"

namespace game {
namespace {

class PanelsTest : public BaseTest {
 protected:
  static void Send(const char* channel, const char* action, const std::string& parameter) {
    GSEvents::Tower().TriggerEvent(channel, action, parameter);
  }
};

TEST_F(PanelsTest, CardsBuildAndRepair) {
  player.cashResource.Add(3000, true);
  player.currentTowerSegmentLevels = {4, 2, 3, 1, 0};
  player.DamageBuilding(0, BotProfiles::Instance().Profiles[0].Username, 2);
  base->ShowBase();
  Send("UI", "OPEN", "PanelBase");
  Run(0.5);
  Look("base");
  const Ref<PanelBaseController> panel = First<PanelBaseController>();
  ASSERT_TRUE(panel);
  EXPECT_TRUE(panel->segmentPanels[0]->checkMark->IsActive());
  EXPECT_TRUE(panel->segmentPanels[2]->repairIcon->IsActive());
  player.cashResource.Add(1'000'000, true);
  panel->segmentPanels[2]->upgradeButton->Clicked.Raise();
  EXPECT_FALSE(panel->segmentPanels[2]->repairIcon->IsActive());
  panel->segmentPanels[4]->upgradeButton->Clicked.Raise();
  EXPECT_EQ(player.currentTowerSegmentLevels[4], 1);
  Run(0.4);
  Look("base2");
  Send("UI", "EFFECT", "TowerCompleted|1");
  Run(0.5);
  Look("complete");
}

TEST_F(PanelsTest, ARewardWithoutAPositionFliesFromTheMiddle) {
  Send("UI", "SET_DATA_TO", "PanelBase|REWARD|CASH|5|0;0;0");
  Send("UI", "SET_DATA_TO", "PanelBase|REWARD|STAR|1|1.5;0;-3");
  EXPECT_EQ(rounds->Count("UI COLLECT_ITEM CASH|5|540;960;0|true|true|true"), 1);
  EXPECT_EQ(rounds->Count("UI COLLECT_ITEM STAR|1|1.5;0;-3|false|true|true"), 1);
}

TEST_F(PanelsTest, AHammerMarksTheNextBuilding) {
  player.cashResource.Add(0, true);
  player.currentTowerSegmentLevels = {1, 0, 0, 2, 1};
  base->ShowBase();
  Run(0.1);
  const auto hammers = [] {
    std::vector<int> places;
    for (const Ref<BuildingSign>& sign : All<BuildingSign>()) {
      if (sign->hammer->Object().IsActive()) places.push_back(sign->id);
    }
    return places;
  };
  EXPECT_EQ(hammers(), std::vector<int>());
  player.cashResource.Add(1'000'000, true);
  EXPECT_EQ(hammers(), std::vector({1}));  // cheaper than the other building
  All<BuildingSign>()[1]->hammer->Clicked.Raise();
  EXPECT_EQ(player.currentTowerSegmentLevels[1], 1);
  EXPECT_EQ(hammers(), std::vector({2}));
  base->ShowEnemy(false);
  EXPECT_TRUE(All<BuildingSign>().empty());
}

TEST_F(PanelsTest, OnlyOneTargetIsAttackedAndARevengeIsRecorded) {
  const std::string rival = BotProfiles::Instance().Profiles[3].Username;
  player.SaveRaid(rival, TimelineRaidData::RaidType::RECEIVED, Date::UtcNow(), 0);
  Send("UI", "OPEN_WITH", "PanelAttack|" + rival);
  Run(0.5);
  base->ShowEnemy(true);
  Run(2);
  Look("attack");
  const Ref<PanelAttackController> panel = First<PanelAttackController>();
  ASSERT_TRUE(panel);
  panel->OnButton(0);
  panel->OnButton(1);
  EXPECT_EQ(rounds->Count("BASE ATTACK 0"), 1);
  EXPECT_EQ(rounds->Count("BASE ATTACK 1"), 0);
  EXPECT_TRUE(player.timelineRaidInfo.timeLineRaidData.back().isAvenged);
  Run(0.6);
  Look("attack2");
}

TEST_F(PanelsTest, EachRivalsCardAppearsInTheSamePlace) {
  std::vector<Vec2> places;
  for (const int height : {1920, 1920, 2400}) {
    Window::Pretend(1080, height);  // the last time, as if the phone was folded meanwhile
    base->ShowEnemy(false);
    Send("UI", "OPEN", "PanelAttack");
    Run(0.7);  // the rival's card is in the middle
    places.push_back(First<PanelAttackController>()->enemyProfile->Get<Rect>()->Center() - Canvas::ScreenSize() * 0.5f);
    Run(1);
    First<PanelAttackController>()->OnButton(0);
    Run(1);
    Send("UI", "CLOSE", "PanelAttack");
  }
  Window::Pretend(1080, 1920);
  EXPECT_LT((places[1] - places[0]).Length(), 1);
  EXPECT_LT((places[2] - places[0]).Length(), 1);
}

TEST_F(PanelsTest, SafesFillTheBarUntilTheJackpotOrABomb) {
  RaidData::Current().BombChance = 0;
  RaidData::Current().CashLowChance = 1;
  Send("UI", "OPEN", "PanelSteal");
  Run(1.5);
  const Ref<PanelStealController> panel = First<PanelStealController>();
  ASSERT_TRUE(panel);
  for (std::size_t i = 0; i < panel->safes.size(); ++i) {
    panel->safes[i]->button->Clicked.Raise();
    Run(0.5);
    if (i == 3) Look("steal");
  }
  Look("jackpot");
  EXPECT_EQ(rounds->Count("SOUND PLAY_SFX JACKPOT"), 1);
  EXPECT_FALSE(panel->prize->Object().IsActive()) << "the prize must disappear when it has reached the bar";
  Run(7);
  EXPECT_EQ(rounds->Count("CORE MODE ingame_resume_steal"), 1);

  Send("UI", "OPEN", "PanelSteal");
  Run(1.5);
  for (std::size_t i = 0; i < 3; ++i) panel->safes[i]->button->Clicked.Raise();
  RaidData::Current().BombChance = 1;
  panel->safes[4]->button->Clicked.Raise();
  Run(0.6);
  Look("bomb");
  Run(7);
  EXPECT_EQ(rounds->Count("SOUND PLAY_SFX BOMB_STEAL"), 1);  // no video is available
  EXPECT_FALSE(panel->safes[4]->GetBombInit().IsActive()) << "the bomb must disappear after the explosion";
  EXPECT_EQ(rounds->Count("CORE MODE ingame_resume_steal"), 2);
}

// Waits for the next offer.
TEST_F(PanelsTest, AVideoBreaksAShieldAndTurnsABombIntoTheJackpot) {
  const ConfigOverride offers(VortelMasterADConfig{.IsShieldBlockedRVEnabled = true, .IsStealRVEnabled = true});
  sdk::MorvikAds::Initialize(std::make_unique<sdk::SimulatedAds>(), true);
  rounds->Object().AddChild("Adverts").Add<VortelAdsManager>();
  Economy::Current().attackFailRate = 2;
  RaidData::Current().BombChance = 1;  // as early as a bomb is allowed
  player.currentTowerLevel = 1;        // past the scripted first rounds
  const auto watch = [&](bool isOffered) {
    EXPECT_EQ(RunUntil(3, [] { return First<VideoOffer>() != nullptr; }), isOffered);
    for (int tap = 0; isOffered && tap < 2; ++tap) First<VideoOffer>()->OnWatchRVClick();
    Run(8);
  };
  for (const bool isOffered : {true, false}) {
    base->ShowEnemy(false);
    base->Attack(2);
    watch(isOffered);
    EXPECT_EQ(rounds->Count("SOUND PLAY_SFX ATTACK_IMPACT"), 1) << isOffered;

    Send("UI", "OPEN", "PanelSteal");
    Run(1.5);
    for (const Ref<Safe>& safe : First<PanelStealController>()->safes) safe->button->Clicked.Raise();
    watch(isOffered);
    EXPECT_EQ(rounds->Count("SOUND PLAY_SFX JACKPOT"), 1) << isOffered;
  }
  EXPECT_EQ(rounds->Count("CORE MODE ingame_resume"), 2);
  EXPECT_EQ(rounds->Count("CORE MODE ingame_resume_steal"), 2);
  sdk::MorvikAds::Close();
}

TEST_F(PanelsTest, AFightContinuesWhenItsVideoOfferIsClosed) {
  const ConfigOverride offers(VortelMasterADConfig{.IsShieldBlockedRVEnabled = true});
  sdk::MorvikAds::Initialize(std::make_unique<sdk::SimulatedAds>(), true);
  rounds->Object().AddChild("Adverts").Add<VortelAdsManager>();
  Economy::Current().attackFailRate = 2;
  player.currentTowerLevel = 1;  // past the scripted first rounds
  base->ShowEnemy(false);
  base->Attack(2);
  ASSERT_TRUE(RunUntil(3, [] { return First<VideoOffer>() != nullptr; }));
  EXPECT_EQ(First<VideoOffer>()->countdownText->Text(), "10");
  Run(4);
  EXPECT_EQ(First<VideoOffer>()->countdownText->Text(), "6");
  Send("UI", "CLOSE", "PanelAttackRV");
  Run(10);
  EXPECT_EQ(rounds->Count("BASE RV_DONE false"), 1);
  EXPECT_EQ(rounds->Count("CORE MODE ingame_resume"), 1);
  sdk::MorvikAds::Close();
}

TEST_F(PanelsTest, AFightIsReportedWithTheBalanceAfterIt) {
  const AnalyticsEvents sent;
  const auto hasBalance = [&] {
    return testing::HasSubstr(Format(R"("cash_balance":{},)", player.cashResource.amount));
  };
  player.currentTowerLevel = 1;  // past the scripted first rounds
  Economy::Current().attackFailRate = -1;
  base->ShowEnemy(true);
  base->Attack(2);
  Run(4);
  EXPECT_THAT(sent.Last("attack"), hasBalance());
  Send("UI", "OPEN", "PanelSteal");
  Run(1.5);
  for (const Ref<Safe>& safe : First<PanelStealController>()->safes) safe->button->Clicked.Raise();
  Run(6);
  EXPECT_THAT(sent.Last("steal"), hasBalance());
}

TEST_F(PanelsTest, RaidsAreListedTheLatestFirst) {
  using enum TimelineRaidData::RaidType;
  const auto& rivals = BotProfiles::Instance().Profiles;
  player.SaveRaid(rivals[0].Username, RECEIVED, Date::UtcNow().AddSeconds(-30 * 3600), 0);
  player.SaveRaid(rivals[1].Username, STEAL_RECEIVED, Date::UtcNow().AddSeconds(-5.6 * 3600), 12345);
  player.SaveRaid(rivals[2].Username, RECEIVED_BLOCKED, Date::UtcNow().AddSeconds(-60), 0);
  player.SaveRaid("me", ATTACK, Date::UtcNow(), 0);
  Send("UI", "OPEN", "PanelTimeline");
  Run(0.5);
  Look("raids");
  const auto entries = All<TimelineEntry>();
  ASSERT_EQ(entries.size(), 3u);
  EXPECT_EQ(entries[0]->title->Text(), rivals[2].Username);
  EXPECT_EQ(entries[1]->timeElapsed->Text(), "5h <sprite name=\"icons/stopwatch\">");
  EXPECT_EQ(entries[2]->timeElapsed->Text(), "1d <sprite name=\"icons/stopwatch\">");
  EXPECT_TRUE(entries[0]->newIcon->IsActive());
  Send("UI", "CLOSE", "PanelTimeline");
  EXPECT_TRUE(All<TimelineEntry>().empty());
  Send("UI", "OPEN_WITH", "PanelTimeline");  // opens the panel, and fails because its text is missing
  ASSERT_EQ(All<TimelineEntry>().size(), 3u);
  EXPECT_FALSE(First<TimelineEntry>()->newIcon->IsActive());
}

// Several rivals attack at the same moment, and are no longer known.
TEST_F(PanelsTest, OnlyTheLatestRaidsAreListed) {
  const Date now = Date::UtcNow();
  for (int i = 0; i < 30; ++i) player.SaveRaid(Format("rival {}", i), TimelineRaidData::RaidType::RECEIVED, now, 0);
  Send("UI", "OPEN", "PanelTimeline");
  const auto entries = All<TimelineEntry>();
  ASSERT_EQ(entries.size(), 25u);
  EXPECT_EQ(entries.front()->title->Text(), "rival 29");
  EXPECT_EQ(entries.back()->title->Text(), "rival 5");
  const float height = entries.front()->Get<Rect>()->Size().y;
  Run(0.5);  // until the panel has opened
  EXPECT_GT(entries[0]->Get<Rect>()->Center().y - entries[1]->Get<Rect>()->Center().y, height);
  EXPECT_NEAR(First<PanelTimelineController>()->scrollviewContent->Length(), 25 * 1.1f * height, 1);
}

TEST_F(PanelsTest, TheRevengeButtonIsHiddenOrDisabledWithoutAVideo) {
  const ConfigOverride offers(VortelMasterADConfig{.IsRevengeRVEnabled = true});
  player.SaveRaid(BotProfiles::Instance().Profiles[0].Username, TimelineRaidData::RaidType::RECEIVED, Date::UtcNow(),
                  0);
  for (const bool waits : {true, false}) {
    Send("UI", "OPEN", "PanelTimeline");
    const Ref<PanelTimelineController> panel = First<PanelTimelineController>();
    panel->waitsForVideo = waits;
    Send("UI", "CLOSE", "PanelTimeline");
    Send("UI", "OPEN", "PanelTimeline");
    Run(0.1);
    const Ref<Button> revenge = First<TimelineEntry>()->revengeButton;
    EXPECT_EQ(revenge->Object().IsActive(), waits);
    EXPECT_FALSE(revenge->IsInteractable());
    Send("UI", "CLOSE", "PanelTimeline");
  }
}

TEST_F(PanelsTest, OneVideoLeadsToOneRevenge) {
  sdk::MorvikAds::Initialize(std::make_unique<sdk::SimulatedAds>(), true);
  rounds->Object().AddChild("Adverts").Add<VortelAdsManager>();
  const Ref<VortelAdsManager> adverts = VortelAdsManager::Instance();
  ASSERT_TRUE(RunUntil(5, [&] { return adverts->IsVideoReady(); }));
  Send("UI", "OPEN", "PanelTimeline");
  const Ref<PanelTimelineController> panel = First<PanelTimelineController>();
  panel->OnRevengeClick("first");
  panel->OnRevengeClick("second");  // during the video
  EXPECT_TRUE(panel->IsDuringRV());
  Run(0.1);
  EXPECT_FALSE(panel->IsDuringRV());
  EXPECT_EQ(rounds->Count("CORE REVENGE first"), 1);
  EXPECT_EQ(rounds->Count("CORE REVENGE second"), 0);
}

TEST_F(PanelsTest, TheNextIslandIsUnlocked) {
  player.currentTowerLevel = 2;
  Send("UI", "OPEN", "PanelSaga");
  Run(0.1);
  Send("UI", "SET_DATA_TO", "PanelSaga|UPDATE|2");
  Send("UI", "SET_DATA_TO", "PanelSaga|FOCUS|1");
  Run(0.3);
  Look("saga");
  Send("UI", "SET_DATA_TO", "PanelSaga|UNLOCK");
  const Ref<PanelSagaController> saga = First<PanelSagaController>();
  Run(1.7);
  ASSERT_TRUE(saga->GetItem(2));
  saga->GetItem(2)->OnTouch();  // while it grows
  Run(1.3);
  Look("saga2");
  EXPECT_EQ(rounds->Count("SOUND PLAY_SFX TOWER"), 1);
  EXPECT_FALSE(saga->GetItem(2)->lockOff->IsActive());
  Send("UI", "SET_DATA_TO", "PanelSaga|UPDATE|2");
  EXPECT_TRUE(saga->GetItem(2)->lockOff->IsActive());
  Send("UI", "SET_DATA_TO", "PanelSaga|FOCUS");  // the player's own island is open, even if it was visible before
  EXPECT_FALSE(saga->GetItem(2)->lockOff->IsActive());
  saga->scroll->ScrollTo(0);
  EXPECT_FALSE(saga->GetItem(PanelSagaController::GetCellCount() - 1))
      << "the last cell only announces further islands";
  EXPECT_TRUE(saga->GetItem(-1));
  Run(0.1);
  Look("saga3");
}

TEST_F(PanelsTest, LockedIslandsMayShareAPicture) {
  Send("UI", "OPEN", "PanelSaga");
  Run(0.1);
  Send("UI", "SET_DATA_TO", "PanelSaga|FOCUS");
  const Ref<SagaItem> item = First<PanelSagaController>()->GetItem(1);
  const auto add = [&](const char* name) { return Ref<GameObject>(item->Get<Rect>()->AddPanel(name, {}).Object()); };
  item->defaultPicture = add("Covered");
  item->lock = add("Opened");
  const auto seen = [&] {
    return std::vector{item->defaultPicture->IsActive(), item->lockOff->IsActive(), item->lock->IsActive(),
                       item->image->Object().IsActive()};
  };
  const std::string picture = "sprites/islands/island-a";
  item->SetData(1, "Frost Hollow", picture, true, false);
  EXPECT_EQ(seen(), std::vector({true, true, false, false}));
  item->Unlock(picture);
  EXPECT_EQ(seen(), std::vector({false, false, true, true}));
  item->Lock(picture);
  EXPECT_EQ(seen(), std::vector({false, true, false, true}));
  item->SetData(1, "Frost Hollow", picture, false, false);
  EXPECT_EQ(seen(), std::vector({false, false, false, true}));
}

}  // namespace
}  // namespace game
