/*
 * Runs one presence stream after another until the token is cancelled or the server refuses for
 * good. RunAsync judges how each connection ended and pauses before the next. On a connection the
 * player's own presence goes out first, and only then does current_ make it reachable for
 * ResendCurrent and WriteNowAsync. One loop then reads messages while another watches for silence,
 * and whichever ends first stops the other through the connection's stop source. Writes take turns
 * through one semaphore.
 */
#include "server/presence/PresenceStreamSession.h"

#include <algorithm>

#include "base/SharedSemaphore.h"
#include "base/Time.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/BackOff.h"
#include "server/core/NakamaLogger.h"

namespace server {
using Token = base::CancellationToken;

namespace {
constexpr double healthySeconds = 30;

// Lets five updates through at once, and then one in 1.2 s.
class Pace {
 public:
  // paidUntil_ moves on by 1.2 s with each call, from now at the earliest, so idle time saves up
  // no more than five. At time 100 five calls bring it to 106 and may go at once; the sixth brings
  // it to 107.2 and waits 1.2 s.
  double Take() {  // gives the seconds after which this one may go
    constexpr double interval = 1.2, burst = 5;
    const std::lock_guard lock(mutex_);
    const double now = base::Uptime();
    paidUntil_ = std::max(paidUntil_, now) + interval;
    return std::max(0.0, paidUntil_ - now - burst * interval);
  }

 private:
  std::mutex mutex_;
  double paidUntil_ = 0;
};
}  // namespace

struct PresenceStreamSession::Connection {
  explicit Connection(const Token& run) : stop({run}) {}
  const base::CancellationSource stop;
  std::shared_ptr<IPresenceStreamConnection> call;
  int friendsGeneration = 0;
  base::SharedSemaphore writing{1};
  Pace pace;
  double upSince = 0;  // 0 while it is not
  std::atomic<double> firstMessageAt = 0, lastMessageAt = base::Uptime();
  std::atomic<bool> isResending = false, isSilent = false;
};

base::SharedTask<bool> PresenceStreamSession::RunAsync(Token token) {
  constexpr std::int64_t notReadyMs = 1000;
  const sdk::LogCategory& log = NakamaLogger::Presence();
  for (int failures = 0; !token.IsCancelled();) {
    std::int64_t pause = notReadyMs;
    if (client_->IsReady()) {
      const base::SharedTask<> running = RunConnectionAsync(token);
      co_await base::Settled(running).Anywhere();
      // Comes before the check of the token, so that a cancelled run marks the friends as stale
      // too.
      friends_->MarkStale();
      if (token.IsCancelled()) break;
      const std::exception_ptr error = running.Failure();
      const auto* refusal = base::As<PresenceStreamException>(error);
      if (refusal && refusal->Failure != PresenceStreamFailure::Retryable) {
        log.Warn("Presence stream refused by the server ({}); using the heartbeat this session.", refusal->what());
        co_return false;
      }
      if (error) log.Warn("Presence stream disconnected, reconnecting: {}", base::MessageOf(error));
      host_->OnStreamDown();
      // After 30 s of uptime the count starts again at 1. Three short connections give 1, 2 and 3,
      // and one of 40 s after them gives 1 again, which also reports a new drop.
      failures = uptime_ >= healthySeconds ? 1 : failures + 1;
      if (failures == 1) incidents_.Dropped(dropReason_, uptime_, connects_);
      pause = sdk::BackOff::PauseMs(failures, 60);
    }
    co_await base::Settled(base::Delay(pause, token)).Anywhere();
  }
  co_return true;
}

base::SharedTask<> PresenceStreamSession::RunConnectionAsync(Token token) {
  uptime_ = 0;
  // An exception that leaves this method early keeps this value; only the last line turns it into
  // Closed.
  dropReason_ = PresenceDropReason::Error;
  const auto connection = std::make_shared<Connection>(token);
  // Taken before the connection is opened, so that a Reset while it opens makes its messages
  // outdated.
  connection->friendsGeneration = friends_->Generation();
  connection->call = client_->ConnectPresenceStream(connection->stop.Token());
  ++connects_;
  const base::SharedTask<> serving = ServeAsync(connection);
  co_await base::Settled(serving).Anywhere();

  current_ = ConnectionRef();
  connection->stop.Cancel();
  connection->call->Dispose();
  const double firstMessageAt = connection->firstMessageAt;
  const double upSince = firstMessageAt > 0 ? firstMessageAt : connection->upSince;
  if (upSince > 0) uptime_ = base::Uptime() - upSince;
  if (uptime_ >= healthySeconds) incidents_.Recovered(upSince, connects_);
  if (connection->isSilent) dropReason_ = PresenceDropReason::Watchdog;
  if (serving.Failure()) std::rethrow_exception(serving.Failure());
  dropReason_ = PresenceDropReason::Closed;
}

base::SharedTask<> PresenceStreamSession::ServeAsync(ConnectionRef connection) {
  constexpr std::int64_t patienceMs = 8000;
  // Watching starts before the opening update, so that a server which never lets it finish is
  // given up too.
  const base::SharedTask<> watching = WatchAsync(connection);
  const base::SharedTask<PresenceRef> opening = SendUpdateAsync(connection, nullptr);
  const base::AnySharedTask opened = co_await base::FirstOf({opening, watching}).Anywhere();
  if (opened.Failure()) std::rethrow_exception(opened.Failure());
  connection->upSince = base::Uptime();
  // Set before the comparison below: a change from now on reaches ResendCurrent, and an earlier
  // one is found by comparing.
  current_ = connection;
  if (*opening.Result() != *host_->CurrentPresence()) ResendCurrent();  // whoever changed it could not tell us

  const base::SharedTask<> reading = ReadAsync(connection);
  const base::AnySharedTask ended = co_await base::FirstOf({reading, watching}).Anywhere();
  connection->stop.Cancel();
  const base::SharedTask<> all = base::AllOf({reading, watching});
  // The loop that did not end first gets 8 s to obey the cancel. Its failure is ignored; the first
  // one's decides how the connection ended.
  if (!co_await base::EndsWithin(all, patienceMs).Anywhere()) {
    NakamaLogger::Presence().Warn("A presence stream loop ignored the cancel; abandoning it and reconnecting.");
  }
  if (ended.Failure()) std::rethrow_exception(ended.Failure());
}

// Ends when the server ends the stream.
base::SharedTask<> PresenceStreamSession::ReadAsync(ConnectionRef connection) {
  using Kind = PresenceStreamMessage::Kind;
  while (const auto message = co_await connection->call->ReadAsync().Anywhere()) {
    connection->lastMessageAt = base::Uptime();
    if (connection->firstMessageAt == 0) {
      connection->firstMessageAt = base::Uptime();
      host_->OnStreamUp();
    }
    const bool isAboutFriends = message->kind == Kind::Snapshot || message->kind == Kind::Delta;
    if (isAboutFriends && !connection->stop.IsCancelled()) {
      friends_->OnMessage(*message, connection->friendsGeneration);
    } else if (message->kind == Kind::Ping) {
      co_await connection->writing.Enter(connection->stop.Token()).Anywhere();
      const base::SharedTask<> answering = connection->call->SendPongAsync();
      // Settled keeps a failure from skipping Leave, without which later writes would wait in
      // vain.
      co_await base::Settled(answering).Anywhere();
      connection->writing.Leave();
      if (answering.Failure()) std::rethrow_exception(answering.Failure());
    }
  }
}

// Fails when the server is silent for too long.
base::SharedTask<> PresenceStreamSession::WatchAsync(ConnectionRef connection) {
  constexpr std::int64_t intervalMs = 5000;
  constexpr double firstMessageSeconds = 15, silenceSeconds = 65;
  for (;;) {
    co_await base::Delay(intervalMs, connection->stop.Token()).Anywhere();
    const double now = base::Uptime(), first = connection->firstMessageAt;
    if (first > 0 && now - first >= healthySeconds) incidents_.Recovered(first, connects_);
    const double limit = first > 0 ? silenceSeconds : firstMessageSeconds;
    // Checked every 5 s, so 65 s of silence are noticed after about 65 to 70 s. Before the first
    // message the time counts from the creation of the connection.
    if (now - connection->lastMessageAt < limit) continue;
    connection->isSilent = true;
    throw PresenceStreamException(PresenceStreamFailure::Retryable,
                                  base::Format("No message from the presence server for {}s.", limit));
  }
}

// ---- what is said on it ----

// The current presence unless there is another one, which then does not wait for its turn. Gives what was sent.
base::SharedTask<PresenceRef> PresenceStreamSession::SendUpdateAsync(ConnectionRef connection, PresenceRef presence) {
  const Token token = connection->stop.Token();
  const double pause = connection->pace.Take();
  // The cast cuts off fractions, so 1 ms is added to avoid going early: 0.5 s gives 501 ms. A
  // given presence skips the wait but has still used up its share of the pace.
  if (pause > 0 && !presence) co_await base::Delay(static_cast<std::int64_t>(pause * 1000) + 1, token).Anywhere();
  co_await connection->writing.Enter(token).Anywhere();
  // Cleared before the presence is read: a change after that starts another resend, while one
  // before it is already in what is sent.
  connection->isResending = false;
  const PresenceRef sent = presence ? presence : host_->CurrentPresence();
  const base::SharedTask<> writing = connection->call->SendUpdateAsync(sent, host_->InstallationId());
  co_await base::Settled(writing).Anywhere();
  connection->writing.Leave();
  if (writing.Failure()) std::rethrow_exception(writing.Failure());
  co_return sent;
}

void PresenceStreamSession::ResendCurrent() {
  const ConnectionRef connection = current_;
  // While a resend waits for its turn, further changes start no other, since it reads the presence
  // only when it writes.
  if (connection && !connection->isResending.exchange(true)) sdk::Forget(ResendAsync(connection));
}
base::SharedTask<> PresenceStreamSession::ResendAsync(ConnectionRef connection) {
  const base::SharedTask<PresenceRef> sending = SendUpdateAsync(connection, nullptr);
  co_await base::Settled(sending).Anywhere();
  if (sending.Failure()) connection->stop.Cancel();  // and the run opens another one
}

// A failed write gives false and leaves the connection open, unlike a failed resend.
base::SharedTask<bool> PresenceStreamSession::WriteNowAsync(PresenceRef presence) {
  const ConnectionRef connection = current_;
  if (!connection) co_return false;
  const base::SharedTask<PresenceRef> sending = SendUpdateAsync(connection, presence);
  co_await base::Settled(sending).Anywhere();
  co_return sending.HasSucceeded();
}

}  // namespace server
