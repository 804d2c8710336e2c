/*
 * Settles races between the loops of a connection, its teardown and callers from outside. Atomics
 * record the message times and the one way it ended, while a mutex guards the queue of
 * unacknowledged updates. A writer queues an entry before it sends, the read loop takes entries
 * from the front, and teardown fails what is left.
 */
#include "server/presence/stream/PresenceStreamConnectionState.h"

namespace server {
using State = PresenceStreamConnectionState;

State::PresenceStreamConnectionState(std::shared_ptr<IPresenceStreamConnection> connection,
                                     std::shared_ptr<PresenceUpdateRateLimiter> limiter, base::CancellationToken closed,
                                     std::function<void()> abort, double openedAt)
    : Connection(std::move(connection)),
      Limiter(std::move(limiter)),
      Closed(std::move(closed)),
      abort_(std::move(abort)),
      lastMessageAt_(openedAt) {}

void State::MarkMessage(double now) {
  lastMessageAt_ = now;
  if (receivedAny_) return;
  // Set before receivedAny_, so a thread that sees ReceivedAny() true also reads a valid first
  // time.
  firstMessageAt_ = now;
  receivedAny_ = true;
}

void State::MarkFailed() {
  EndState open = EndState::Open;
  endState_.compare_exchange_strong(open, EndState::Failed);
}

bool State::AbortForReconnect() {
  EndState open = EndState::Open;
  // The state changes before the abort, so loops that end because of it cannot turn the end into
  // Failed.
  if (!endState_.compare_exchange_strong(open, EndState::ClosedForReconnect)) return false;
  abort_();
  return true;
}

void State::QueueAck(PresenceSnapshot snapshot, std::optional<Acknowledgement> completion) {
  const std::lock_guard lock(mutex_);
  pendingAcks_.push_back({std::move(snapshot), std::move(completion)});
}

void State::WithdrawLastAck() {
  const std::lock_guard lock(mutex_);
  // Empty if teardown has already failed the entries while the write was still running.
  if (!pendingAcks_.empty()) pendingAcks_.pop_back();
}

PresenceSnapshot State::CompleteNextAck(PresenceInstallationMutexStatus status) {
  std::unique_lock lock(mutex_);
  if (pendingAcks_.empty()) return nullptr;
  const PendingAck ack = std::move(pendingAcks_.front());
  pendingAcks_.pop_front();
  // Completed outside the lock, so code that this starts may use the queue.
  lock.unlock();
  if (ack.completion) ack.completion->TrySucceed(status);
  return ack.snapshot;
}

void State::FailPendingAcks() {
  std::unique_lock lock(mutex_);
  const std::deque<PendingAck> left = std::exchange(pendingAcks_, {});
  lock.unlock();
  for (const PendingAck& ack : left) {
    if (!ack.completion) continue;
    ack.completion->TryFail(PresenceStreamException(PresenceStreamFailure::Retryable,
                                                    "The presence stream closed before the acknowledgement."));
  }
}

}  // namespace server
