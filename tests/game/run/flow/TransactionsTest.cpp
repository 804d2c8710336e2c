/*
 * Tests which events the game sends to analytics and how their values are written. Each test first
 * creates an AnalyticsEvents and later searches its text for pieces of JSON, so the order of
 * fields within a piece matters. Custom events take values either from AddNewEvent, which keeps
 * them until SendCustomEvent, or directly from Track, and the two must not mix. The last test
 * counts performance measurements per scene instead.
 */
#include "base/Text.h"
#include "game/parts/analytics/Analytics.h"
#include "game/parts/analytics/ScenePerformanceTracker.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/run/flow/GameManager.h"
#include "game/run/tower/Base.h"
#include "tests/game/common/helpers/KitTest.h"
#include "tests/game/parts/AnalyticsEvents.h"

namespace game {
namespace {

TEST_F(KitTest, ACurrencyTransactionReportsAmountAndDirection) {
  const AnalyticsEvents analytics;
  GameManager::CurrencyTransactionEvent(25, TransactionPlacementID::GAME_FINISH);
  // The sign becomes the direction: -40 is sent as 40.0 with "out", and 25 as 25.0 with "in".
  GameManager::CurrencyTransactionEvent(-40, TransactionPlacementID::MAP_UPGRADE);
  const std::string events = analytics.SoFar();
  using testing::HasSubstr;
  EXPECT_THAT(events, HasSubstr(R"("nb_units":25.0,"transaction_type":"in","currency_used":"GAMEPLAY","balance":100.0,)"
                                R"("placement":"GAME_FINISH","placement_id":"GAME_FINISH")"));
  EXPECT_THAT(events, HasSubstr(R"("nb_units":40.0,"transaction_type":"out","currency_used":"GAMEPLAY")"));
  EXPECT_THAT(events, HasSubstr(R"("context":{"diorama_id":0,"round_id":0,"user_stars":0,"battery_multiplier":1)"));
}

TEST_F(KitTest, GameplayEventsReportTheLevelNumber) {
  const AnalyticsEvents analytics;
  AddObject("Analytics").Add<VortelAnalyticsManager>();
  GameManager& game = AddObject("Game").Add<GameManager>();
  // Levels count from zero here but from one in the events, so 6 is reported as "7".
  Base::SetCurrentLevel(6);
  game.TrackLevelWon();
  game.TrackSessionStart();
  // The current level is static and would carry over into other tests; the events above have
  // already been sent with the old value.
  Base::SetCurrentLevel(0);
  const std::string events = analytics.SoFar();
  using testing::HasSubstr;
  EXPECT_THAT(events, HasSubstr(R"("event_category":"GAMEPLAY","event_name":"LevelPassed","levelnumber":"7")"));
  EXPECT_THAT(events, HasSubstr(R"("event_name":"MainMenuView","currentcurrencyamount":"100",)"
                                R"("shophasnotification":"False","levelnumber":"7","bestscore":"0")"));
}

TEST_F(KitTest, EventValuesAreSentAsTexts) {
  const AnalyticsEvents sent;
  auto& analytics = AddObject("Analytics").Add<VortelAnalyticsManager>();
  // A literal 0 could also be read as a null pointer, which would be sent as an empty text like
  // the name below; it must arrive as "0".
  analytics.AddNewEvent("count", 0);
  analytics.AddNewEvent("won", true);
  analytics.AddNewEvent("seconds", 12.0f);
  analytics.AddNewEvent("release", "2.0");
  analytics.AddNewEvent("name", nullptr);
  // A name that is already pending is refused and its first value kept, so the event still says
  // "0".
  EXPECT_THROW(analytics.AddNewEvent("count", 1), std::invalid_argument);
  analytics.SendCustomEvent("Played");
  EXPECT_THAT(sent.SoFar(), testing::HasSubstr(R"("count":"0","won":"True","seconds":"12","release":"2.0","name":"")"));
}

TEST_F(KitTest, TrackDoesNotUsePendingValuesOfAnotherEvent) {
  const AnalyticsEvents sent;
  // Without a manager the event is dropped, not queued: it must not turn up once a manager exists.
  VortelAnalyticsManager::Track("Early", {{"coins", 3}});  // nothing sends events yet
  auto& analytics = AddObject("Analytics").Add<VortelAnalyticsManager>();
  // This value stays pending across the Track call. Track sends its own 7 without a clash over the
  // name, and "Lost" then still carries the 5.
  analytics.AddNewEvent("coins", 5);
  VortelAnalyticsManager::Track("Won", {{"coins", 7}, {"first", true}, {"ball", nullptr}});
  analytics.SendCustomEvent("Lost");
  using testing::HasSubstr;
  const std::string events = sent.SoFar();
  EXPECT_THAT(events, HasSubstr(R"("coins":"7","first":"True","ball":"")"));
  EXPECT_THAT(events, HasSubstr(R"("coins":"5")"));
  EXPECT_THAT(events, testing::Not(HasSubstr("Early")));
}

TEST_F(KitTest, EachSceneIsMeasuredWhileItIsActive) {
  const AnalyticsEvents sent;
  const auto measured = [&](const std::string& scene) {
    const std::string events = sent.SoFar(), context = Format(R"("measurement_context":"{}")", scene);
    int count = 0;
    for (auto at = events.find(context); at != events.npos; at = events.find(context, at + 1)) ++count;
    return count;
  };
  Scenes list;
  list.Add("Startup", [](Scene& scene) -> Routine {
    // Startup is loaded twice, so a further tracker is added each time beside the one made below.
    // Scenes must still not be measured twice.
    scene.AddObject("Measurements").Add<ScenePerformanceTracker>();
    co_return;
  });
  for (const char* name : {"Hall", "Garden"}) list.Add(name, [](Scene&) -> Routine { co_return; });
  AddObject("Measurements").Add<ScenePerformanceTracker>();  // before the first scene is loaded
  Run(0.1);
  // Hall is loaded twice in a row but counts as one measurement, and Startup is not measured at
  // all. Garden is still active after the loop, so its measurement has to be sent when the game
  // quits.
  for (const char* name : {"Startup", "Hall", "Hall", "Startup", "Garden"}) {
    Scenes::Load(name);
    Run(0.1);
  }
  EXPECT_EQ(measured("Hall"), 1);
  EXPECT_EQ(measured("Startup"), 0);
  Loop::Quit();
  EXPECT_EQ(measured("Garden"), 1);
  Run(0.1);
  // Ends a measurement that might still be running, so that a wrongly measured scene would show up
  // in the count.
  sdk::MorvikTevla::StopTrackScenePerformance();
  EXPECT_EQ(measured("Kept"), 0) << "the scene for kept objects must not be measured";
}

}  // namespace
}  // namespace game
