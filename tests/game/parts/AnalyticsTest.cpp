// Analytics of the second mode.
#include "base/Text.h"
#include "game/parts/analytics/Analytics.h"
#include "game/parts/islanddata/SymbolCollectionEvent.h"
#include "tests/game/common/helpers/KitTest.h"
#include "tests/game/parts/AnalyticsEvents.h"

namespace game {
namespace {
using testing::HasSubstr;
using testing::Not;

class MasterAnalytics : public KitTest {
 protected:
  MasterAnalytics() {
    player_.LoadData(false);
    player_.currentTowerSegmentLevels = {0, 2, 0, 0, 0};
    player_.cashResource.amount = 900;
    player_.shieldResource.amount = 2;
  }

  std::string Last(const std::string& name) const { return sent_.Last(name); }

  const AnalyticsEvents sent_;
  PlayerInfo& player_ = PlayerInfo::Instance();
};

TEST_F(MasterAnalytics, TheRoundIsCountedBeforeItsStartIsReported) {
  Analytics::GameStartEvent(true);
  EXPECT_THAT(Last("game_start"), HasSubstr(R"("round_id":1,)"));
  EXPECT_THAT(Last("game_start"), HasSubstr(R"("is_auto_played":true)"));
  RoundResult round;
  round.luckyRewardType = "CASH";
  round.convertedEnergyEarned = 3;
  round.level = 22;
  round.analyticsLevel = -1;  // for an endless tower
  Analytics::GameFinishEvent(round);
  EXPECT_EQ(player_.fixedRewardCount, 1);
  for (const char* part : {R"("level":"-1")", R"("lucky_disc_result":"CASH")", R"("battery_converted":3)",
                           R"("cash_balance":900)", R"("inside_level":22)"}) {
    EXPECT_THAT(Last("game_finish"), HasSubstr(part));
  }
}

TEST_F(MasterAnalytics, OnlyAPlayerWithoutLevelsIsReportedAsNew) {
  Analytics::AppStartEvent();
  EXPECT_NE(Last("app_open_new_user"), "");
  Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 1);
  const std::string before = Last("app_open_new_user");
  Analytics::AppStartEvent();
  EXPECT_EQ(Last("app_open_new_user"), before);
  EXPECT_THAT(Last("app_open_balance"), HasSubstr(R"("shield_balance":2)"));
}

TEST_F(MasterAnalytics, AButtonThatOpensNothingReportsItsOwnScreen) {
  Analytics::SetButtonAnalytics({"shop", "bet"});
  EXPECT_THAT(Last("ui_click"), HasSubstr(R"("privious_screen":"shop","button_name":"bet","open_screen":"shop")"));
  EXPECT_THROW(Analytics::SetButtonAnalytics({"shop"}), std::exception);
}

TEST_F(MasterAnalytics, ARaidReportsItsCost) {
  Analytics::ReceivedAttack(1, true);
  EXPECT_THAT(Last("item_transaction"), HasSubstr(R"("item":"SHIELD")"));
  EXPECT_THAT(Last("item_transaction"),
              HasSubstr(R"("transaction_type":"out","currency_used":"GAMEPLAY","balance":2.0)"));
  EXPECT_THAT(Last("attack"), HasSubstr(R"("attack_result":"true")"));
  EXPECT_THAT(Last("attack"), HasSubstr(R"("part_repair_cost":0)"));
  player_.DamageBuilding(0, "Robin", 1);
  Analytics::ReceivedAttack(1, false);
  EXPECT_THAT(Last("attack"), HasSubstr(R"("attacked_part_id":1,"attacked_part_level":2,"attack_result":"false")"));
  EXPECT_THAT(Last("attack"), Not(HasSubstr(R"("part_repair_cost":0)")));
  Analytics::ReceivedSteal(70);
  EXPECT_THAT(Last("item_transaction"), HasSubstr(R"("nb_units":70.0,"transaction_type":"out")"));
  EXPECT_THAT(Last("steal"), HasSubstr(R"("cash_amount":70)"));
}

TEST_F(MasterAnalytics, ALockedSymbolEventIsNotReported) {
  SymbolCollectionEvent& event = SymbolCollectionEvent::Instance();
  Analytics::SymbolEventStarted();
  Analytics::AppStartEvent();
  EXPECT_EQ(Last("collection_event_start"), "");
  event.Unlock();
  event.currentRewardIndex = 4;
  Analytics::SymbolEventEnded();
  EXPECT_THAT(Last("collection_event_finish"), HasSubstr(R"("completed_step_count":4)"));
  EXPECT_THAT(Last("collection_event_finish"),
              HasSubstr(Format(R"("event_name":"{}")", event.GetCurrentSymbolEvent().eventName)));

  Economy& economy = Economy::Current();
  const Economy before = economy;
  economy.towerRewards.at(0).energyToCoinRatio = 2.9f;
  event.SetData({{.cash = 30, .effort = 10}, {.energy = 5, .effort = 20}}, 1, 1, 1, 1, 0);
  Analytics::SymbolEventStepCompleted(0);
  EXPECT_THAT(Last("collection_event_step_complete"), HasSubstr(R"("event_step_token_amount":10,"rewards":"CASH:60")"));
  Analytics::SymbolEventStepCompleted(1);
  EXPECT_THAT(Last("collection_event_step_complete"), HasSubstr(R"("rewards":"ENERGY:5")"));
  economy = before;
  event.SetData(economy);
}

}  // namespace
}  // namespace game
