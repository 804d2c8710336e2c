/*
 * Checks how an event becomes one line of JSON, and the values around it: sessions, durations, day
 * counts, the user id and the choice of the server. Tests set the time with Date::Pretend instead
 * of waiting for it. The session manager and the storage helper are single instances that keep
 * their state between calls, so the order of the steps within a test matters.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <cmath>
#include <filesystem>
#include <thread>

#include "base/Errors.h"
#include "base/Log.h"
#include "base/MainThread.h"
#include "base/Record.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "sdk/analytics/AnalyticsEventTimer.h"
#include "sdk/analytics/AnalyticsLogger.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"
#include "sdk/analytics/AnalyticsUserIdHelper.h"
#include "sdk/analytics/EnvironmentSettings.h"
#include "sdk/analytics/KelEvent.h"
#include "sdk/analytics/OstraThreadExecutor.h"
#include "sdk/core/Crypto.h"
#include "sdk/core/PlatformUtils.h"

using namespace sdk;
using base::Date;
using engine::Preferences;

namespace {

// Starts each test with empty preferences and a fixed date. The member now is initialized before
// the body of the constructor runs, although it is declared below it. The process id keeps the
// folders of test programs apart that run at the same time.
struct Analytics : testing::Test {
  Analytics() {
    engine::Files::SetPlayerFolder(testing::TempDir() + "analytics" + std::to_string(getpid()));
    Preferences::DeleteAll();
    Date::Pretend(now);
  }
  const Date now = Date::Parse("2026-03-01 10:20:30");
};

// Returns the JSON text of a member as it stands, so a string keeps its quotes. A missing member
// gives an empty text, which the tests use to check that something was left out.
std::string Member(const std::string& json, const std::string& name) {
  for (const auto& [key, value] : base::JsonMembers(json)) {
    if (key == name) return value;
  }
  return "";
}

TEST_F(Analytics, AnEventLineHasItsEnvelopeDataAndContext) {
  const base::LogCapture log;
  struct Parameters : KelEventBasicParameters {
    std::string GetPlatform() const override { return "android"; }
    std::string GetAppBundleId() const override { return "com.test"; }
  } const parameters;
  const KelSessionInfo session{"s1", 12, 3};
  // Data loses its empty value and the NaN, which JSON cannot express. In the context, "Level
  // Type" becomes level_type, and the empty level_type after it does not replace the 7. The name
  // that begins with a digit and the nested Properties are refused with a log line. The seed is
  // the largest 64-bit number and must not turn negative or lose digits.
  KelEvent::Content content{.name = "level_complete",
                            .data = {{"score", 1.5f}, {"none", Value()}, {"ratio", std::nan("")}, {"text", "a\"b\n"}},
                            .context = {{"Level Type", 7},
                                        {"level_type", Value()},
                                        {"1st", true},
                                        {"won", true},
                                        {"grade", 'A'},
                                        {"seed", ~std::uint64_t{0}},
                                        {"list", Properties{{"a", 1}}}},
                            .id = "e1"};
  const KelEvent event = KelEvent::Create(content, parameters, session, "key");
  const std::string line = event.ToJson();
  EXPECT_EQ(event.GetName() + event.GetId(), "level_completee1");
  EXPECT_TRUE(line.starts_with(
      R"({"id":"e1","name":"level_complete","type":"custom","created_at":"2026-03-01T10:20:30.000Z","session_id":"s1","session_length":12,"session_count":3,)"))
      << line;
  EXPECT_EQ(Member(line, "data"), R"({"score":1.5,"text":"a\"b\n"})");
  EXPECT_EQ(Member(line, "context"), R"({"level_type":7,"won":true,"grade":"A","seed":18446744073709551615})");
  EXPECT_TRUE(log.Has("Context Property name '1st'") && log.Has("must not be an object of type Properties"));
  EXPECT_EQ(Member(line, "advertising_id"), "");

  // The tracking id is computed from this shorter JSON, in which session_id comes before
  // created_at, the other way round than in the line. The text is turned into Base64, signed with
  // the key, and the signature is Base64 again, so another order of the members would give another
  // id.
  const std::string identity =
      R"({"id":"e1","name":"level_complete","type":"custom","session_id":"s1","created_at":"2026-03-01T10:20:30.000Z","bundle_id":"com.test","platform":"android"})";
  EXPECT_EQ(Member(line, "tracking_id"),
            "\"" + Crypto::ToBase64(Crypto::HmacSha256("key", Crypto::ToBase64(identity))) + "\"");
  EXPECT_EQ(Member(KelEvent::Create(content, parameters, session, "").ToJson(), "tracking_id"), "");
  EXPECT_EQ(KelEvent::GetType("attribution_changed") + KelEvent::GetType("game_start"), "impressionapp");

  // Ready JSON takes the place of the data list. Its line breaks and spaces between tokens go,
  // because an event is stored as one line, but the space within the name "a b" stays.
  content.dataJson = "{\n  \"written\": [1, null],\n  \"a b\": {}\n}\n";
  const std::string written = KelEvent::Create(content, parameters, session, "").ToJson();
  EXPECT_NE(written.find(R"(,"data":{"written":[1,null],"a b":{}},)"), std::string::npos) << written;
  // Broken JSON already fails in Create, so it never becomes an event.
  content.dataJson = "{";
  EXPECT_THROW(KelEvent::Create(content, parameters, session, ""), base::InvalidData);
}

TEST_F(Analytics, ACaughtExceptionIsLoggedWithItsMessage) {
  const base::LogCapture log;
  try {
    throw std::runtime_error("disk full");
  } catch (const std::exception&) {
    // std::current_exception finds the exception only while it is being handled, so this call must
    // stay inside the catch block.
    AnalyticsLogger::WrappedCustomLogException("Storage", std::current_exception());
  }
  EXPECT_TRUE(log.Has("[Storage] Exception happened on Analytics Module: disk full")) << log.text;
}

TEST_F(Analytics, ExecuteRunsWorkOfOtherThreadsInTheNextFrame) {
  base::MainThread::Adopt();
  const base::LogCapture log;
  std::string done;
  // The thread is joined first, so both pieces of work are waiting before the main thread goes on.
  // The one that throws comes first and must not keep the second from running.
  std::thread([&done] {
    OstraThreadExecutor::Execute([] { throw std::runtime_error("no console"); });
    OstraThreadExecutor::Execute([&done] { done += "later "; });
  }).join();
  OstraThreadExecutor::Execute([&done] { done += "now "; });
  // On the main thread, Execute runs the work at once and lets its exception through to the
  // caller, while SafeExecute logs it instead.
  EXPECT_THROW(OstraThreadExecutor::Execute([] { throw std::runtime_error("mine"); }), std::runtime_error);
  OstraThreadExecutor::SafeExecute([] { throw std::runtime_error("safe"); });
  EXPECT_EQ(done, "now ");
  base::MainThread::RunPosted();
  EXPECT_EQ(done, "now later ");
  EXPECT_TRUE(log.Has("[OstraThreadExecutor] Exception during queued event execution: no console") && log.Has("safe"));
  base::MainThread::Abandon();
}

TEST_F(Analytics, ASessionEndsAfterFiveMinutesWithoutEvents) {
  AnalyticsSessionManager& manager = AnalyticsSessionManager::Instance();
  manager.Init(300);
  AnalyticsStorageHelper::Instance().IncrementAppLaunchCount();
  // This is a reference, so it shows the later sessions too. The id is copied for the comparison.
  const KelSessionInfo& info = manager.SessionInfo();
  const std::string first = info.id;
  EXPECT_TRUE(info.count == 1 && AnalyticsStorageHelper::Instance().IsFirstAppLaunch());
  // The pretended date stands still meanwhile, so the length must come from a clock that really
  // runs. It is asked for again, as the length is brought up to date by that call.
  std::this_thread::sleep_for(std::chrono::milliseconds(1010));
  EXPECT_GE(manager.SessionInfo().length, 1);
  Date::Pretend(now.AddSeconds(299));
  manager.OnNewEvent();
  EXPECT_EQ(info.id, first);
  // The last event was at 299 seconds, so the gap is 301, one more than the limit of 300, and a
  // new session begins.
  Date::Pretend(now.AddSeconds(299 + 301));
  manager.OnNewEvent();
  EXPECT_TRUE(info.id != first && info.count == 2 && info.length == 0);
  manager.Init(300);  // the next start
  EXPECT_EQ(info.count, 3);
}

TEST_F(Analytics, TheEventTimerLeavesOutPauses) {
  AnalyticsEventTimer timer;
  // Resume before Start must have no effect on the measurement.
  timer.Resume();
  timer.Start();
  Date::Pretend(now.AddSeconds(0.5));
  timer.Pause();
  Date::Pretend(now.AddSeconds(2.5));
  timer.Resume();
  Date::Pretend(now.AddSeconds(3.001));
  // It ran from 0 to 0.5 and from 2.5 to 3.001 seconds: 500 + 501 = 1001 ms.
  timer.Stop();
  EXPECT_EQ(timer.GetDuration(), 1001);
  timer.Start();
  // The clock goes back by three seconds while the timer runs, which must give 0 and no negative
  // duration.
  Date::Pretend(now);
  timer.Stop();
  EXPECT_EQ(timer.GetDuration(), 0);
}

TEST_F(Analytics, DaysAreCountedByTheCalendar) {
  AnalyticsStorageHelper& storage = AnalyticsStorageHelper::Instance();
  // Two minutes pass until the next date, yet they count as one day because midnight lies between
  // them. Saving twice on the same date adds only one day of activity.
  Date::Pretend(Date::Parse("2026-03-01 23:59"));
  storage.SaveFirstAppLaunchDate();
  storage.SaveLastActiveDate();
  storage.SaveLastActiveDate();
  Date::Pretend(Date::Parse("2026-03-02 00:01"));
  EXPECT_TRUE(storage.GetDaysSinceInstall() == 1 && storage.GetDaysSinceLastSession() == 1);
  storage.SaveLastActiveDate();
  EXPECT_EQ(storage.GetActivityDays(), 2);
  // After its battery was empty, a phone has the wrong date until it is online.
  for (const char* moment : {"1970-01-01 00:05", "2026-03-05 10:00"}) {
    Date::Pretend(Date::Parse(moment));
    storage.SaveLastActiveDate();
  }
  // The date of 1970 is passed over: the time away runs from March 2 to March 5, and the active
  // days are March 1, 2 and 5.
  EXPECT_TRUE(storage.GetDaysAway() == 3 && storage.GetActivityDays() == 3);
  Date::Pretend(Date::Parse("2026-03-04 10:00"));  // the clock was ahead before
  storage.SaveLastActiveDate();
  EXPECT_TRUE(storage.GetDaysAway() == 0 && storage.GetActivityDays() == 3);
  // This is two days before the saved first start, so the difference of -2 is raised to 0.
  Date::Pretend(Date::Parse("2026-02-27 10:00"));  // the clock was ahead at the first start, too
  EXPECT_EQ(storage.GetDaysSinceInstall(), 0);
  // A score of 0 does not count as a high score, and the 3 does not replace the higher 5.
  storage.UpdateGameHighestScore(0);
  EXPECT_FALSE(storage.HasGameHighestScore());
  storage.UpdateGameHighestScore(5);
  storage.UpdateGameHighestScore(3);
  EXPECT_EQ(storage.GetGameHighestScore(), 5);
}

TEST_F(Analytics, TheUserIdIsStoredInLowerCase) {
  Preferences::Set("MORVIK_ANALYTICS_USER_IDENTIFIER", "ABC-1");
  EXPECT_EQ(AnalyticsUserIdHelper::GetUserId(), "abc-1");
  Preferences::DeleteAll();
  const std::string made = AnalyticsUserIdHelper::GetUserId();
  // A GUID with its hyphens has 36 characters. The second call must return the same one, so the
  // new id has to be stored.
  EXPECT_TRUE(made.size() == 36 && made == AnalyticsUserIdHelper::GetUserId());
}

TEST_F(Analytics, OnlyStoreBuildsReportToTheServerForPlayers) {
  EXPECT_EQ(EnvironmentSettings::GetAnalyticsServer(), Server::Staging);
  PlatformUtils::IsForStores = true;
  EXPECT_EQ(EnvironmentSettings::GetAnalyticsServer(), Server::Tech);
  // The flag is static and outlives this test, so it is put back for later ones.
  PlatformUtils::IsForStores = false;
}

}  // namespace
