// The parts of a connection of the presence stream.
#include <gtest/gtest.h>

#include "server/presence/stream/PlannedReconnectThrottle.h"
#include "server/presence/stream/PresenceReconnectBackoff.h"
#include "server/presence/stream/PresenceStreamIncidentTracker.h"
#include "server/presence/stream/PresenceStreamTeardown.h"
#include "tests/base/support/FakeTime.h"

using namespace server;

namespace {
struct Call : IPresenceStreamConnection {
  base::SharedTask<> SendUpdateAsync(PresenceSnapshot, std::string, base::CancellationToken) override { co_return; }
  base::SharedTask<> SendPongAsync(base::CancellationToken) override { co_return; }
  base::FreeTask<std::optional<PresenceStreamMessage>> ReadAsync(base::CancellationToken) override { co_return {}; }
  base::FreeTask<> CompleteAsync() override {
    if (isBroken) throw base::InvalidOperation("not now");
    isCompleted = true;
    return base::AllOf({});
  }
  void Dispose() override { isDisposed = true; }
  bool isBroken = false, isCompleted = false, isDisposed = false;
};

struct StreamParts : testing::Test {
  FakeTime time;
  double now = 0;
  int aborts = 0;
  const std::shared_ptr<Call> call = std::make_shared<Call>();
  const std::shared_ptr<PresenceUpdateRateLimiter> limiter =
      std::make_shared<PresenceUpdateRateLimiter>([this] { return now; },
                                                  [this](double seconds, base::CancellationToken token) {
                                                    now += seconds;
                                                    return base::Delay(0, token);
                                                  });
  const PresenceConnectionRef connection = std::make_shared<PresenceStreamConnectionState>(
      call, limiter, base::CancellationToken(), [this] { ++aborts; }, 0);
};

TEST_F(StreamParts, TheLimiterAllowsFiveUpdatesAtOnceAndThenOneAtATime) {
  for (int round = 0; round < 2; ++round) {
    for (int i = 0; i < 5; ++i) EXPECT_TRUE(limiter->TryTake());
    EXPECT_FALSE(limiter->TryTake());
    const double before = now;
    time.Finish(limiter->TakeAsync({}));
    EXPECT_NEAR(now - before, 1.2, 0.01);
    now += 60;
  }
}

TEST_F(StreamParts, AcknowledgementsAreCompletedInOrderOrFailAtTheClose) {
  using Ack = PresenceStreamConnectionState::Acknowledgement;
  const Ack first, lost;
  const PresenceSnapshot one = MakePresenceSnapshot(PresenceStatus::Online), two = MakePresenceSnapshot(one->Status);
  connection->QueueAck(one, first);
  connection->QueueAck(two, lost);
  connection->QueueAck(one);
  connection->WithdrawLastAck();
  EXPECT_EQ(connection->CompleteNextAck(PresenceInstallationMutexStatus::Conflict), one);
  EXPECT_EQ(first.Task().Result(), PresenceInstallationMutexStatus::Conflict);

  // A hanging write does not delay the end.
  ASSERT_TRUE(connection->WriteGate.TryEnter());
  time.Finish(PresenceStreamTeardown::CloseAsync(connection, base::Delay(8000)));
  EXPECT_TRUE(call->isDisposed && !call->isCompleted);
  EXPECT_EQ(base::MessageOf(lost.Task().Failure()), "The presence stream closed before the acknowledgement.");
  EXPECT_EQ(connection->CompleteNextAck(PresenceInstallationMutexStatus::Ok), nullptr);
}

TEST_F(StreamParts, AStreamThatCannotBeCompletedIsStillClosed) {
  call->isBroken = true;
  time.Finish(PresenceStreamTeardown::CloseAsync(connection, base::Delay(8000)));
  EXPECT_TRUE(call->isDisposed);
}

TEST_F(StreamParts, TheFirstReasonForTheEndOfAConnectionIsKept) {
  EXPECT_TRUE(connection->AbortForReconnect());
  connection->MarkFailed();
  EXPECT_TRUE(connection->ClosedForReconnect());
  EXPECT_FALSE(connection->AbortForReconnect());
  EXPECT_EQ(aborts, 1);
}

TEST_F(StreamParts, PlannedReconnectsHaveAMinimumInterval) {
  using enum PlannedReconnectDecision;
  PlannedReconnectThrottle throttle;
  throttle.Reset({});
  EXPECT_EQ(throttle.Decide(0).decision, OpenNow);
  throttle.Opened(0);
  const auto plan = throttle.Decide(10);
  EXPECT_EQ(plan.decision, QueueLater);
  EXPECT_EQ(plan.wait, 20);
  EXPECT_EQ(throttle.Decide(11).decision, AlreadyQueued);
  throttle.Fired(30, true);
  EXPECT_EQ(throttle.Decide(59).decision, QueueLater);
  throttle.ClearQueued();
  EXPECT_EQ(throttle.Decide(60).decision, OpenNow);
}

TEST_F(StreamParts, AnOutageIsReportedOnceWithItsLength) {
  struct Analytics : NoPresenceAnalytics {
    void StreamRecovered(int downSeconds, int attempts) override { told.emplace_back(downSeconds, attempts); }
    std::vector<std::pair<int, int>> told;
  };
  const auto analytics = std::make_shared<Analytics>();
  PresenceStreamIncidentTracker tracker(analytics, 30);
  tracker.Dropped(PresenceDropReason::Error, 0, 1, 100, 2);
  tracker.RecoveredIfHealthy(*connection, 1000, 3);  // without a message
  connection->MarkMessage(142.9);
  tracker.RecoveredIfHealthy(*connection, 172, 5);
  tracker.RecoveredIfHealthy(*connection, 173, 5);
  tracker.Recovered(200, 6);
  EXPECT_EQ(analytics->told, (std::vector<std::pair<int, int>>{{42, 3}}));
}

TEST_F(StreamParts, EachFailureDoublesTheDelayUpToTheLimit) {
  const std::pair<int, double> cases[] = {{1, 1}, {3, 4}, {7, 60}, {100, 60}, {5000, 60}};
  for (const auto& [failures, most] : cases) {
    for (int i = 0; i < 3000; ++i) {
      const double wait = PresenceReconnectBackoff::Delay(failures);
      ASSERT_TRUE(wait >= most / 2 && wait < most) << failures << ": " << wait;
    }
  }
}
}  // namespace
