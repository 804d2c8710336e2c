/*
 * Holds one resend callback and hands it out when the connection returns. Sends are counted, and a
 * drop during one is remembered, so that Arm need not wait for a reconnect that has already
 * happened.
 */
#include "server/auth/SessionInitReconnectRetry.h"

#include "sdk/core/AsyncExtensions.h"
#include "server/core/NakamaMainThread.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using sdk::NetworkState;

void SessionInitReconnectRetry::Watch() {
  // The exchange lets only the first caller subscribe, even if several threads arrive together.
  if (isWatching_.exchange(true)) return;
  connectivity_->OnConnectivityChanged.Add<&SessionInitReconnectRetry::OnConnectivityChanged>(shared_from_this());
}

void SessionInitReconnectRetry::BeginSend() {
  if (!connectivity_) return;
  {
    const std::lock_guard lock(mutex_);
    // Only the first of overlapping sends resets the flag; a later one would erase a drop that the
    // first has seen.
    if (sendsInFlight_++ == 0) sawDropDuringSend_ = false;
  }
  Watch();
  // If the device is already offline, this counts as a drop.
  if (connectivity_->CurrentState() == NetworkState::Disconnected) OnConnectivityChanged(NetworkState::Disconnected);
}

void SessionInitReconnectRetry::EndSend() {
  const std::lock_guard lock(mutex_);
  if (sendsInFlight_ > 0) --sendsInFlight_;
}

void SessionInitReconnectRetry::Arm(std::function<void()> resend) {
  if (!connectivity_ || !resend) return;
  Watch();
  {
    const std::lock_guard lock(mutex_);
    resend_ = std::move(resend);
    if (!std::exchange(sawDropDuringSend_, false)) return;
  }
  if (!mainThread_ || connectivity_->CurrentState() != NetworkState::Connected) return;
  // If Disarm runs before the posted call, the callback is gone and nothing is sent.
  base::MainThread::Post([self = shared_from_this()] { self->OnConnectivityChanged(NetworkState::Connected); });
}

void SessionInitReconnectRetry::Disarm() {
  const std::lock_guard lock(mutex_);
  resend_ = nullptr;
}

void SessionInitReconnectRetry::OnConnectivityChanged(NetworkState state) {
  std::function<void()> resend;
  {
    const std::lock_guard lock(mutex_);
    if (state == NetworkState::Disconnected && sendsInFlight_ > 0) sawDropDuringSend_ = true;
    // Taking the callback out under the lock makes it run once.
    if (state == NetworkState::Connected) resend = std::exchange(resend_, nullptr);
  }
  if (!resend) return;
  NakamaLogger::Auth().Info("Connectivity restored; re-sending OnSessionInit.");
  sdk::Forget(RunOn(mainThread_, std::move(resend)));
}

}  // namespace server
