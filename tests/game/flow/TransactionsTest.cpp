/*
 * Checks the text that analytics writes for currency transactions and for level and menu events.
 * Each test empties the analytics folder, starts analytics, triggers its events and reads the
 * files back. Reading comes before Close, so the events must be on disk by then.
 */
#include <filesystem>

#include "../kits/KitTest.h"
#include "game/flow/GameManager.h"
#include "game/flow/VortelAnalyticsManager.h"
#include "game/master/data/Analytics.h"
#include "game/tower/Base.h"
#include "sdk/analytics/MorvikAnalyticsManager.h"

namespace game {
namespace {

// What analytics has written so far.
std::string Events() {
  // The order of files in a directory is unspecified, so the tests look for pieces of single
  // events and not for a sequence.
  std::string all;
  for (const auto& file : std::filesystem::directory_iterator(Files::PlayerFolder() + "/MorvikAnalyticsSDK")) {
    all += Files::Read(file.path());
  }
  return all;
}

TEST_F(KitTest, TransactionsSayWhatWasEarnedAndWhatWasSpent) {
  std::filesystem::remove_all(Files::PlayerFolder() + "/MorvikAnalyticsSDK");
  sdk::MorvikAnalyticsManager::Init({}, {});
  // The sign decides the direction: 25 is told as 25.0 "in", and -40 as 40.0 "out", without the
  // minus.
  GameManager::CurrencyTransactionEvent(25, TransactionPlacementID::GAME_FINISH);
  GameManager::CurrencyTransactionEvent(-40, TransactionPlacementID::MAP_UPGRADE);
  const std::string events = Events();
  sdk::MorvikAnalyticsManager::Close();
  using testing::HasSubstr;
  // The balance is the same 100 that the other test sees without any transaction: the event
  // reports an amount but does not add it.
  EXPECT_THAT(events, HasSubstr(R"("nb_units":25.0,"transaction_type":"in","currency_used":"GAMEPLAY","balance":100.0,)"
                                R"("placement":"GAME_FINISH","placement_id":"GAME_FINISH")"));
  EXPECT_THAT(events, HasSubstr(R"("nb_units":40.0,"transaction_type":"out","currency_used":"GAMEPLAY")"));
  EXPECT_THAT(events, HasSubstr(R"("context":{"diorama_id":0,"round_id":0,"user_stars":0,"battery_multiplier":1)"));
}

TEST_F(KitTest, FixedEventsSayWhichLevelItIs) {
  std::filesystem::remove_all(Files::PlayerFolder() + "/MorvikAnalyticsSDK");
  sdk::MorvikAnalyticsManager::Init({}, {});
  AddObject("Analytics").Add<VortelAnalyticsManager>();
  GameManager& game = AddObject("Game").Add<GameManager>();
  // Levels count from 0 here and from 1 in the events, so 6 is told as "7".
  Base::SetCurrentLevel(6);
  game.TrackLevelWon();
  game.TrackSessionStart();
  // The level is static, so it is reset before the checks.
  Base::SetCurrentLevel(0);
  const std::string events = Events();
  sdk::MorvikAnalyticsManager::Close();
  using testing::HasSubstr;
  EXPECT_THAT(events, HasSubstr(R"("event_category":"GAMEPLAY","event_name":"LevelPassed","levelnumber":"7")"));
  EXPECT_THAT(events, HasSubstr(R"("event_name":"MainMenuView","currentcurrencyamount":"100",)"
                                R"("shophasnotification":"False","levelnumber":"7","bestscore":"0")"));
}

}  // namespace
}  // namespace game
