#pragma once
#include <atomic>
#include <deque>
#include <functional>
#include <mutex>

#include "base/SharedSlot.h"
#include "server/presence/IPresenceStreamClient.h"
#include "server/presence/stream/PresenceUpdateRateLimiter.h"

namespace server {

// One connection of the presence stream: what was sent and received, and how it ended. Thread-safe.
class PresenceStreamConnectionState : public std::enable_shared_from_this<PresenceStreamConnectionState> {
 public:
  using Acknowledgement = base::SharedCompletion<PresenceInstallationMutexStatus>;
  PresenceStreamConnectionState(std::shared_ptr<IPresenceStreamConnection> connection,
                                std::shared_ptr<PresenceUpdateRateLimiter> limiter, base::CancellationToken closed,
                                std::function<void()> abort, double openedAt);

  const std::shared_ptr<IPresenceStreamConnection> Connection;
  const std::shared_ptr<PresenceUpdateRateLimiter> Limiter;
  const base::CancellationToken Closed;
  base::SharedSemaphore WriteGate{1};               // one write after another
  base::SharedSlot<const PlayerPresence> LastSent;  // changed only while WriteGate is held

  // ---- received messages; times are those of IPresenceStreamHost::Now ----
  void MarkMessage(double now);
  bool ReceivedAny() const { return receivedAny_; }
  double FirstMessageAt() const { return firstMessageAt_; }  // valid after the first message
  double SinceLastMessage(double now) const { return now - lastMessageAt_; }

  // ---- how it ends: only the first end counts ----
  void MarkFailed();
  template <class Task>
  Task FailWhenEnds(Task task) {  // marks the connection as failed when `task` ends; returns `task`
    task.WhenEnded([self = shared_from_this()] { self->MarkFailed(); });
    return task;
  }
  bool AbortForReconnect();  // false if it has already ended
  bool ClosedForReconnect() const { return endState_ == EndState::ClosedForReconnect; }

  // ---- requests to send the current presence again ----
  bool RequestResend() { return !resendRequested_.exchange(true); }  // false if already requested
  bool TakeResendRequest() { return resendRequested_.exchange(false); }

  // ---- updates that the server has not acknowledged yet; it acknowledges them in order ----
  void QueueAck(PresenceSnapshot snapshot, std::optional<Acknowledgement> completion = {});
  void WithdrawLastAck();
  PresenceSnapshot CompleteNextAck(PresenceInstallationMutexStatus status);  // the update; null if none was waiting
  void FailPendingAcks();

 private:
  enum class EndState { Open, Failed, ClosedForReconnect };
  struct PendingAck {
    PresenceSnapshot snapshot;
    std::optional<Acknowledgement> completion;
  };
  const std::function<void()> abort_;
  std::atomic<double> lastMessageAt_, firstMessageAt_ = 0;
  std::atomic<bool> receivedAny_ = false, resendRequested_ = false;
  std::atomic<EndState> endState_ = EndState::Open;
  std::mutex mutex_;  // guards pendingAcks_
  std::deque<PendingAck> pendingAcks_;
};
using PresenceConnectionRef = std::shared_ptr<PresenceStreamConnectionState>;

}  // namespace server
