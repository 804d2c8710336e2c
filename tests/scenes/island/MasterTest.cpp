// The controller of the second mode, in its scene.
#include "Rounds.h"
#include "engine/input/Input.h"
#include "engine/platform/Device.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/island/buildings/Diorama.h"
#include "game/island/buildings/PanelBaseController.h"
#include "game/island/buildings/SegmentPanel.h"
#include "game/island/buildings/VortelBase.h"
#include "game/island/fights/BotProfiles.h"
#include "game/island/fights/PanelAttackController.h"
#include "game/island/fights/PanelStealController.h"
#include "game/island/fights/PanelTimelineController.h"
#include "game/island/fights/RaidController.h"
#include "game/island/fights/TimelineEntry.h"
#include "game/island/panels/BottomBar.h"
#include "game/island/panels/EventCollectionBar.h"
#include "game/island/panels/PanelCollectionEventSagaPopupController.h"
#include "game/island/panels/RaidNotificationPopup.h"
#include "game/island/rounds/GameCamera.h"
#include "game/parts/islandcommands/GSUIEffectManager.h"
#include "game/parts/islandcommands/GSUITutorialHandler.h"
#include "game/parts/islandcommands/RewardCounter.h"
#include "game/parts/islandcommands/TutorialTextContainer.h"
#include "game/parts/islanddata/OwedRound.h"
#include "game/parts/islanddata/RaidData.h"

namespace game {
namespace {

class MasterTest : public RoundTest {
 protected:
  MasterTest() : RoundTest(true) {
    player_.betTutorial = "bet";
    player_.energyResource.Add(50, true);
    Run(1);
    rounds->sent.clear();
  }
  ~MasterTest() override { RaidData::Current() = usualRaids_; }
  static void Send(const char* channel, const char* action, const std::string& parameter = "") {
    GSEvents::Tower().TriggerEvent(channel, action, parameter);
  }
  void Restart() {
    rounds->Object().KeepBetweenScenes();
    player_.LoadData(false);
    player_.betMultiplier.UpdateActualMultiplier();
    Scenes::Load("VortelTower");
    Run(0.2);
    EXPECT_TRUE(RunUntil(5, [] { return First<VortelMaster>() != nullptr; }));
    Run(1);
  }
  // Rivals attack whenever possible, and there is enough to hit.
  void LetRivalsAttack() {
    RaidData::Current().AttackChance = 1;
    player_.currentTowerSegmentLevels = {3, 3, 3, 3, 3};
  }
  // Returns to the island after two days in which rivals may have attacked.
  void ComeBack() {
    player_.lastRaidCheckTimer = Date::UtcNow().AddSeconds(-48 * 3600);
    Send("CORE", "MODE", "build");
    Run(0.5);
    PlayerTurn::Next();
  }
  // Completes the island, until the last message about it has been shown.
  void FinishIsland() {
    player_.cashResource.Add(1'000'000, true);
    for (std::size_t i = 0; i < 5; ++i) {
      player_.currentTowerSegmentLevels[i] = static_cast<int>(Economy::Current().SegmentsOf(0)[i].costs.size());
    }
    --player_.currentTowerSegmentLevels[4];
    ComeBack();
    Send("BASE", "BUILD", "4");
    const std::string reward = Format("UI COLLECT_COUNTER {}", Economy::Current().GetTowerReward(0).rewardEnergy);
    EXPECT_TRUE(RunUntil(20, [&] { return rounds->Count(reward) > 0; }));
  }
  static const std::string& Mode() { return First<VortelMaster>()->currentSubMenu; }
  static float View() { return First<GameCamera>()->PositionX(); }
  PlayerInfo& player_ = PlayerInfo::Instance();

 private:
  const RaidData usualRaids_ = RaidData::Current();
};

TEST_F(MasterTest, ASecondLobbyCommandStartsARound) {
  Send("CORE", "MODE", "build");
  EXPECT_EQ(rounds->Count("UI SET_DATA_TO PanelStart|MOVE|-1|0.3"), 1);
  Run(0.5);
  EXPECT_EQ(View(), GameCamera::BaseX);
  Send("CORE", "MODE", "lobby");
  Run(0.5);
  EXPECT_EQ(View(), GameCamera::TowerX);
  EXPECT_FALSE(rounds->run->IsRunning());
  Send("CORE", "MODE", "lobby");
  EXPECT_TRUE(rounds->run->IsRunning());
  EXPECT_EQ(Mode(), "ingame");
  EXPECT_EQ(player_.energyResource.amount, 49);
  First<BottomBar>()->OnBtnBet();  // too late for this round
  EXPECT_EQ(player_.betMultiplier.GetActualMultiplier(), 1);
}

TEST_F(MasterTest, AnUnknownModeDoesNotBlockTheWayToTheIsland) {
  Send("CORE", "MODE", "somewhere");
  Send("CORE", "MODE", "build");
  Run(0.5);
  EXPECT_EQ(View(), GameCamera::BaseX);
}

TEST_F(MasterTest, ARoundStartedOnAnyScreenIsShownAndPaidOnce) {
  for (const char* mode : {"shop", "build"}) {
    Send("CORE", "MODE", mode);
    Run(0.5);
    const int energy = player_.energyResource.amount;
    for (int taps = 0; taps < 2; ++taps) Send("CORE", "PLAY");
    EXPECT_EQ(player_.energyResource.amount, energy - 1) << mode;
    Run(0.5);
    EXPECT_EQ(View(), GameCamera::TowerX) << mode;
    Send("CORE", "RESET");
    Send("CORE", "MODE", "lobby");
  }
}

TEST_F(MasterTest, NewEnergyAllowsAHigherBet) {
  const Ref<BottomBar> bar = First<BottomBar>();
  const Ref<Label> bet = bar->btnBet->textCurrentBet;
  player_.energyResource.Add(49, true);
  const Color usual = bet->Color();
  for (int taps = 0; taps < 2; ++taps) bar->OnBtnBet();
  EXPECT_EQ(bet->Text(), "X3");
  EXPECT_NE(bet->Color(), usual) << "the highest bet must have another colour";
  player_.energyResource.Add(1);
  EXPECT_EQ(bet->Color(), usual);
}

// The card must not build a new tower: the ball could never leave its start disk.
TEST_F(MasterTest, ACardThatSlidesAwayBuildsNothing) {
  player_.cashResource.Add(1000, true);
  Send("CORE", "MODE", "build");
  Run(0.5);
  const Ref<Button> card = First<PanelBaseController>()->segmentPanels[0]->upgradeButton;
  Send("CORE", "MODE", "lobby");
  Send("CORE", "MODE", "lobby");  // starts a round
  card->Clicked.Raise();
  EXPECT_EQ(player_.cashResource.amount, 1000);
  Send("CORE", "RESET");
  Send("CORE", "MODE", "build");  // takes effect after the round
  Send("CORE", "MODE", "lobby");
  Run(1);
  EXPECT_EQ(Mode(), "build");
  card->Clicked.Raise();
  EXPECT_LT(player_.cashResource.amount, 1000);
}

TEST_F(MasterTest, ARaidNoticeDoesNotEndARound) {
  const auto notify = [] {
    Send("UI", "SET_DATA_TO", "PanelMenu|DAMAGED|nobody|Raid|Something is broken");
    return First<RaidNotificationPopup>();
  };
  const Ref<RaidNotificationPopup> notice = notify();
  Send("CORE", "PLAY");
  Run(0.5);
  EXPECT_FALSE(notice->Object().IsActive()) << "the notice must not hide the ball";
  notify()->OnFrameClick.Raise();
  EXPECT_EQ(Mode(), "ingame");
  EXPECT_TRUE(rounds->run->IsRunning());
  Send("CORE", "MODE", "lobby");  // the round is over
  Run(1);
  EXPECT_EQ(Mode(), "build");
  rounds->run->Reset();  // another way to end it
  EXPECT_FALSE(rounds->run->IsRunning());
}

TEST_F(MasterTest, ARequestForTheIslandSurvivesThePrizeOfThePreviousRound) {
  Send("CORE", "PLAY");
  Run(0.5);
  Send("UI", "COLLECT_COUNTER", "5");
  Send("CORE", "MODE", "lobby");  // shows the player's prize for a while
  Run(0.2);
  Send("CORE", "PLAY");
  Run(0.2);
  Send("CORE", "MODE", "build");  // takes effect after this round
  Run(4);
  EXPECT_EQ(Mode(), "ingame");
  Send("CORE", "MODE", "lobby");
  Run(1);
  EXPECT_EQ(Mode(), "build");
}

TEST_F(MasterTest, TheShopOpensOnlyAfterTheRound) {
  Send("CORE", "PLAY");
  Run(0.5);
  const int energy = player_.energyResource.amount;
  Send("CORE", "MODE", "shop");
  Send("CORE", "PLAY");
  EXPECT_EQ(Mode(), "ingame");
  EXPECT_EQ(player_.energyResource.amount, energy) << "the running round is already paid";
  Send("CORE", "MODE", "lobby");
  Run(1);
  EXPECT_EQ(Mode(), "shop");
}

TEST_F(MasterTest, TheRewardOfAnInterruptedRoundIsPaidAtTheNextStart) {
  Send("CORE", "PLAY");
  Autoplay::isOn = true;
  ASSERT_TRUE(RunUntil(90, [] { return OwedRound::Load().from == "luck"; }));
  Autoplay::isOn = false;
  const OwedRound drawn = OwedRound::Load();
  EXPECT_GT(drawn.reward.amount, 0);

  using enum DiskLuckReward::RewardType;
  struct {
    OwedRound owed;
    int cash, energy;
    const char* mode;
  } const cases[] = {
      {{"luck", true, 3, {100, CASH}}, 300, 0, "lobby"},     {{"luck", true, 2, {5, ENERGY}}, 0, 10, "lobby"},
      {{"luck", true, 2, {1, ATTACK}}, 0, 0, "attack"},      {{"attack", true, 2, {70, CASH}}, 140, 0, "lobby"},
      {{"revenge", true, 1, {70, CASH}}, 70, 0, "lobby"},    {{"steal", true, 4, {50, CASH}}, 200, 0, "lobby"},
      {{"steal", false, 4, {50, CASH}, 4321}, 0, 0, "steal"}};
  for (const auto& [owed, cash, energy, mode] : cases) {
    owed.Save();
    const int cashBefore = player_.cashResource.amount, energyBefore = player_.energyResource.amount;
    Restart();
    EXPECT_EQ(player_.cashResource.amount - cashBefore, cash) << ToJson(owed);
    EXPECT_EQ(player_.energyResource.amount - energyBefore, energy) << ToJson(owed);
    EXPECT_EQ(Mode(), mode) << ToJson(owed);
    EXPECT_FALSE(First<VortelMasterCore>()->IsRunning());
    const OwedRound left = OwedRound::Load();
    EXPECT_EQ(left.from, mode == std::string("lobby") ? "" : mode) << "a reward must not be paid twice";
    if (left.from == "steal") EXPECT_EQ(left.reward.amount, 50);
  }
  EXPECT_EQ(First<PanelStealController>()->textJackpot->Text(), "4.3K") << "the jackpot must keep its amount";
  OwedRound::Settle();
}

TEST_F(MasterTest, AStealInterruptedBeforeTheFirstSafeKeepsItsJackpot) {
  Send("CORE", "MODE", "steal");
  Run(1);
  const auto jackpot = [] { return First<PanelStealController>()->textJackpot->Text(); };
  const std::string drawn = jackpot();
  for (int kills = 0; kills < 3; ++kills) {
    Restart();
    EXPECT_EQ(jackpot(), drawn);
  }
  OwedRound::Settle();
}

TEST_F(MasterTest, AnInterruptedFallIsRepeatedOnceWithItsBet) {
  ChooseBet(3);
  Send("CORE", "PLAY");
  Run(0.5);
  const int energy = player_.energyResource.amount;
  ChooseBet(1);
  for (int kills = 0; kills < 2; ++kills) {
    Restart();
    EXPECT_TRUE(First<VortelMasterCore>()->IsRunning());
    EXPECT_EQ(Mode(), "ingame");
    EXPECT_EQ(player_.energyResource.amount, energy);
  }
  Autoplay::isOn = true;
  ASSERT_TRUE(RunUntil(90, [] { return OwedRound::Load().from == "luck"; }));
  Autoplay::isOn = false;
  EXPECT_EQ(OwedRound::Load().bet, 3);
  OwedRound::Settle();  // as when the prize is paid
  Restart();
  EXPECT_FALSE(First<VortelMasterCore>()->IsRunning());
}

TEST_F(MasterTest, AFallInterruptedDuringALessonCostsNothing) {
  player_.stealTutorial = "steal_7";
  const int energy = player_.energyResource.amount;
  Send("CORE", "PLAY");
  EXPECT_EQ(player_.energyResource.amount, energy - 1);
  for (int starts = 0; starts < 2; ++starts) {
    Restart();
    EXPECT_EQ(player_.energyResource.amount, energy);
    EXPECT_FALSE(First<VortelMasterCore>()->IsRunning());
  }
}

TEST_F(MasterTest, AnInterruptedFallKeepsItsAutomaticPlay) {
  player_.tokenResource.Add(5);
  Send("CORE", "TOGGLE_AUTOPLAY", "true");
  Run(0.1);
  ASSERT_TRUE(First<Player>()->IsAutoPlay());
  Restart();
  EXPECT_TRUE(First<Player>()->IsAutoPlay());
  EXPECT_EQ(player_.tokenResource.amount, 4);
  OwedRound::Settle();
}

TEST_F(MasterTest, AnIslandThatIsCompleteAtTheStartPaysOnceAndLeadsOn) {
  for (std::size_t i = 0; i < 5; ++i) {
    player_.currentTowerSegmentLevels[i] = static_cast<int>(Economy::Current().SegmentsOf(0)[i].costs.size());
  }
  player_.SaveData(false);
  const int paid = player_.cashResource.amount + Economy::Current().GetTowerReward(0).rewardCash;
  for (int starts = 0; starts < 2; ++starts) {
    Restart();
    EXPECT_EQ(player_.currentTowerLevel, 1);
    EXPECT_EQ(player_.cashResource.amount, paid);
    EXPECT_EQ(player_.cashResource.visibleAmount, paid);
  }
}

TEST_F(MasterTest, TheBackKeyLeadsOnlyToTheTower) {
  for (const char* mode : {"shop", "build"}) {
    Send("CORE", "MODE", mode);
    Run(0.5);
    Send("UI", "CLOSE_FROM_BACK");  // nothing is dimmed there
    EXPECT_EQ(Mode(), mode);
    engine::Input::ReportBackKey();
    Run(0.05);
    EXPECT_EQ(Mode(), "lobby") << mode;
    Run(0.5);
  }
  EXPECT_EQ(rounds->Count("SYSTEM MAP "), 0);
  EXPECT_FALSE(rounds->run->IsRunning());
}

TEST_F(MasterTest, WithoutEnergyTheShopOpens) {
  player_.energyResource.Add(0, true);
  Send("CORE", "PLAY");
  Run(0.5);
  EXPECT_EQ(Mode(), "shop");
  EXPECT_EQ(View(), GameCamera::ShopX);
  EXPECT_FALSE(rounds->run->IsRunning());

  Send("CORE", "MODE", "lobby");
  Run(1);
  for (int taps = 0; taps < 2; ++taps) {
    First<BottomBar>()->OnBtnPlay();
    Run(0.25);
  }
  EXPECT_EQ(Mode(), "shop") << "a double tap must not close the shop";
  Run(0.5);
  First<BottomBar>()->OnBtnPlay();
  EXPECT_EQ(Mode(), "lobby");
}

TEST_F(MasterTest, AnInvalidCommandLogsOneLineAndChangesNothing) {
  const struct {
    const char *channel, *action, *parameter;
  } wrong[] = {{"NOBODY", "OPEN", "PanelShop"},
               {"UI", "JUMP", ""},
               {"UI", "OPEN", "PanelNowhere"},
               {"UI", "OPEN_WITH", "PanelNowhere|x"},
               {"UI", "OPEN_FADE", "PanelNowhere"},
               {"UI", "EFFECT", "Thunder|1"},
               {"UI", "EFFECT", "SegmentUpgrade"},
               {"UI", "COLLECT_ITEM", "CASH"},
               {"UI", "COLLECT_ITEM", "CASH|much"},
               {"UI", "COLLECT_ITEM", "CASH|7|nowhere"},
               {"UI", "COLLECT_ITEM", "SHELLS|5"},
               {"UI", "COLLECT_COUNTER", "much"},
               {"UI", "SET_DATA_TO", "PanelStart|MOVE|left"},
               {"UI", "SET_DATA_TO", "PanelMenu|SYMBOL_ACQUIRED"},
               {"UI", "SET_DATA_TO", "PanelAttack|DAMAGED|7"},
               {"UI", "SET_DATA_TO", "PanelSymbolRewards|SHELLS|5"},
               {"SYSTEM", "ADD", "CASH"},
               {"SYSTEM", "ADD", "CASH|much"},
               {"SYSTEM", "FLY", ""},
               {"SOUND", "PLAY_BGM", "SILENCE|0"},
               {"SOUND", "PLAY_SFX_RANDOM", "PASS"},
               {"SOUND", "PLAY_HAPTIC", "strong"},
               {"TUTORIAL", "SET_REWARD_COUNT", "some"},
               {"TUTORIAL", "STOP", ""},
               {"WORLD", "SET_DATA", "first"},
               {"WORLD", "TURN", ""},
               {"CORE", "MODE", "nowhere"},
               {"CORE", "SET", "steal|1"},
               {"CORE", "AFTER_ISAD", ""},
               {"BASE", "BUILD", ""},
               {"BASE", "BUILD", "5"},
               {"BASE", "BUILD", "-1"},
               {"BASE", "ATTACK", "1"},
               {"BASE", "ATTACK", "house"},
               {"BASE", "RV_DONE", "true"},
               {"BASE", "SYSTEM", "ADD_CASH"},
               {"BASE", "SYSTEM", "ADD_CASH|much"},
               {"BASE", "REPAIR", "0"}};
  const std::string before = ToJson(player_);
  for (const auto& [channel, action, parameter] : wrong) {
    const LogCapture log;
    Send(channel, action, parameter);
    Run(0.5);
    const auto count = [&](std::string_view kind) {
      int lines = 0;
      for (std::size_t at = 0; (at = log.text.find(kind, at)) != log.text.npos; ++at) ++lines;
      return lines;
    };
    EXPECT_EQ(count("Error: ") + count("Warning: "), 1) << channel << " " << action << " " << parameter << log.text;
  }
  EXPECT_EQ(ToJson(player_), before);
  Send("CORE", "MODE", "lobby");
  Send("CORE", "MODE", "lobby");
  EXPECT_TRUE(rounds->run->IsRunning());
}

// A revenge is played without a bet. The bet returns afterwards, even if the energy no longer suffices to choose it.
TEST_F(MasterTest, ARevengeLeadsBackToTheTimelineAndRestoresTheBet) {
  const std::string rival = BotProfiles::Instance().Profiles[0].Username;
  for (const int energyLeft : {50, 8}) {
    player_.energyResource.Add(50, true);
    ChooseBet(5);
    player_.energyResource.Add(energyLeft, true);
    Send("CORE", "REVENGE", rival);
    EXPECT_EQ(player_.betMultiplier.GetActualMultiplier(), 1);
    Run(1);
    EXPECT_EQ(View(), GameCamera::BaseX);
    EXPECT_FALSE(First<VortelMaster>()->IsAtRest()) << "data from the cloud must wait until the revenge is over";
    Send("CORE", "MODE", "ingame_resume");
    Run(1);
    EXPECT_EQ(View(), GameCamera::TowerX);
    EXPECT_TRUE(First<PanelTimelineController>());
    EXPECT_FALSE(First<VortelMaster>()->IsAtRest());
    EXPECT_EQ(player_.betMultiplier.GetActualMultiplier(), 5) << energyLeft;
    Send("UI", "CLOSE", "PanelTimeline");
    EXPECT_TRUE(First<VortelMaster>()->IsAtRest());
  }
  EXPECT_EQ(Mode(), "lobby");

  player_.energyResource.Add(110, true);
  ChooseBet(10);
  player_.energyResource.Add(18, true);
  player_.ConsumeEnergy(10);  // the rest is enough for 5
  player_.energyResource.Add(110, true);
  Send("CORE", "REVENGE", rival);
  Run(1);
  Send("CORE", "MODE", "ingame_resume");
  EXPECT_EQ(player_.betMultiplier.GetMultiplier(), 5);
}

// The notice of a raid is still shown, and the round's last command is still pending, when the player watches the video
// for a revenge.
TEST_F(MasterTest, ARevengeIsNotInterruptedByARequestForTheIsland) {
  const std::string rival = BotProfiles::Instance().Profiles[0].Username;
  for (const bool isBefore : {false, true}) {
    if (isBefore) Send("CORE", "MODE", "build");
    Send("CORE", "REVENGE", rival);
    Run(1);
    if (!isBefore) Send("CORE", "MODE", "build");
    Run(1);
    EXPECT_TRUE(First<VortelBase>()->Shown()->IsAttackMode);
    Send("CORE", "MODE", "ingame_resume");
    Run(1);
    Send("UI", "CLOSE", "PanelTimeline");
    EXPECT_EQ(View(), GameCamera::TowerX);
    Send("CORE", "MODE", "build");
    Run(0.5);
    EXPECT_EQ(View(), GameCamera::BaseX) << isBefore;
    Send("CORE", "MODE", "lobby");
    Run(0.5);
  }
}

TEST_F(MasterTest, APaidRevengeWaitsForTheNextStart) {
  const std::string rival = BotProfiles::Instance().Profiles[0].Username;
  ChooseBet(5);
  Send("CORE", "REVENGE", rival);
  Run(0.2);
  Restart();
  Run(1);
  const Ref<PanelAttackController> attack = First<PanelAttackController>();
  ASSERT_TRUE(attack);
  EXPECT_TRUE(attack->IsRevenge);
  attack->OnButton(0);
  EXPECT_TRUE(RunUntil(12, [] { return !First<PanelAttackController>(); }));
  EXPECT_EQ(OwedRound::Load().from, "");
  EXPECT_EQ(player_.betMultiplier.GetMultiplier(), 5);
}

TEST_F(MasterTest, ANewRoundFirstShowsTheRaids) {
  LetRivalsAttack();
  ComeBack();
  Send("UI", "COLLECT_COUNTER", "5");  // the player sees the prize
  Send("CORE", "MODE", "lobby");
  Run(0.2);
  EXPECT_FALSE(First<PanelTimelineController>());
  const int energy = player_.energyResource.amount;
  Send("CORE", "PLAY");
  Run(0.2);
  EXPECT_TRUE(First<PanelTimelineController>());
  EXPECT_EQ(player_.energyResource.amount, energy);
  Send("UI", "CLOSE", "PanelTimeline");
  Send("CORE", "PLAY");
  EXPECT_TRUE(rounds->run->IsRunning());
}

// The notice must not time out behind the log.
TEST_F(MasterTest, AnOpenRaidLogShowsNewRaids) {
  LetRivalsAttack();
  ComeBack();
  Send("CORE", "MODE", "lobby");
  Run(0.5);
  const std::size_t first = All<TimelineEntry>().size();
  ASSERT_GT(first, 0u);
  Send("UI", "CLOSE", "PanelTimeline");
  Send("CORE", "MODE", "build");
  Run(0.5);
  player_.lastRaidCheckTimer = Date::UtcNow().AddSeconds(-48 * 3600);
  Send("UI", "COLLECT_COUNTER", "5");  // the player opens the log while the prize is shown
  Send("CORE", "MODE", "lobby");
  Run(0.3);
  Send("UI", "OPEN", "PanelTimeline");
  EXPECT_EQ(All<TimelineEntry>().size(), first);
  Run(3);
  EXPECT_GT(All<TimelineEntry>().size(), first);
}

TEST_F(MasterTest, TheBallStaysStillBehindTheRaidLog) {
  LetRivalsAttack();
  ComeBack();
  Send("CORE", "MODE", "lobby");
  Run(0.5);
  ASSERT_TRUE(First<PanelTimelineController>());
  const Body& ball = *rounds->run->player->rigidBody;
  EXPECT_TRUE(ball.IsKinematic());
  Send("UI", "CLOSE", "PanelTimeline");
  EXPECT_FALSE(ball.IsKinematic());

  Send("CORE", "PLAY");
  player_.lastRaidCheckTimer = Date::UtcNow().AddSeconds(-48 * 3600);  // as if the phone was put away meanwhile
  PlayerTurn::Next();
  Send("CORE", "RESET_LOST");
  Run(0.5);
  ASSERT_TRUE(First<PanelTimelineController>());
  EXPECT_TRUE(ball.IsKinematic()) << "the ball must also stay still after a lost round";
}

TEST_F(MasterTest, ATouchDoesNotTurnTheTowerBehindTheRaidLog) {
  using Touch = engine::Input::Touch;
  const auto report = [](Touch touch, float x) {
    engine::Input::Report(touch, {x * Device::ScreenSize().x, 0.6f * Device::ScreenSize().y});
    Loop::RunFrame(frame);
  };
  const auto turn = [] { return Disks().Place().LocalRotation() * Vec3::Forward; };
  LetRivalsAttack();
  Send("CORE", "PLAY");
  report(Touch::Press, 0.3f);
  player_.lastRaidCheckTimer = Date::UtcNow().AddSeconds(-48 * 3600);
  PlayerTurn::Next();
  rounds->run->OnAttackDone(0);
  ASSERT_TRUE(First<PanelTimelineController>());
  const Vec3 before = turn();
  report(Touch::Move, 0.6f);
  EXPECT_LT((turn() - before).Length(), 0.001f);
  report(Touch::Release, 0.6f);
}

TEST_F(MasterTest, RaidsAreNotShownWhileThePlayerLeavesForTheMap) {
  LetRivalsAttack();
  ComeBack();
  Send("UI", "COLLECT_COUNTER", "5");
  Send("CORE", "MODE", "lobby");
  Run(1);
  Send("UI", "CLOSE_ALL");  // as when leaving for the map
  Run(3);
  EXPECT_FALSE(First<PanelTimelineController>());
  EXPECT_TRUE(player_.timelineRaidInfo.timeLineRaidData.empty());
}

TEST_F(MasterTest, RaidsWaitUntilANewEventWasPresented) {
  SymbolCollectionEvent::Instance().Unlock();
  const auto raidsWereChecked = [&] { return rounds->Count("UI SET_DATA_TO PanelBase|RAIDED"); };
  Run(0.1);
  const int before = raidsWereChecked();
  const Ref<PanelCollectionEventSagaPopupController> popup = First<PanelCollectionEventSagaPopupController>();
  ASSERT_TRUE(popup);
  EXPECT_EQ(before, 0);
  popup->closeButton->Clicked.Raise();
  EXPECT_EQ(raidsWereChecked(), 1);
  Send("CORE", "CHECK_EVENT");
  EXPECT_EQ(raidsWereChecked(), 2);
  EXPECT_FALSE(First<PanelCollectionEventSagaPopupController>());

  SymbolCollectionEvent::Instance().TriggerNextEvent();
  Run(0.5);
  ASSERT_TRUE(First<PanelCollectionEventSagaPopupController>());
  EXPECT_EQ(raidsWereChecked(), 2);
  engine::Input::ReportBackKey();
  Run(0.1);
  EXPECT_EQ(raidsWereChecked(), 3);
  EXPECT_FALSE(First<PanelCollectionEventSagaPopupController>());
}

TEST_F(MasterTest, ANewEventIsPresentedAfterTheRaidLogCloses) {
  SymbolCollectionEvent& event = SymbolCollectionEvent::Instance();
  event.Unlock();
  Run(0.1);
  First<PanelCollectionEventSagaPopupController>()->closeButton->Clicked.Raise();
  Send("UI", "OPEN", "PanelTimeline");
  event.eventStartedDateTime = Date::UtcNow().AddSeconds(-72 * 3600);
  Run(1);
  EXPECT_FALSE(First<PanelCollectionEventSagaPopupController>());
  Send("CORE", "REVENGE", BotProfiles::Instance().Profiles[0].Username);  // leads back to the log
  Run(1);
  Send("CORE", "MODE", "ingame_resume");
  Run(1);
  EXPECT_FALSE(First<PanelCollectionEventSagaPopupController>());
  Send("UI", "CLOSE", "PanelTimeline");
  Run(1);
  EXPECT_TRUE(First<PanelCollectionEventSagaPopupController>());
}

TEST_F(MasterTest, ATapOnTheEventBarOpensItsPopupUnlessSymbolsFillIt) {
  SymbolCollectionEvent::Instance().Unlock();
  Run(0.1);
  const auto close = [] {
    First<PanelCollectionEventSagaPopupController>()->closeButton->Clicked.Raise();
    Run(1);
  };
  close();
  const Ref<EventCollectionBar> bar = First<EventCollectionBar>();
  const auto opens = [](const Rect& part) {
    for (const auto touch : {engine::Input::Touch::Press, engine::Input::Touch::Release}) {
      engine::Input::Report(touch, part.Center() * (Device::ScreenSize().x / 1080));
      Run(0.1);
    }
    return First<PanelCollectionEventSagaPopupController>() != nullptr;
  };
  bar->CollectSymbols(1, 0, 0, 0, nullptr);
  EXPECT_FALSE(opens(*bar->Get<Rect>()));
  Run(2);
  for (const Element* part : std::initializer_list<const Element*>{&*bar->barText, &*bar->leftIcon, &*bar->rightIcon,
                                                                   &*bar->eventTimerText}) {
    ASSERT_TRUE(opens(part->Area())) << part->Object().Name();
    close();
  }
}

TEST_F(MasterTest, ASwipeOverTheEventBarTurnsTheTowerInARound) {
  using Touch = engine::Input::Touch;
  SymbolCollectionEvent::Instance().Unlock();
  Run(0.1);
  First<PanelCollectionEventSagaPopupController>()->closeButton->Clicked.Raise();
  Run(1);
  const Ref<EventCollectionBar> bar = First<EventCollectionBar>();
  const auto turnsFrom = [](const Rect& part) {
    const auto ahead = [] { return Disks().Place().LocalRotation() * Vec3::Forward; };
    const Vec2 start = part.Center() * (Device::ScreenSize().x / 1080), way{0.2f * Device::ScreenSize().x, 0};
    const Vec3 before = ahead();
    for (const auto& [touch, place] :
         {std::pair(Touch::Press, start), {Touch::Move, start + way}, {Touch::Release, start + way}}) {
      engine::Input::Report(touch, place);
      Loop::RunFrame(frame);
    }
    return (ahead() - before).Length() > 0.1f;
  };
  Send("CORE", "PLAY");
  Run(0.5);
  ASSERT_EQ(Mode(), "ingame");
  for (const Element* part : std::initializer_list<const Element*>{&*bar->barText, &*bar->eventTimerText}) {
    EXPECT_TRUE(turnsFrom(part->Area())) << part->Object().Name();
  }
  bar->Init(true);  // as when symbols have filled it
  EXPECT_TRUE(turnsFrom(bar->barText->Area()));
}

TEST_F(MasterTest, AnInterruptedFightContinuesBeforeANewEventIsPresented) {
  SymbolCollectionEvent& event = SymbolCollectionEvent::Instance();
  event.Unlock();
  Run(0.1);
  event.eventStartedDateTime = Date::UtcNow().AddSeconds(-72 * 3600);
  event.SaveData(false);
  OwedRound{.from = "attack"}.Save();
  Restart();
  EXPECT_EQ(Mode(), "attack");
  EXPECT_FALSE(First<PanelCollectionEventSagaPopupController>());
  Run(1);
  First<PanelAttackController>()->OnButton(0);
  EXPECT_TRUE(RunUntil(20, [] { return First<PanelCollectionEventSagaPopupController>() != nullptr; }));
}

TEST_F(MasterTest, ADamagedInterruptedRoundDoesNotStopTheNextOne) {
  for (const OwedRound& owed :
       {OwedRound{.from = "atack"}, OwedRound{.from = "revenge"},
        OwedRound{.from = "attack", .isDrawn = true, .bet = 2'000'000'000, .reward = {.amount = 2'000'000'000}}}) {
    const int before = player_.cashResource.amount;
    owed.Save();
    Restart();
    EXPECT_EQ(Mode(), "lobby") << ToJson(owed);
    EXPECT_GE(player_.cashResource.amount, before) << ToJson(owed);
    Send("CORE", "PLAY");
    Run(0.5);
    EXPECT_EQ(Mode(), "ingame") << ToJson(owed);
    OwedRound::Settle();
    Restart();
  }
}

TEST_F(MasterTest, ALessonWaitsForAnInterruptedFight) {
  player_.currentTowerLevel = 1;
  player_.tokenResource.Add(5);
  for (std::string* lesson : {&player_.betTutorial, &player_.autoPlayTutorial}) {
    const std::string learned = std::exchange(*lesson, "");
    player_.SaveData(false);
    OwedRound{.from = "steal"}.Save();
    Restart();
    EXPECT_EQ(Mode(), "steal");
    EXPECT_EQ(*lesson, "") << "the lesson must wait until the interrupted fight is over";
    OwedRound::Settle();
    Restart();
    EXPECT_EQ(*lesson, learned);
  }
}

TEST_F(MasterTest, AnAdvancedPlayerAlsoGetsTheLessonAboutAutomaticPlay) {
  player_.IsAutoplayEnabled = true;  // available since today
  player_.autoPlayTutorial.clear();
  player_.fixedRewardCount = 12;
  Send("CORE", "MODE", "shop");
  Send("CORE", "MODE", "lobby");
  player_.IsAutoplayEnabled = false;
  EXPECT_EQ(player_.autoPlayTutorial, "autoPlay") << "without this lesson, neither raids nor events would ever come";
}

TEST_F(MasterTest, AnOpenEventPopupFollowsTheNextEvent) {
  Send("CORE", "MODE", "shop");  // nothing opens the popup again there
  Send("UI", "OPEN", "PanelCollectionEventSagaPopup");
  const auto popup = First<PanelCollectionEventSagaPopupController>();
  ASSERT_TRUE(popup);
  const std::string before = popup->title->Text();
  SymbolCollectionEvent::Instance().TriggerNextEvent();
  EXPECT_NE(popup->title->Text(), before);
}

TEST_F(MasterTest, ALessonIsShownAloneAndEndsWithoutItsButton) {
  First<BottomBar>()->IsBetButtonEnables = true;
  player_.betTutorial.clear();
  player_.IsAutoPlayRequested = true;
  Send("UI", "SET_DATA_TO", "PanelMenu|MODE|lobby");
  EXPECT_EQ(player_.betTutorial, "") << "the lesson must wait while the game plays automatically";
  player_.IsAutoPlayRequested = false;
  Send("UI", "SET_DATA_TO", "PanelMenu|MODE|lobby");
  EXPECT_EQ(player_.betTutorial, "bet");
  Run(6);
  EXPECT_TRUE(GSUITutorialHandler::TakesTouches());
  SymbolCollectionEvent::Instance().Unlock();
  Run(0.1);
  EXPECT_FALSE(First<PanelCollectionEventSagaPopupController>())
      << "the popup must wait, since the lesson would cover it";
  Send("CORE", "MODE", "attack");  // bets are not available there
  Run(1);
  EXPECT_FALSE(GSUITutorialHandler::TakesTouches());
}

TEST_F(MasterTest, LessonsForTheFirstTokensAreShownOneAtATime) {
  player_.currentTowerLevel = 1;
  player_.betTutorial.clear();
  player_.autoPlayTutorial.clear();
  player_.tokenResource.Add(5);
  player_.SaveData(false);
  Restart();
  EXPECT_EQ(player_.autoPlayTutorial, "autoPlay");
  EXPECT_EQ(player_.betTutorial, "");
  Send("TUTORIAL", "CONTINUE", "autoplay");
  Run(0.5);
  Send("CORE", "MODE", "shop");
  Send("CORE", "MODE", "lobby");
  EXPECT_EQ(player_.betTutorial, "bet");
}

TEST_F(MasterTest, WhatThePlayerBuildsBetweenTwoLessonsStays) {
  Send("TUTORIAL", "PLAY", "attack_3");
  player_.cashResource.Add(5000);
  Send("CORE", "MODE", "build");
  Run(0.5);
  const int before = player_.currentTowerSegmentLevels[4];
  First<VortelBase>()->Build(4);
  Run(0.1);
  player_.LoadData(true);  // as each start does during these lessons
  EXPECT_EQ(player_.currentTowerSegmentLevels[4], before + 1);
}

// The clock of the raids would otherwise run from the installation.
TEST_F(MasterTest, RivalsRaidOnlyAfterTheLastLesson) {
  player_.lastRaidCheckTimer = Date::UtcNow().AddSeconds(-3 * 86400);
  player_.currentTowerLevel = 1;
  player_.betTutorial.clear();
  Send("TUTORIAL", "PLAY", "bet");
  EXPECT_LT(Date::UtcNow().SecondsSince(player_.lastRaidCheckTimer), 60);
}

TEST_F(MasterTest, HintsAndCountersHideWhenThePlayerOpensAScreen) {
  const Ref<GameObject> hint = First<GSUITutorialHandler>()->textContainers.front()->Object();
  const Ref<GameObject> counter = First<GSUIEffectManager>()->counter->Object();
  const auto show = [&] {
    Send("TUTORIAL", "PLAY", "attack_3");
    Run(1.2);
    Send("UI", "COLLECT_COUNTER", "500");
    Run(0.4);
    EXPECT_TRUE(hint->IsActive());
    EXPECT_TRUE(counter->IsActive());
  };
  show();
  Send("UI", "OPEN", "PanelTimeline");
  Run(0.3);
  EXPECT_FALSE(hint->IsActive());
  EXPECT_FALSE(counter->IsActive());
  Send("UI", "CLOSE", "PanelTimeline");
  Run(0.3);
  show();
  Send("CORE", "MODE", "build");
  EXPECT_FALSE(hint->IsActive());

  Send("CORE", "MODE", "lobby");
  Send("TUTORIAL", "PLAY", "attack_3");
  Run(0.5);
  Send("CORE", "MODE", "build");
  Run(3);
  EXPECT_FALSE(hint->IsActive());
  Send("UI", "OPEN", "PanelTimeline");
  Send("UI", "CLOSE", "PanelTimeline");
  Run(1.5);
  EXPECT_FALSE(hint->IsActive()) << "the hint must stay hidden while the player is at the island";
  Send("CORE", "MODE", "lobby");
  Run(0.2);
  Send("UI", "OPEN", "PanelTimeline");
  Run(1.5);
  EXPECT_FALSE(hint->IsActive());
  Send("UI", "CLOSE", "PanelTimeline");
  Run(1.5);
  EXPECT_TRUE(hint->IsActive()) << "the hint must come back, since the player has not seen it yet";
}

TEST_F(MasterTest, TheHintAboutDraggingEndsWithTheFirstDrag) {
  using Touch = engine::Input::Touch;
  const auto report = [](Touch touch, float x) {
    engine::Input::Report(touch, {x * Device::ScreenSize().x, 0.6f * Device::ScreenSize().y});
    Loop::RunFrame(frame);
  };
  const Ref<GameObject> hint = First<GSUITutorialHandler>()->textContainers.front()->Object();
  for (const bool isShown : {true, false}) {  // the player may drag before the hint appears
    Send("TUTORIAL", "PLAY", "core_1");
    Run(isShown ? 1 : 0.1);
    EXPECT_EQ(hint->IsActive(), isShown);
    report(Touch::Press, 0.3f);
    report(Touch::Move, 0.6f);
    report(Touch::Release, 0.6f);
    Run(1);
    EXPECT_FALSE(hint->IsActive());
  }
}

TEST_F(MasterTest, TheSecondsTimerRunsOnceAfterReenabling) {
  const Ref<VortelMaster> master = First<VortelMaster>();
  master->SetEnabled(false);
  master->SetEnabled(true);
  int seconds = 0;
  const Subscription listener = player_.OnTimeChange.Add([&] { ++seconds; });
  Run(5.5);
  player_.OnTimeChange.Remove(listener);
  EXPECT_EQ(seconds, 5);
}

// Also if the player was interrupted on a rival's island.
TEST_F(MasterTest, AnInterruptedLessonContinuesInItsOwnMode) {
  struct {
    const char *attack, *steal, *command, *mode;
  } const cases[] = {{"core_2", "", "TUTORIAL PLAY tower_0", "build"},
                     {"attack_2", "", "TUTORIAL PLAY attack_2", "attack"},
                     {"attack_6", "", "TUTORIAL PLAY attack_6", "attack"},
                     {"DONE", "steal_6", "TUTORIAL PLAY steal_7", "lobby"},  // the stolen cash is already paid
                     {"DONE", "steal_5", "TUTORIAL PLAY steal_3", "steal"},
                     {"DONE", "steal_6", "TUTORIAL PLAY steal_3", "steal"},
                     {"DONE", "steal_1", "TUTORIAL PLAY steal_2", "lobby"}};
  rounds->Object().KeepBetweenScenes();
  for (const auto& [attack, steal, command, mode] : cases) {
    player_.attackTutorial = attack;
    player_.stealTutorial = steal;
    Scenes::Load("VortelTower");
    Run(0.2);
    ASSERT_TRUE(RunUntil(5, [] { return First<VortelMaster>() != nullptr; }));
    Run(1.5);
    EXPECT_GE(rounds->Count(command), 1) << command;
    EXPECT_EQ(Mode(), mode) << command;
  }
}

TEST_F(MasterTest, RaidsWaitUntilANewIslandWasCelebrated) {
  RaidData::Current().StealChance = 1;
  FinishIsland();
  Run(1);
  EXPECT_EQ(Mode(), "lobby");
  EXPECT_FALSE(First<PanelTimelineController>());
  EXPECT_TRUE(RunUntil(1, [] { return First<PanelTimelineController>() != nullptr; }));
}

TEST_F(MasterTest, TheBetLessonWaitsUntilANewIslandWasCelebrated) {
  player_.betTutorial.clear();
  FinishIsland();
  Run(1);
  EXPECT_EQ(player_.betTutorial, "");
  EXPECT_TRUE(RunUntil(1, [&] { return player_.betTutorial == "bet"; }));
}

}  // namespace
}  // namespace game
