// The second mode without its scene: commands, energy, rewards, raids and the symbol event.
#include <limits>
#include <set>

#include "base/Random.h"
#include "engine/input/Input.h"
#include "engine/platform/Clock.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/Config.h"
#include "game/common/config/MasterConfigs.h"
#include "game/island/buildings/BuildNotifier.h"
#include "game/island/fights/BotProfiles.h"
#include "game/island/fights/RaidController.h"
#include "game/island/panels/EventNavButton.h"
#include "game/island/panels/ShopAmounts.h"
#include "game/parts/islandcommands/GSEventHandler.h"
#include "game/parts/islanddata/Economy.h"
#include "game/parts/islanddata/EconomyAdaptor.h"
#include "game/parts/islanddata/OwedRound.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/islanddata/RaidData.h"
#include "game/parts/islanddata/RaidDataAdaptor.h"
#include "game/parts/islanddata/SymbolCollectionEvent.h"
#include "game/parts/texts/Formatter.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {
using Reward = DiskLuckReward::RewardType;
using testing::ElementsAre;

class Listener : public GSEventHandler {
 public:
  std::vector<std::string>* heard = nullptr;
  std::string name;
  std::function<void()> then;
  void OnEventRaised(const std::string& action, const std::string& parameter) override {
    heard->push_back(name + ":" + action + ":" + parameter);
    if (then) then();
  }
};

class Rules : public KitTest {
 protected:
  Rules() {
    Date::Pretend(now_);
    PlayerTurn::Next();
    Load();
  }
  void Load() {
    player_.LoadData(false);
    player_.cashResource.visibleAmount = player_.cashResource.amount;
  }
  void Pass(double minutes) { Date::Pretend(now_ = now_.AddSeconds(minutes * 60)); }

  Date now_ = Date::Parse("2026-05-01 12:00:00");
  PlayerInfo& player_ = PlayerInfo::Instance();
  SymbolCollectionEvent& symbols_ = SymbolCollectionEvent::Instance();
};

TEST_F(Rules, CommandsReachActiveListenersTheLatestFirst) {
  std::vector<std::string> heard;
  const auto add = [&](const char* name) -> Listener& {
    GameObject& object = AddObject(name);
    object.SetActive(false);
    Listener& listener = object.Add<Listener>();
    listener.heard = &heard;
    listener.name = name;
    listener.eventGroupHandlerObjects = {"UI"};
    object.SetActive(true);
    return listener;
  };
  Listener& first = add("a");
  Listener& second = add("b");
  GSEvents& bus = GSEvents::Tower();
  bus.TriggerEvent("ui", "open", "PanelShop|1");
  EXPECT_THAT(heard, ElementsAre("b:OPEN:PanelShop|1", "a:OPEN:PanelShop|1"));

  heard.clear();
  GSEventData command{"UI", "OPEN", "PanelShop"};
  second.then = [&] { command.eventParam = "PanelBase"; };  // must not change the running command
  bus.TriggerEvent(command);
  EXPECT_THAT(heard, ElementsAre("b:OPEN:PanelShop", "a:OPEN:PanelShop"));
  heard.clear();
  second.then = [&] { command.eventParam = "PanelSaga"; };
  bus.TriggerEvent("UI", "OPEN", command.eventParam);
  EXPECT_THAT(heard, ElementsAre("b:OPEN:PanelBase", "a:OPEN:PanelBase"));

  heard.clear();
  second.then = [&] { second.SetEnabled(false); };
  bus.TriggerEvent("UI", "CLOSE");
  bus.TriggerEvent("UI", "CLOSE");
  EXPECT_THAT(heard, ElementsAre("b:CLOSE:", "a:CLOSE:", "a:CLOSE:"));

  second.SetEnabled(true);
  heard.clear();
  second.then = [&] { first.SetEnabled(false); };
  bus.TriggerEvent("UI", "CLOSE");
  EXPECT_THAT(heard, ElementsAre("b:CLOSE:"));  // once, and only by active listeners
  first.SetEnabled(true);
  second.SetEnabled(false);

  heard.clear();
  second.then = [] { throw std::runtime_error("no such panel"); };
  second.SetEnabled(true);
  const LogCapture log;
  bus.TriggerEvent("UI", "OPEN", "Nowhere");
  EXPECT_THAT(heard, ElementsAre("b:OPEN:Nowhere"));
  EXPECT_TRUE(log.Has("no such panel\nTriggerEventUI:OPEN:Nowhere"));
  second.then = nullptr;
  second.eventGroupHandlerObjects.clear();
  second.eventHandlerObjects = {{"ui", "Open", ""}};
  first.SetEnabled(false);
  heard.clear();
  bus.TriggerEvent({"UI", "CLOSE", "x"});
  bus.TriggerEvent({"UI", "OPEN", "x"});
  EXPECT_THAT(heard, ElementsAre("b:OPEN:x"));
  GSEvents::World().TriggerEvent("UI", "OPEN", "x");  // another bus
  EXPECT_EQ(heard.size(), 1u);
  second.eventGroupHandlerObjects = {"weather"};
  bus.events.push_back("WEATHER");
  bus.TriggerEvent("Weather", "Rain");
  bus.events.pop_back();
  EXPECT_EQ(heard.back(), "b:RAIN:");
  first.then = nullptr;
}

TEST(Commands, FieldsKeepsEmptyFieldsAndTheUnsplitRest) {
  EXPECT_THAT(GSEvents::Fields("PanelShop|MOVE|-1|"), ElementsAre("PanelShop", "MOVE", "-1", ""));
  EXPECT_THAT(GSEvents::Fields("UI|SET_DATA_TO|PanelShop|RV_SHOP", 3),
              ElementsAre("UI", "SET_DATA_TO", "PanelShop|RV_SHOP"));
}

TEST(Amounts, AreShortenedAndRoundedDown) {
  const std::pair<double, std::pair<const char*, const char*>> cases[] = {
      {999, {"999", "999"}},           {1999, {"1.9K", "1999"}},     {12000, {"12.0K", "12.00K"}},
      {999999, {"999.9K", "999.99K"}}, {1234567, {"1.2M", "1.23M"}}, {2.5e9, {"2.5B", "2.50B"}},
      {3.21e13, {"32.1T", "32.10T"}},  {-5000, {"-5000", "-5000"}},
  };
  for (const auto& [number, texts] : cases) {
    EXPECT_EQ(Formatter::FormatNumber(number), texts.first);
    EXPECT_EQ(Formatter::FormatNumberDetail(number), texts.second);
  }
}

TEST(StoredRecords, ListAllTheirFields) {
  EXPECT_EQ(base::UnlistedFields(OwedRound()) + base::UnlistedFields(SymbolEventProgress()) +
                base::UnlistedFields(TimelineRaidData()) + base::UnlistedFields(DamageBuildingData()),
            "")
      << "these fields are missing in RECORD_FIELDS, and are never stored";
}

TEST_F(Rules, ANewPlayersStartValuesAndLaterChangesAreStored) {
  const Economy& economy = Economy::Current();
  EXPECT_EQ(player_.cashResource.amount, economy.initialCash);
  EXPECT_EQ(player_.energyResource.amount, economy.initialEnergy);
  player_.cashResource.Add(77);
  player_.UpgradeTowerSegment(2);
  player_.DamageBuilding(0, "Pippa", 2);
  player_.SaveRaid("Pippa", TimelineRaidData::RaidType::RECEIVED, now_, 0);
  player_.cashResource.amount = 0;  // not stored
  Load();
  EXPECT_EQ(player_.cashResource.amount, economy.initialCash + 77);
  EXPECT_THAT(player_.currentTowerSegmentLevels, ElementsAre(0, 0, 1, 0, 0));
  EXPECT_EQ(player_.damageBuildingPlayerInfo.GetBuildingDamage(0, 2), 1);
  EXPECT_EQ(player_.timelineRaidInfo.timeLineRaidData.at(0).date, now_);
  player_.cashResource.Add(1);  // subscribers from before LoadData still store
  Load();
  EXPECT_EQ(player_.cashResource.amount, economy.initialCash + 78);
}

TEST_F(Rules, TheNextPlayerInTheSameProcessGetsNoOldTimers) {
  player_.SetAttackRV(true);
  player_.SetAttackRVSeen();
  player_.SetRevengeComplete("nobody");
  player_.UpgradeTowerSegment(1);
  symbols_.IsShouldEventEnd = true;
  Pass(60);
  Preferences::DeleteAll();
  Load();
  EXPECT_EQ(symbols_.GetRemainingTime(), "48:00:00");
  EXPECT_EQ(symbols_.currentEventIndex, 0);
  EXPECT_TRUE(player_.IsAttackRVAvailable());
  EXPECT_EQ(player_.lastRaidCheckTimer, now_);
  EXPECT_EQ(player_.lastOpenedTimeline, Date());

  player_.UpgradeTowerSegment(1);
  player_.SaveData(true);
  Preferences::Set("VM_PLAYER", std::string("{}"));  // without any fields
  Load();
  EXPECT_EQ(player_.currentTowerSegmentLevels[1], 0);
  player_.UpgradeTowerSegment(1);
  Preferences::Set("VM_PLAYER", std::string());  // a new player, despite the snapshot of a lesson
  Load();
  EXPECT_EQ(player_.currentTowerSegmentLevels[1], 0);
}

TEST_F(Rules, TheSymbolEventContinuesWhenTheFirstLessonRestarts) {
  player_.SaveData(true);  // like each lesson
  Pass(90);
  Load();
  player_.LoadData(true);
  EXPECT_EQ(symbols_.GetRemainingTime(), "46:30:00");

  player_.cashResource.Add(321, true);
  player_.UpgradeTowerSegment(1);
  Preferences::Set("VM_PLAYER_SNAPSHOT", std::string(R"({"attackTutorial":"core_1"})"));
  player_.LoadData(true);
  EXPECT_EQ(player_.attackTutorial, "core_1");
  EXPECT_EQ(player_.currentTowerSegmentLevels[1], 0);
  EXPECT_EQ(player_.cashResource.amount, 321);  // missing fields are unchanged
}

TEST_F(Rules, ShownAmountsFollowALessonThatRestarts) {
  Resource& cash = player_.cashResource;
  cash.Add(200, true);
  cash.visibleAmount = 200;
  player_.SaveData(true);
  for (const bool isRunning : {false, true}) {
    cash.Add(500, true);
    cash.UpdateVisibleAmount();
    Run(isRunning ? 0.1 : 0.3);
    std::vector<int> shown;
    const Subscription purse = cash.OnVisibleChange.Add([&](int amount) { shown.push_back(amount); });
    player_.LoadData(true);
    Run(0.3);
    cash.OnVisibleChange.Remove(purse);
    EXPECT_THAT(shown, ElementsAre(200));
  }
}

TEST_F(Rules, WonTokensSurviveAKillButNotTheRestartOfTheirLesson) {
  player_.tokenResource.Add(7, true);
  player_.tokenResource.amount = 0;  // killed during a fall
  Load();
  EXPECT_EQ(player_.tokenResource.amount, 7);
  player_.SaveData(true);
  player_.tokenResource.Add(1);
  player_.LoadData(true);  // the lesson restarts
  Load();
  EXPECT_EQ(player_.tokenResource.amount, 7);
}

TEST_F(Rules, StoringDuringLoadDataOverwritesNothing) {
  player_.UpgradeTowerSegment(2);
  const Subscription storing = player_.OnAutoPlayChange.Add([&](bool) { player_.IncreasePlayCount(); });
  Load();
  player_.OnAutoPlayChange.Remove(storing);
  EXPECT_EQ(player_.currentTowerSegmentLevels[2], 1);
  EXPECT_EQ(player_.playCount, 1);
}

TEST_F(Rules, ADamagedRecordIsKeptAndReplacedByTheLastLessonsRecord) {
  player_.cashResource.Add(1000);
  player_.SaveData(true);
  Preferences::Set("VM_PLAYER", std::string("{\"cashRes"));
  const int had = player_.cashResource.amount;
  Load();
  EXPECT_EQ(player_.cashResource.amount, had);
  EXPECT_EQ(Preferences::GetText("VM_PLAYER_DAMAGED"), "{\"cashRes");
  player_.DamageBuilding(0, "Pippa", 7);  // does not exist
  Load();
  EXPECT_TRUE(player_.damageBuildingPlayerInfo.dioramaDamage.empty());
  player_.cashResource.Add(-2'000'000'000, true);
  symbols_.currentRewardCollected = -9;
  symbols_.SaveData(false);
  Load();
  EXPECT_EQ(player_.cashResource.amount + symbols_.currentRewardCollected, 0);
}

TEST_F(Rules, ResettingAnIslandRemovesItsDamage) {
  player_.UpgradeTowerSegment(2);
  player_.DamageBuilding(0, "Pippa", 2);
  player_.ResetTowerProgress();
  EXPECT_EQ(player_.GetTowerProgress(player_.currentTowerSegmentLevels), 0);
  Load();
  EXPECT_TRUE(player_.damageBuildingPlayerInfo.dioramaDamage.empty());
}

TEST_F(Rules, ADamagedBuildingDoesNotReduceTheProgressOfOthers) {
  player_.currentTowerSegmentLevels = {1, 2, 0, 0, 0};
  const float both = player_.GetTowerProgress(player_.currentTowerSegmentLevels);
  for (int hit = 0; hit < 3; ++hit) player_.DamageBuilding(0, "Pippa", 0);
  EXPECT_FLOAT_EQ(player_.GetTowerProgress(player_.currentTowerSegmentLevels), both * 2 / 3);
}

TEST_F(Rules, TheBadgeCountsAffordableBuildingsAndSkipsExpensiveOnes) {
  Economy& economy = Economy::Current();
  const Economy before = economy;
  const SegmentCost complete{{100}};
  economy.towers = {{.segments = {{{10, 500, 20, 30}}, complete, complete, complete, complete}}};
  player_.currentTowerSegmentLevels = {0, 1, 1, 1, 1};
  player_.DamageBuilding(0, "Pippa", 2);
  const int repair = RaidData::Current().GetRepairCost(1, 1, complete.costs);
  const std::pair<int, int> cases[] = {{9, 0}, {10, 1}, {60, 3}, {60 + repair, 4}, {100'000, 5}};
  for (const auto& [cash, count] : cases) {
    player_.cashResource.amount = cash;
    EXPECT_EQ(BuildNotifier::GetCurrentNotifierCount(), count) << cash;
  }
  economy = before;
}

TEST_F(Rules, EnergyRefillsWithTime) {
  player_.energyResource.amount = 50;
  EXPECT_TRUE(player_.ConsumeEnergy(3));
  EXPECT_EQ(player_.GetRemainingTime(), "01:00:00");
  Pass(59.99);
  EXPECT_EQ(player_.GetRemainingTime(), "00:00:01");
  EXPECT_EQ(player_.energyResource.amount, 47);
  Pass(0.02);
  EXPECT_EQ(player_.GetRemainingTime(), "00:00:00");
  EXPECT_EQ(player_.energyResource.amount, 50);

  Pass(600);
  player_.energyResource.amount = 52;  // won or bought energy
  EXPECT_TRUE(player_.ConsumeEnergy(5));
  EXPECT_EQ(player_.GetRemainingTime(), "01:00:00");
  EXPECT_EQ(player_.energyResource.amount, 47);

  player_.energyResource.amount = 10;
  EXPECT_FALSE(player_.ConsumeEnergy(100));
  Pass(150);
  EXPECT_TRUE(player_.ConsumeEnergy(1));
  EXPECT_EQ(player_.energyResource.amount, 19);
  EXPECT_EQ(player_.GetRemainingTime(), "00:30:00");  // 30 minutes have already passed

  for (const bool restarts : {true, false}) {
    Pass(-50);  // the clock was wrong
    if (restarts) Load();
    EXPECT_EQ(player_.GetRemainingTime(), "01:00:00");
  }
  player_.lastRaidCheckTimer = now_;
  Date::Pretend(Date::Parse("1970-01-01 00:05:00"));  // after an empty battery
  EXPECT_EQ(player_.GetRemainingTime(), "01:00:00");
  EXPECT_EQ(player_.lastRaidCheckTimer, now_);  // otherwise there would be raids of a whole year
}

TEST_F(Rules, TheNightAfterAClockThatWasAYearAheadBringsEnergyAndVideos) {
  constexpr double year = 365 * 24 * 60;
  for (const bool restarts : {true, false}) {
    Pass(year);
    player_.energyResource.amount = 50;
    EXPECT_TRUE(player_.ConsumeEnergy(50));
    player_.SetAttackRVSeen();
    Pass(12 * 60 - year);
    if (restarts) Load();
    EXPECT_EQ(player_.GetRemainingTime(), "00:00:00");
    EXPECT_EQ(player_.energyResource.amount, 50);
    EXPECT_GE(now_, player_.lastAttackRVUpdate);
  }
}

TEST_F(Rules, TheBetNeverCostsMoreEnergyThanThereIs) {
  BetMultiplier& bet = player_.betMultiplier;
  std::vector<int> row;
  for (int i = 0; i < 5; ++i) row.push_back(bet.SetNextMultiplier(60));
  EXPECT_THAT(row, ElementsAre(2, 3, 5, 1, 2));

  player_.energyResource.amount = 120;
  while (bet.GetMultiplier() != 10) player_.SetNextBetMultiplier();
  player_.energyResource.amount = 18;
  EXPECT_TRUE(player_.ConsumeEnergy(bet.GetMultiplier()));
  EXPECT_EQ(bet.GetActualMultiplier(), 10);  // of the paid round
  EXPECT_EQ(bet.GetMultiplier(), 5);
  bet.currentMultiplierIndex = 7;
  EXPECT_EQ(bet.SetNextMultiplier(10), 1);
  for (const int chosen : {2, 1, 2}) EXPECT_EQ(bet.SetNextMultiplier(2), chosen);  // 3 would open the shop
  EXPECT_TRUE(bet.IsLastBetMultiplier(2));
  EXPECT_FALSE(bet.IsLastBetMultiplier(3));

  for (const int energy : {2000, 127, 27}) {  // without another tap on the bet, all energy can be played
    player_.energyResource.amount = 2000;
    while (bet.GetMultiplier() != 20) player_.SetNextBetMultiplier();
    player_.energyResource.amount = energy;
    while (player_.energyResource.amount > 0) ASSERT_TRUE(player_.ConsumeEnergy(bet.GetMultiplier())) << energy;
    EXPECT_EQ(bet.GetMultiplier(), 1);
  }
}

TEST_F(Rules, ThreeRevengesInTwelveHoursEachForTheRivalsLatestAttack) {
  using enum TimelineRaidData::RaidType;
  const auto raid = [&](const char* name, TimelineRaidData::RaidType type, double hoursAgo) {
    player_.SaveRaid(name, type, now_.AddSeconds(-hoursAgo * 3600), 0);
  };
  raid("Pippa", RECEIVED, 50);  // too long ago
  raid("Pippa", RECEIVED, 30);
  raid("Pippa", RECEIVED_BLOCKED, 20);
  raid("Mateo", RECEIVED, 10);
  raid("Pippa", STEAL_RECEIVED, 5);
  const auto avenged = [&] {
    std::string marks;
    for (const TimelineRaidData& each : player_.timelineRaidInfo.timeLineRaidData) marks += each.isAvenged ? '1' : '0';
    return marks;
  };
  EXPECT_FALSE(player_.IsRevengeAvailable());  // disabled
  player_.SetRevengeRV(true);
  for (const char* marks : {"00100", "01100", "01100"}) {
    EXPECT_TRUE(player_.IsRevengeAvailable());
    player_.SetRevengeComplete("Pippa");
    EXPECT_EQ(avenged(), marks);
    Pass(60);
  }
  Load();
  player_.TryResetRevengeRVTime();
  EXPECT_FALSE(player_.IsRevengeAvailable());
  Pass(9 * 60);  // twelve hours after the first revenge
  player_.TryResetRevengeRVTime();
  EXPECT_TRUE(player_.IsRevengeAvailable());
}

TEST_F(Rules, TheWheelGivesTheRewardsOfTheTable) {
  Economy table;
  table.fixedDiskLuckReward = {{1, Reward::ATTACK}, {0, Reward::ATTACK}, {50, Reward::CASH}};
  table.towerRewards = {{.rewardCashMultiplier = 1.25f}, {.rewardCashMultiplier = 2}};
  table.diskRewardDistributions = {{.shield = 1}, {.cash = 1}, {.steal = 1}, {}};
  table.cashPayTable = table.shieldPayTable = table.stealPayTable = {{1, 30}};
  table.symbolPayTable = {{1, 5}, {0, 25}};
  struct Case {
    int island, round, won;
    Reward kind;
    int amount, base;
  };
  const Case cases[] = {
      {0, 2, 2, Reward::CASH, 62, 0},     // halves are rounded to the even number
      {0, 3, 2, Reward::SHIELD, 30, 30},  // after the fixed rewards
      {1, 0, 2, Reward::SYMBOL, 25, 25},  // introduces symbols
      {1, 0, 3, Reward::CASH, 60, 30},   {2, 0, 0, Reward::STEAL, 60, 60}, {7, 0, 0, Reward::CASH, 100, 100},
  };
  for (const Case& each : cases) {
    const auto [reward, base] = table.GetDiskLuckReward(each.island, each.round, each.won);
    EXPECT_EQ(reward.rewardType, each.kind) << each.island << " " << each.round;
    EXPECT_EQ(reward.amount, each.amount) << each.island << " " << each.round;
    EXPECT_EQ(base, each.base) << each.island << " " << each.round;
  }
  EXPECT_TRUE(table.IsForceAttackFail(0, 1));
  for (const auto& [island, round] : {std::pair(0, 0), {1, 1}, {0, 3}}) {
    EXPECT_FALSE(table.IsForceAttackFail(island, round)) << island << " " << round;
  }
}

TEST_F(Rules, TheFirstRoundsHaveFixedRewards) {
  const Economy& economy = Economy::Current();
  for (int round = 0; round < std::ssize(economy.fixedDiskLuckReward); ++round) {
    const auto [reward, base] = economy.GetDiskLuckReward(0, round, 0);
    EXPECT_EQ(reward.rewardType, economy.fixedDiskLuckReward[static_cast<std::size_t>(round)].rewardType);
    EXPECT_EQ(base, 0);
  }
  std::set<Reward> later;
  for (int i = 0; i < 1000; ++i) {
    const auto [reward, base] = economy.GetDiskLuckReward(3, 0, 50);
    EXPECT_GT(reward.amount, 0);
    EXPECT_GT(base, 0);
    later.insert(reward.rewardType);
  }
  EXPECT_EQ(later.size(), 7u);
}

TEST_F(Rules, NoTokensAreWonWhileAutomaticPlayIsFree) {
  EconomyAdaptor& tables = EconomyAdaptor::Instance();
  tables.SetCurrentEconomy("Economy_default_no");
  for (int i = 0; i < 500; ++i) {
    EXPECT_NE(Economy::Current().GetDiskLuckReward(3, 0, 50).first.rewardType, Reward::TOKEN);
  }
  for (const FixedDiskLuckReward& first : Economy::Current().fixedDiskLuckReward) {
    EXPECT_NE(first.rewardType, Reward::TOKEN);
    EXPECT_GT(first.amount, 0);
  }
  tables.SetCurrentEconomy("nowhere");
  EXPECT_EQ(Economy::Current().name, "Economy_default");
}

TEST_F(Rules, OtherTablesTakeMissingValuesFromTheDefaultTable) {
  EconomyAdaptor& tables = EconomyAdaptor::Instance();
  const int usual = Economy::Current().initialCash;
  const std::size_t islands = Economy::Current().towerRewards.size();
  tables.SetCurrentEconomy("Economy_generous");
  EXPECT_GT(Economy::Current().initialCash, usual);
  EXPECT_EQ(Economy::Current().towerRewards.size(), islands);
  tables.SetCurrentEconomy("Economy_default");
}

TEST_F(Rules, TheCurrentTableStaysIfThereIsNoOther) {
  EconomyAdaptor& prices = EconomyAdaptor::Instance();
  RaidDataAdaptor& raids = RaidDataAdaptor::Instance();
  const std::pair inUse(prices.economy, raids.raidData);
  const auto allPrices = std::exchange(prices.economies, {});
  const auto allRaids = std::exchange(raids.raidDatas, {});
  prices.SetCurrentEconomy("nowhere");
  raids.SetCurrentRaidData("nowhere");
  prices.economies = allPrices;
  raids.raidDatas = allRaids;
  EXPECT_EQ(std::pair(prices.economy, raids.raidData), inUse);
}

TEST_F(Rules, AMissingPackSizeFallsBackToTheDefault) {
  VortelMasterConfig config;
  config.energyPacks = {30, 80, 0};
  const ConfigOverride shorter(config);
  EXPECT_EQ(ShopAmount("com.morvik.tower.hammerpack2"), 80);
  EXPECT_EQ(ShopAmount("com.morvik.tower.hammerpack3"), 200);
  EXPECT_EQ(ShopAmount("com.morvik.tower.hammerpack6"), 2800);
  EXPECT_EQ(ShopAmount("rv"), config.amountEnergyReward);
}

TEST_F(Rules, RivalsRaidWhileThePlayerIsAway) {
  RaidController& raids = AddObject("Raids").Add<RaidController>();
  RaidData& table = RaidData::Current();
  const RaidData before = table;
  table.RaidInterval = 1;
  table.AttackChance = 1;
  table.StealChance = 0;
  table.RaidPerSessionCap = 4;
  EXPECT_EQ(table.GetReceivedRaidsCount(10 * 60, 1, 4).size(), 4u);  // followed by a pause
  EXPECT_EQ(table.GetReceivedRaidsCount(0.9 * 60, 1, 4).size(), 0u);
  const std::vector<Date> ofAMonth = table.GetReceivedRaidsCount(30 * 24 * 60, 1, 4);
  EXPECT_EQ(ofAMonth.size(), table.GetReceivedRaidsCount(48 * 60, 1, 4).size());
  EXPECT_GE(ofAMonth.front(), now_.AddSeconds(-48 * 3600));
  table.RaidInterval = 72;
  EXPECT_THAT(table.GetReceivedRaidsCount(30 * 24 * 60, 1, 4), ElementsAre(now_)) << "even rare raids must come";
  table.RaidInterval = 1;

  player_.attackTutorial = "DONE";
  player_.currentTowerSegmentLevels = {0, 2, 0, 0, 0};
  player_.shieldResource.amount = 1;
  Pass(10 * 60);
  player_.UpdateLastTimelineOpen();  // before the first raid
  std::vector<std::string> sent;
  const Subscription listener = GSEvents::Tower().Sent.Add(
      [&](const std::string&, const std::string& action, const std::string& text) { sent.push_back(action + text); });
  raids.CheckRaid();
  EXPECT_EQ(player_.shieldResource.amount, 0);
  EXPECT_EQ(player_.damageBuildingPlayerInfo.GetBuildingDamage(0, 1), 2);  // damage is limited to the building's level
  EXPECT_EQ(player_.timelineRaidInfo.timeLineRaidData.size(), 3u);
  EXPECT_GT(player_.timelineRaidInfo.timeLineRaidData.front().date, player_.lastOpenedTimeline)
      << "the latest raid must count as unseen";
  EXPECT_THAT(sent, testing::Contains("OPENPanelTimeline"));

  table.RepairBuildingPercentageCost = 0.35f;
  EXPECT_EQ(table.GetRepairCost(2, 1, {70, 100}), 35);

  table.AttackChance = 0;
  table.StealChance = 1;
  player_.cashResource.amount = 1000;
  player_.cashResource.visibleAmount = 700;  // the rest is still flying to its counter
  sent.clear();
  Pass(60);
  raids.CheckRaid();
  Run(1);
  EXPECT_EQ(player_.cashResource.visibleAmount, player_.cashResource.amount - 300);
  EXPECT_LT(player_.cashResource.amount, 1000);
  EXPECT_GE(player_.cashResource.amount, 1000 - 1000 * static_cast<double>(table.MaxStealAmount));
  EXPECT_THAT(sent, testing::Contains(testing::HasSubstr("PanelMenu|STOLEN|")));
  GSEvents::Tower().Sent.Remove(listener);
  table = before;
}

TEST_F(Rules, RivalsTakeNothingFromAPlayerWhoHasNothing) {
  RaidController& raids = AddObject("Raids").Add<RaidController>();
  player_.attackTutorial = "DONE";
  player_.cashResource.amount = 1;
  player_.shieldResource.amount = 1;
  Pass(5);
  raids.DebugForceNextAttack();
  raids.DebugForceNextSteal();
  raids.CheckRaid();
  EXPECT_TRUE(player_.timelineRaidInfo.timeLineRaidData.empty());
  EXPECT_EQ(player_.cashResource.amount, 1);
  EXPECT_EQ(player_.shieldResource.amount, 1);
  EXPECT_EQ(player_.lastRaidCheckTimer, now_);  // the raids have happened nevertheless
}

TEST_F(Rules, WhatRivalsTookWhileTheClockWasAheadComesBack) {
  RaidController& raids = AddObject("Raids").Add<RaidController>();
  const RaidData before = RaidData::Current();
  RaidData::Current().AttackChance = RaidData::Current().StealChance = 1;
  player_.attackTutorial = "DONE";
  player_.currentTowerSegmentLevels = {0, 2, 0, 0, 0};
  player_.cashResource.Add(1000, true);
  player_.shieldResource.Add(1, true);
  player_.DamageBuilding(0, "Pippa", 1);
  player_.SaveRaid("Pippa", TimelineRaidData::RaidType::RECEIVED, now_, 0);
  constexpr double month = 30 * 24 * 60;
  Pass(month);
  raids.CheckRaid();
  RaidData::Current() = before;
  EXPECT_EQ(player_.damageBuildingPlayerInfo.GetBuildingDamage(0, 1), 2);
  EXPECT_LT(player_.cashResource.amount, 1000);
  EXPECT_EQ(player_.shieldResource.amount, 0);
  Pass(1 - month);
  Load();
  EXPECT_EQ(player_.damageBuildingPlayerInfo.GetBuildingDamage(0, 1), 1);
  EXPECT_EQ(player_.cashResource.amount, 1000);
  EXPECT_EQ(player_.shieldResource.amount, 1);
  EXPECT_EQ(player_.timelineRaidInfo.timeLineRaidData.size(), 1u);
}

TEST_F(Rules, ASymbolEventThatEndedWhileTheClockWasAheadContinues) {
  constexpr double month = 30 * 24 * 60;
  const int effort = symbols_.GetCurrentSymbolEvent().GetSymbolEventReward(0).effort;
  symbols_.Unlock();
  symbols_.Collect(effort + 3);
  const int theme = symbols_.currentEventIndex;
  Pass(month);
  symbols_.GetRemainingTime();
  symbols_.SaveData(false);
  Pass(60 - month);
  Load();
  EXPECT_FALSE(symbols_.IsShouldEventEnd) << "the event had not ended yet";

  Pass(month);
  symbols_.GetRemainingTime();
  symbols_.TriggerNextEvent();
  EXPECT_EQ(symbols_.currentRewardCollected, 0);
  Pass(60 - month);
  Load();
  symbols_.GetRemainingTime();
  ASSERT_TRUE(symbols_.IsShouldEventEnd);
  symbols_.TriggerNextEvent();
  EXPECT_EQ(symbols_.currentEventIndex, theme);
  EXPECT_EQ(symbols_.currentRewardIndex, 1);
  EXPECT_EQ(symbols_.currentRewardCollected, 3);
  EXPECT_EQ(symbols_.GetRemainingTime(), "46:00:00");

  Pass(month);
  symbols_.GetRemainingTime();
  symbols_.TriggerNextEvent();
  symbols_.Collect(effort + 4);
  Pass(60 - month);
  Load();
  EXPECT_EQ(symbols_.GetRemainingTime(), "48:00:00");
  EXPECT_FALSE(symbols_.IsShouldEventEnd) << "the player has got further in the later event";
  EXPECT_EQ(symbols_.currentRewardCollected, 4);
}

TEST_F(Rules, AnUnlockedSymbolEventGivesThePlayerTime) {
  for (const auto& [hours, left] : {std::pair(40, "08:00:00"), {47, "48:00:00"}}) {
    symbols_.ResetAllData();
    Pass(hours * 60);
    symbols_.Unlock();
    EXPECT_EQ(symbols_.GetRemainingTime(), left);
  }
}

TEST_F(Rules, SymbolStepsPayOnceAndEventsFollowEachOther) {
  EXPECT_TRUE(symbols_.Collect(0).empty());
  const int first = symbols_.GetCurrentSymbolEvent().GetSymbolEventReward(0).effort;
  symbols_.ResetAllData();
  EXPECT_EQ(symbols_.Collect(first).size(), 1u);  // possible even if the event is disabled
  EXPECT_EQ(symbols_.currentRewardIndex, 1);      // no step pays twice
  Pass(60 * 48 * 3);                              // the event is not updated in this time
  int starts = 0;
  const base::Subscription heard = symbols_.OnEventStarted.Add([&starts] { ++starts; });
  symbols_.Unlock();
  symbols_.OnEventStarted.Remove(heard);
  EXPECT_EQ(starts, 1);
  EXPECT_EQ(symbols_.currentEventIndex, 3);
  EXPECT_EQ(symbols_.actualEventID, 0);
  EXPECT_EQ(symbols_.Collect(first + 3).size(), 1u);
  EXPECT_EQ(symbols_.currentRewardCollected, 3);
  EXPECT_EQ(symbols_.GetRemainingTime(), "48:00:00");

  const Date start = symbols_.eventStartedDateTime;
  Pass(60 * 60);
  EXPECT_EQ(symbols_.GetRemainingTime(), "00:00:00");
  EXPECT_TRUE(symbols_.IsShouldEventEnd);
  symbols_.TriggerNextEvent();
  EXPECT_EQ(symbols_.eventStartedDateTime, start.AddSeconds(48 * 3600));  // not the current time
  EXPECT_EQ(symbols_.currentRewardCollected, 0);
  EXPECT_EQ(symbols_.GetRemainingTime(), "36:00:00");

  Pass(60.0 * 24 * 365 * 50);  // the clock was wrong
  EXPECT_EQ(symbols_.GetRemainingTime(), "00:00:00");
  symbols_.TriggerNextEvent();
  EXPECT_NE(symbols_.GetRemainingTime(), "00:00:00");

  for (int step = 0; step < 200; ++step) {
    const SymbolEventReward reward = symbols_.GetCurrentSymbolEvent().GetSymbolEventReward(step);
    ASSERT_GT(reward.effort, 0) << step;
    ASSERT_GT(reward.GetRewardAmount(), 0) << step;
  }
}

TEST_F(Rules, TheMapButtonStartsTheNextEventAndCountsDown) {
  const ConfigOverride master(VortelMasterConfig{.IsMasterEnabled = true});
  GameObject& object = AddObject("Event");
  object.SetActive(false);
  auto& button = object.Add<SagaEventNavButton>();
  button.buttonImage = object.AddChild("Symbol").Add<Picture>();
  button.button = object.AddChild("Button").Add<Button>();
  button.timerText = object.AddChild("Time").Add<Label>();
  button.tooltipRectTransform = object.AddChild("Tip").Add<Rect>();
  symbols_.Unlock();
  Pass(60 * 49);
  EXPECT_EQ(symbols_.GetRemainingTime(), "00:00:00");
  object.SetActive(true);
  EXPECT_EQ(symbols_.actualEventID, 1);
  EXPECT_EQ(button.timerText->Text(), "47:00:00");
  Pass(60);
  Run(0.3);
  EXPECT_EQ(button.timerText->Text(), "46:00:00");
  Pass(60);
  Clock::StandStill(2);
  Run(0.02);
  EXPECT_EQ(button.timerText->Text(), "45:00:00") << "the countdown must also run while the screen rests";

  symbols_.IsUnlocked = false;
  const Ref<GameObject> tip = button.tooltipRectTransform->Object();
  button.OnButtonClicked();
  Run(0.3);
  EXPECT_TRUE(tip->IsActive());
  for (const Input::Touch step : {Input::Touch::Press, Input::Touch::Release}) Input::Report(step, {2, 2});
  Run(0.3);
  EXPECT_FALSE(tip->IsActive());

  button.SetEnabled(false);
  Pass(60);
  Run(0.3);
  EXPECT_EQ(button.timerText->Text(), "45:00:00");
}

TEST_F(Rules, TheShownAmountFollowsTheRealOne) {
  Resource cash(100);
  std::vector<int> shown;
  cash.OnVisibleChange.Add([&](int amount) { shown.push_back(amount); });
  cash.Add(std::numeric_limits<int>::max());
  EXPECT_EQ(cash.amount, std::numeric_limits<int>::max());
  cash.Add(150, true);
  cash.UpdateVisibleAmount(30);
  Run(0.1);
  cash.UpdateVisibleAmount();
  EXPECT_EQ(shown.back(), 130);  // the first animation was finished
  Run(0.3);
  EXPECT_EQ(cash.visibleAmount, 150);
}

}  // namespace
}  // namespace game
