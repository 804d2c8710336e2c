/*
 * Checks how offers measure time and count claims, from the clock and the expiry timer up to a
 * whole SingleOffer. A run's clock starts at the server's time and adds the time that has passed
 * on the device, by the monotonic or the device clock, whichever is further. Server answers and
 * local claims are merged on top of this, and listeners hear once about each change. FakeTime
 * drives both clocks and the timers, so it must exist before the offers do.
 */
#include <gtest/gtest.h>

#include "server/offers/common/OfferClaimLimits.h"
#include "server/offers/common/OfferRun.h"
#include "server/offers/single/SingleOffer.h"
#include "tests/base/support/FakeTime.h"

using namespace server;
using base::Date;

namespace {
constexpr int hour = 60 * 60;
const Date noon = Date::Parse("2026-03-01 12:00:00");
// Moves only the device's clock, while FakeTime::Pass moves the monotonic clock and the timers
// along with it.
void MoveDeviceClock(double seconds) { Date::Pretend(Date::UtcNow().AddSeconds(seconds)); }

TEST(OfferRun, SettingTheClockBackGivesNoExtraTime) {
  FakeTime time;
  int ended = 0;
  OfferRun run([&] { ++ended; });
  EXPECT_TRUE(run.Apply({noon, noon.AddSeconds(2 * hour), false, noon}));
  time.Pass(10);
  MoveDeviceClock(-hour);
  // The device clock is now behind its start, so the 10 monotonic seconds count.
  EXPECT_EQ(run.Clock().Now(), noon.AddSeconds(10));
  time.Pass(10);
  EXPECT_EQ(run.Clock().Now(), noon.AddSeconds(20));
  MoveDeviceClock(2 * hour);
  // The device clock has moved by -1 h + 2 h + 20 s, which is more than the 20 monotonic seconds,
  // so it counts.
  EXPECT_NEAR(run.Clock().Now().SecondsSince(noon), hour + 20, 0.1);
  EXPECT_NEAR(run.Clock().MonotonicOnly().Now().SecondsSince(noon), 20, 0.1);
  EXPECT_FALSE(run.HasEnded());
  MoveDeviceClock(hour);
  // At 2 h 20 s the end at 2 h is over. HasEnded reads the clock and knows at once, while the
  // callback waits for the timer.
  EXPECT_TRUE(run.HasEnded());
  EXPECT_EQ(ended, 0);
  time.Pass(30);  // the timer checks the clock that often
  EXPECT_EQ(ended, 1);
  time.Pass(3 * hour);
  EXPECT_EQ(ended, 1);
}

TEST(OfferRunClock, UsesTheGivenClockSource) {
  // Does not start at 0, because only the difference from the clock's creation may count.
  double monotonic = 5;
  Date device = noon;
  const auto source = std::make_shared<const OfferClockSource>([&] { return monotonic; }, [&] { return device; });
  const OfferRunClock clock(noon, source);
  monotonic += 10;
  device = device.AddSeconds(hour);
  EXPECT_EQ(clock.Now(), noon.AddSeconds(hour));
  EXPECT_EQ(clock.MonotonicOnly().Now(), noon.AddSeconds(10));
  // The device clock is now an hour before noon, so the time falls back to the 10 monotonic
  // seconds.
  device = device.AddSeconds(-2 * hour);
  EXPECT_EQ(clock.Now(), noon.AddSeconds(10));
  EXPECT_THROW(OfferClockSource(nullptr, Date::UtcNow), base::ArgumentNullError);
  EXPECT_THROW(OfferRunClock(noon, nullptr), base::ArgumentNullError);
}

TEST(OfferExpiryTimer, CallsBackOnlyAfterScheduleHasReturned) {
  FakeTime time;
  int expired = 0;
  OfferExpiryTimer timer([&] { ++expired; });
  const OfferRunClock clock(noon);
  // The end is already reached, yet the callback must not run inside Schedule, where the caller
  // may not be ready for it.
  timer.Schedule(noon, clock);
  EXPECT_EQ(expired, 0);
  time.Pass(0);
  EXPECT_EQ(expired, 1);
  timer.Schedule(noon, clock);
  timer.Cancel();
  time.Pass(1);
  EXPECT_EQ(expired, 1);
}

TEST(OfferRun, AppliesOnlyNewerAnswers) {
  FakeTime time;
  struct Case {
    const char* what;
    OfferRunTiming answer;
    bool isChange;
    bool wasShown;
  };
  const Date later = noon.AddSeconds(1);
  // The answers go to the same run one after another, so their order matters. An answer with an
  // earlier server time than the last is ignored, one with an equal time still counts, and a run
  // that was shown never becomes unseen again.
  const Case cases[] = {
      {"the first", {{}, {}, false, noon}, false, false},
      {"seen", {noon, noon.AddSeconds(hour), false, noon}, true, true},
      {"the same again", {noon, noon.AddSeconds(hour), false, later}, false, true},
      {"an older one", {noon, noon.AddSeconds(2 * hour), false, noon}, false, true},
      {"unseen again", {{}, {}, false, later}, false, true},
      {"over", {noon, noon.AddSeconds(hour), true, later}, true, true},
  };
  OfferRun run([] {});
  for (const Case& one : cases) {
    EXPECT_EQ(run.Apply(one.answer), one.isChange) << one.what;
    EXPECT_EQ(run.WasShown(), one.wasShown) << one.what;
  }
  EXPECT_TRUE(run.HasEnded());
}

TEST(OfferClaimLimits, IncludeClaimsThatTheServerDoesNotKnowYet) {
  FakeTime time;
  int again = 0;
  OfferClaimLimits limits([&] { ++again; });
  const OfferRunClock clock = OfferRunClock(noon).MonotonicOnly();
  EXPECT_EQ(limits.ClaimsLeft(3), 3);
  EXPECT_EQ(limits.TryGetCooldownRemaining(hour, clock), std::nullopt);
  // The last claim was 59 min 50 s before noon, so 10 s of the one-hour cooldown remain, and 3 - 2
  // leaves one claim.
  EXPECT_TRUE(limits.ApplyServer(2, noon.AddSeconds(-hour + 10), noon));
  EXPECT_FALSE(limits.ApplyServer(1, {}, noon));  // from the same second: the higher values count
  EXPECT_EQ(limits.ClaimsLeft(3), 1);
  EXPECT_NEAR(limits.TryGetCooldownRemaining(hour, clock).value_or(0), 10, 0.1);
  MoveDeviceClock(2 * hour);
  // This clock is monotonic only, so moving the device clock does not shorten the cooldown.
  EXPECT_NEAR(limits.TryGetCooldownRemaining(hour, clock).value_or(0), 10, 0.1);
  limits.ScheduleCooldownEnd(hour, clock);
  time.Pass(11);
  EXPECT_EQ(again, 1);

  for (const char* id : {"a", "b"}) limits.Add(id, clock.Now(), clock.Now());
  // Two claims from the server and two local ones exceed the limit of 3, and the rest stops at 0
  // instead of -1.
  EXPECT_EQ(limits.ClaimsLeft(3), 0);
  EXPECT_NEAR(limits.TryGetCooldownRemaining(hour, clock).value_or(0), hour, 0.1);
  limits.Settle("a");
  limits.Settle("b");
  // Settled claims no longer count locally, which leaves the server's 2 of 3.
  EXPECT_EQ(limits.ClaimsLeft(3), 1);
  // This answer is older than the one from noon, so its count of 0 is ignored.
  EXPECT_FALSE(limits.ApplyServer(0, {}, noon.AddSeconds(-1)));
  EXPECT_EQ(limits.ClaimsLeft({}), std::nullopt);
}

TEST(SingleOffer, KeepsItsCooldownWhenTheServerSendsItAgain) {
  FakeTime time;
  SingleOfferServerConfig config;
  config.CooldownAfterClaim = hour;
  const auto make = [&](Date serverTime) {
    const auto offer = std::make_shared<SingleOffer>("daily", config);
    SingleOfferRunState run;
    run.ServerTime = serverTime;
    offer->Apply(OfferInstance(), run);
    return offer;
  };
  const auto earlier = make(noon);
  MoveDeviceClock(2 * hour);  // the device's clock was wrong
  // The earlier offer's clock follows the jump, so the claim is dated two hours after noon. That
  // is also the server time of the later offer, and the full hour must remain there.
  earlier->AddClaim("a", earlier->Run().Clock().Now());
  EXPECT_NEAR(earlier->TryGetCooldownRemaining().value_or(0), hour, 0.1);
  const auto offer = make(noon.AddSeconds(2 * hour));
  offer->TakeOver(*earlier);
  EXPECT_NEAR(offer->TryGetCooldownRemaining().value_or(0), hour, 0.1);
}

TEST(SingleOffer, RaisesOnUpdatedAfterASleepEvenIfAnAnswerPrecedesTheTimers) {
  FakeTime time;
  double asleep = 0;
  // The device clock stands still and only the monotonic source moves. Adding to it passes time
  // for the offer without running the timers of FakeTime, as in a sleep.
  const auto source = std::make_shared<const OfferClockSource>([&] { return asleep; }, [] { return noon; });
  SingleOfferRunState ending, waiting;
  ending.FirstShownAt = waiting.LastClaimedAt = ending.ServerTime = waiting.ServerTime = noon;
  ending.ExpiresAt = noon.AddSeconds(hour);
  for (SingleOfferRunState run : {ending, waiting}) {
    SingleOfferServerConfig config;
    config.CooldownAfterClaim = hour;
    const auto offer = std::make_shared<SingleOffer>("daily", config, source);
    offer->Apply(OfferInstance(), run);
    std::vector<bool> told;
    offer->OnUpdated.Add("", [&](IOffer&) { told.push_back(offer->CanBeClaimed()); });
    asleep += 2 * hour;
    run.ServerTime = noon.AddSeconds(2 * hour);
    // The first answer finds that the end or the cooldown has passed and raises the event. Neither
    // the second answer nor the late timer may raise it again.
    for (int answer = 0; answer < 2; ++answer) offer->Apply(OfferInstance(), run);
    time.Pass(60);
    // Exactly one call is expected: the offer with an end can no longer be claimed, and the one
    // whose cooldown is over can.
    EXPECT_EQ(told, std::vector{!run.ExpiresAt});
  }
}

TEST(SingleOffer, ExpiresOnceAtTheEarlierOfBothEnds) {
  FakeTime time;
  // Both orders are tried, so neither the offer's own end nor the player's can win merely by its
  // place.
  for (const auto& [own, players] : {std::pair(hour, 2 * hour), {2 * hour, hour}}) {
    const Date now = Date::UtcNow();
    const auto offer = std::make_shared<SingleOffer>("daily", SingleOfferServerConfig());
    SingleOfferRunState run;
    run.FirstShownAt = run.ServerTime = now;
    run.ExpiresAt = now.AddSeconds(players);
    offer->Apply({"daily", OfferState::Active, now, now.AddSeconds(own)}, run);
    EXPECT_NEAR(offer->SecondsLeft().value_or(0), hour, 0.1);
    std::vector<OfferState> told;
    offer->OnUpdated.Add("", [&](IOffer&) { told.push_back(offer->State()); });
    // Passes both ends, yet only the earlier one may be reported.
    time.Pass(3 * hour);
    EXPECT_EQ(told, std::vector{OfferState::Expired});
    EXPECT_EQ(offer->SecondsLeft(), 0);
  }
}

TEST(SingleOffer, RaisesOnUpdatedOnceForEachChange) {
  FakeTime time;
  SingleOfferServerConfig config;
  config.ClaimLimit = 3;
  const auto offer = std::make_shared<SingleOffer>("daily", config);
  int updates = 0;
  offer->OnUpdated.Add("", [&](IOffer&) { ++updates; });
  // Returns the number of updates since the last call and starts again at 0.
  const auto told = [&] { return std::exchange(updates, 0); };
  SingleOfferRunState run;
  run.ServerTime = noon;
  offer->Apply(OfferInstance(), run);
  EXPECT_EQ(told(), 0);

  run.ClaimCount = 1;
  // The result tells only whether the player's time has begun with this answer. The new claim
  // count raises the event all the same.
  EXPECT_FALSE(offer->ApplyReportedRun(run));
  EXPECT_EQ(told(), 1);
  run.FirstShownAt = noon;
  EXPECT_TRUE(offer->ApplyReportedRun(run));
  EXPECT_EQ(told(), 1);
  EXPECT_FALSE(offer->ApplyReportedRun(run));  // the player's time had begun before
  EXPECT_EQ(told(), 0);

  offer->AddClaim("a", noon);
  EXPECT_EQ(told(), 1);
  run.ClaimCount = 2;
  offer->ApplyClaimReport("a", run);  // was counted locally before
  EXPECT_EQ(offer->ClaimsLeft(), 1);
  EXPECT_EQ(told(), 1);
  // Claim a is settled already, so a repeated report changes nothing, not even with an empty run.
  offer->ApplyClaimReport("a", {});
  EXPECT_EQ(told(), 0);
  run.ClaimCount = 3;
  run.HasEnded = true;
  offer->ApplyClaimReport("b", run);
  EXPECT_FALSE(offer->LimitsAllowClaim());
  EXPECT_EQ(offer->State(), OfferState::Active);  // only answers about the time end the offer
  EXPECT_EQ(told(), 1);
  offer->ApplyReportedRun(run);
  EXPECT_EQ(offer->State(), OfferState::Expired);
  EXPECT_EQ(told(), 1);
}
}  // namespace
