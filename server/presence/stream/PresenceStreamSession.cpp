/*
 * Runs one connection after another and shares each between a reader, a writer and a watchdog.
 * RunAsync waits until the host is ready, then RunConnectionAsync sends the first update,
 * publishes the connection in current_ and waits for the first loop to end. That end cancels the
 * others, and the result decides between giving up, an immediate new connection and a pause. Calls
 * from outside reach the running connection through current_, and wake its writer through
 * changed_. Writes pass WriteGate, so LastSent and the queue of acknowledgements follow the order
 * of sending.
 */
#include "server/presence/stream/PresenceStreamSession.h"

#include "sdk/core/AsyncExtensions.h"
#include "server/core/tracking/NakamaLogger.h"
#include "server/presence/stream/PresenceReconnectBackoff.h"
#include "server/presence/stream/PresenceStreamTeardown.h"

namespace server {
using Token = base::CancellationToken;

PresenceStreamSession::PresenceStreamSession(std::shared_ptr<IPresenceStreamClient> client,
                                             std::weak_ptr<IPresenceStreamHost> host,
                                             std::shared_ptr<IPresenceAnalytics> analytics)
    : client_(base::Given(std::move(client), "client")),
      host_(base::Given(host.lock(), "host")),
      incidents_(std::make_shared<PresenceStreamIncidentTracker>(
          analytics ? std::move(analytics) : NoPresenceAnalytics::Instance(), HealthyAfter)),
      watchdog_(std::make_shared<PresenceStreamWatchdog>(host, incidents_,
                                                         [connects = connects_] { return connects->load(); })),
      friends_(host) {}

// ---- connecting ----

static bool IsRefusal(const std::exception_ptr& error) {
  const auto* failure = base::As<PresenceStreamException>(error);
  return failure && failure->Failure != PresenceStreamFailure::Retryable;
}

base::FreeTask<bool> PresenceStreamSession::RunAsync(Token token) {
  const sdk::LogCategory& log = NakamaLogger::Presence();
  throttle_.Reset(token);
  incidents_->Reset();
  for (int failures = 0; !token.IsCancelled();) {
    const auto host = Host();
    double pause = NotReadyPoll;
    if (host->IsReady()) {
      incidents_->BeginConnection();
      const auto running = co_await base::Settled(RunConnectionAsync(token));
      // Checked before the error, so a cancelled run is neither logged nor counted as a failure.
      if (token.IsCancelled()) break;
      const std::exception_ptr error = running.Failure();
      if (IsRefusal(error)) {
        log.Warn("Presence stream refused by the server ({}); using the heartbeat this session.",
                 base::MessageOf(error));
        co_return false;
      }
      // A planned reconnect skips the pause and adds neither a failure nor an outage.
      if (endedForReconnect_) continue;
      if (error) log.Warn("Presence stream disconnected, reconnecting: {}", base::Describe(error));
      co_await host->OnStreamDownAsync(token);
      // After four failures, a connection that was up for 40 s gives 1, one that was up for 10 s
      // gives 5.
      failures = lastStreamUptime_ >= HealthyAfter ? 1 : failures + 1;
      // Later failures in a row belong to the outage that the first one began.
      if (failures == 1) {
        const PresenceDropReason reason = error ? incidents_->ReasonOfFailure() : PresenceDropReason::Closed;
        incidents_->Dropped(reason, static_cast<int>(lastStreamUptime_), failures, host->Now(), Connects());
      }
      pause = PresenceReconnectBackoff::Delay(failures);
    }
    const auto waiting = co_await base::Settled(host->DelayAsync(pause, token));
    if (waiting.WasCancelled()) break;
    waiting.Result();  // without a pause the server would get one connection after another
  }
  co_return true;
}

base::FreeTask<> PresenceStreamSession::RunConnectionAsync(Token run) {
  lastStreamUptime_ = 0;
  endedForReconnect_ = false;
  const auto host = Host();
  const base::CancellationSource stop({run});
  const auto limiter = std::make_shared<PresenceUpdateRateLimiter>(
      [host] { return host->Now(); },
      [host](double seconds, Token token) { return host->DelayAsync(seconds, std::move(token)); });
  const auto call = base::Given(client_->ConnectPresenceStream(stop.Token()), "connection");
  const auto connection = std::make_shared<PresenceStreamConnectionState>(
      call, limiter, stop.Token(), [stop] { stop.Cancel(); }, host->Now());
  ++*connects_;
  const int friendsGeneration = friends_.CurrentGeneration();

  // The watchdog starts before the first update, so it also ends a connection on which that send
  // hangs.
  std::vector<base::AnySharedTask> loops = {connection->FailWhenEnds(watchdog_->RunAsync(connection, stop.Token()))};
  base::AnySharedTask ended = co_await base::FirstOf({SendUpdateAsync(connection, nullptr), loops.front()});
  std::optional<double> upSince;
  if (!ended.Failure()) {
    upSince = host->Now();
    current_.Exchange(connection);
    loops.push_back(connection->FailWhenEnds(ReadLoopAsync(connection, friendsGeneration)));
    loops.push_back(connection->FailWhenEnds(WriteLoopAsync(connection)));
    ended = co_await base::FirstOf(loops);
  }

  current_.Exchange(nullptr);
  // After this, AbortForReconnect returns false, so a planned reconnect cannot slip in once the
  // lines below have read how the connection ended. If it came first, its state stays.
  connection->MarkFailed();
  stop.Cancel();
  endedForReconnect_ = connection->ClosedForReconnect();
  if (connection->ReceivedAny()) upSince = connection->FirstMessageAt();
  // With the first message at 102 s and the end at 140 s, the uptime is 38 s.
  if (upSince) lastStreamUptime_ = host->Now() - *upSince;
  // The watchdog looks only every 5 s and may have missed this. It must be reported before
  // RunAsync reports the next drop, which would overwrite the start of the old outage.
  if (lastStreamUptime_ >= HealthyAfter) incidents_->Recovered(*upSince, Connects());
  co_await EndConnectionAsync(connection, std::move(loops));
  if (ended.Failure()) std::rethrow_exception(ended.Failure());
}

base::FreeTask<> PresenceStreamSession::EndConnectionAsync(Connection connection,
                                                           std::vector<base::AnySharedTask> loops) {
  const base::CancellationSource inTime;
  // One budget covers both the loops and the closing, 8 s in all.
  const base::SharedTask<> budget = Host()->DelayAsync(TeardownTimeout, inTime.Token());
  const base::SharedTask<> all = base::AllOf(std::move(loops));
  co_await base::FirstOf({all, budget});
  if (!all.HasEnded()) {
    NakamaLogger::Presence().Warn("A presence stream loop ignored the cancel; abandoning it and reconnecting.");
  }
  co_await PresenceStreamTeardown::CloseAsync(connection, budget);
  inTime.Cancel();
}

// Runs one write after another. If a write fails, the next one still runs.
template <class Write>
static auto WriteAsync(PresenceConnectionRef connection, Write write) -> decltype(base::FreeTask(write())) {
  co_await connection->WriteGate.Enter(connection->Closed);
  // Settled holds back a failure until the gate is free again; Result then throws it.
  const auto writing = co_await base::Settled(sdk::InvokeAsync(std::move(write)));
  connection->WriteGate.Leave();
  co_return writing.Result();
}

// ---- receiving ----

// Returns when the server ends the stream.
base::FreeTask<> PresenceStreamSession::ReadLoopAsync(Connection connection, int friendsGeneration) {
  using Kind = PresenceStreamMessageKind;
  const auto host = Host();
  while (const auto message = co_await connection->Connection->ReadAsync(connection->Closed)) {
    const bool isFirst = !connection->ReceivedAny();
    connection->MarkMessage(host->Now());
    if (isFirst) host->OnStreamUp();
    if (message->Kind == Kind::Snapshot || message->Kind == Kind::Delta) {
      if (!connection->Closed.IsCancelled()) friends_.Deliver(*message, friendsGeneration);
    } else if (message->Kind == Kind::UpdateAck) {
      // Matched by order alone: the oldest waiting update. The host is called even if that is
      // null.
      const PresenceSnapshot acknowledged = connection->CompleteNextAck(message->InstallationMutexStatus);
      host->OnUpdateAcked(acknowledged, message->InstallationMutexStatus);
    } else if (message->Kind == Kind::Ping) {
      const auto pong = [connection] { return connection->Connection->SendPongAsync(connection->Closed); };
      // Reading stops until the pong is written, which may have to wait for a running update.
      co_await WriteAsync(connection, pong);
    }
  }
}

// ---- sending ----

base::FreeTask<> PresenceStreamSession::WriteLoopAsync(Connection connection) {
  const auto host = Host();
  for (;;) {  // the first pass sends changes that were made while the connection was opening
    if (connection->TakeResendRequest()) {
      co_await connection->WriteGate.Enter(connection->Closed);
      // Makes the current presence count as unsent, so it goes out again. Holding the gate lets a
      // running write store its snapshot before the reset, not after it.
      connection->LastSent.Exchange(nullptr);
      connection->WriteGate.Leave();
    }
    const bool isKnown = host->CurrentSnapshot() == connection->LastSent.Get();
    if (!isKnown) co_await SendUpdateAsync(connection, nullptr);
    // A request made during this pass has left a permit, so the wait ends at once and the request
    // is not lost.
    co_await changed_.Enter(connection->Closed);
  }
}

base::FreeTask<bool> PresenceStreamSession::SendUpdateAsync(Connection connection, PresenceSnapshot snapshot) {
  if (snapshot) {
    // A given snapshot does not wait for a token. It uses one up if there is one, so later updates
    // pay for it.
    connection->Limiter->TryTake();
  } else {
    co_await connection->Limiter->TakeAsync(connection->Closed);
  }
  // Runs only once the gate is held, so a null snapshot becomes the presence that is current then,
  // not the one before the wait.
  const auto update = [this, connection, snapshot] { return WriteUpdateAsync(connection, snapshot); };
  co_return co_await WriteAsync(connection, update);
}

base::FreeTask<bool> PresenceStreamSession::WriteUpdateAsync(Connection connection, PresenceSnapshot snapshot) {
  const auto host = Host();
  const PresenceSnapshot sent = snapshot ? snapshot : host->CurrentSnapshot();
  if (sent == connection->LastSent.Get()) co_return true;
  // Queued before the send, since the server may acknowledge before the send has ended.
  connection->QueueAck(sent);
  const auto writing = co_await base::Settled(sdk::InvokeAsync([host, connection, sent] {
    return connection->Connection->SendUpdateAsync(sent, host->InstallationId(), connection->Closed);
  }));
  if (writing.Failure()) {
    // The gate is still held, so no later update can be the last entry.
    connection->WithdrawLastAck();
    std::rethrow_exception(writing.Failure());
  }
  // The connection closed during the send: LastSent stays, and the host is not told.
  if (connection->Closed.IsCancelled()) co_return false;
  connection->LastSent.Exchange(sent);
  host->OnUpdateSent(sent);
  co_return true;
}

void PresenceStreamSession::ResendCurrent() {
  const Connection connection = current_.Get();
  if (connection && connection->RequestResend()) changed_.Leave();
}

base::FreeTask<bool> PresenceStreamSession::WriteWithoutAckAsync(PresenceSnapshot snapshot) {
  const Connection connection = current_.Get();
  if (!connection || !snapshot) co_return false;
  const auto sending = co_await base::Settled(SendUpdateAsync(connection, std::move(snapshot)));
  co_return sending.HasSucceeded() && sending.Result();
}

// ---- planned reconnects ----

void PresenceStreamSession::RequestReconnect() {
  const auto host = host_.lock();
  if (!host || !IsConnected()) return;
  const PlannedReconnectThrottle::Plan plan = throttle_.Decide(host->Now());
  if (plan.decision == PlannedReconnectDecision::QueueLater) return sdk::Forget(ReconnectLaterAsync(plan));
  // If the connection has already ended by itself, Opened is not called and the 30 s do not start.
  if (plan.decision == PlannedReconnectDecision::OpenNow && CloseForReconnect()) throttle_.Opened(host->Now());
}

base::FreeTask<> PresenceStreamSession::ReconnectLaterAsync(PlannedReconnectThrottle::Plan plan) {
  const auto host = Host();
  const auto waiting = co_await base::Settled(host->DelayAsync(plan.wait, plan.run));
  // A cancelled wait, too, must free the one place in the queue.
  if (waiting.Failure()) co_return throttle_.ClearQueued();
  // Closes whichever connection is current after the wait, which may be newer than the one at the
  // request.
  const bool isReopened = CloseForReconnect();
  throttle_.Fired(host->Now(), isReopened);
}

bool PresenceStreamSession::CloseForReconnect() {
  const Connection connection = current_.Get();
  return connection && connection->AbortForReconnect();
}

}  // namespace server
