/*
 * Arms one retry when a start has failed without a connection, and fires it when connectivity
 * returns. HandleInitializationResult decides whether to arm; Arm subscribes to the connectivity
 * service, whose notices are moved to the main thread, where InitializeAgain disarms and starts
 * again. BeginInitialization has to come before each start, as it resets what was observed and
 * blocks a retry while the start is running.
 */
#include "server/auth/NakamaReconnectRetryCoordinator.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/core/NakamaMainThread.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using sdk::NetworkState;

NakamaReconnectRetryCoordinator::NakamaReconnectRetryCoordinator(Needs needs) : needs_(std::move(needs)) {
  base::Given(needs_.isAuthenticated, "isAuthenticated");
  base::Given(needs_.isAutoAuthSuppressed, "isAutoAuthSuppressed");
}

bool NakamaReconnectRetryCoordinator::IsOnline() const {
  // Without a service the device counts as online.
  return !needs_.connectivityService || needs_.connectivityService->CurrentState() == NetworkState::Connected;
}

void NakamaReconnectRetryCoordinator::BeginInitialization() {
  isInitializing_ = true;
  observedDisconnectedDuringInit_ = !IsOnline();
}

void NakamaReconnectRetryCoordinator::HandleInitializationResult(const std::optional<NakamaInitEventArgs>& result,
                                                                 std::function<void()> initializeAgain) {
  isInitializing_ = false;
  const bool hasNoConnection = result && result->Result == NakamaInitResult::ConnectionFailed;
  // If the start was cancelled or has failed for another reason, an armed retry stays armed.
  if (!hasNoConnection && !(result && result->IsSuccess())) return;
  if (!hasNoConnection || !needs_.connectivityService || needs_.isAuthenticated()) return Disarm();
  if (!IsOnline()) MarkDisconnected();
  if (!observedDisconnectedDuringInit_) return Disarm();  // nothing has changed that would help another attempt
  // A retry that is already armed keeps its first callback.
  if (!isArmed_ && initializeAgain) Arm(std::move(initializeAgain));
}

void NakamaReconnectRetryCoordinator::Arm(std::function<void()> initializeAgain) {
  initializeAgain_ = std::move(initializeAgain);
  isArmed_ = true;
  needs_.connectivityService->OnConnectivityChanged.Add<&NakamaReconnectRetryCoordinator::OnConnectivityChanged>(
      shared_from_this());
  NakamaLogger::Auth().Info(
      "Initialization failed while offline; will retry InitializeAsync on the next Connected transition.");
  // The connection may have returned before the subscription, and then no further notice would
  // follow. Checking after subscribing leaves no gap between the two in which a change is missed.
  if (IsOnline()) KickMissedEdge();
}

void NakamaReconnectRetryCoordinator::KickMissedEdge() {
  if (!mainThread_) {
    return NakamaLogger::Auth().Warn(
        "Missed-edge reconnect kick skipped: no SynchronizationContext to marshal InitializeAsync onto the main "
        "thread.");
  }
  // With the generation at 4 this posts 5; a Disarm before the task runs makes it 6, and the task
  // does nothing.
  base::MainThread::Post([weak = weak_from_this(), generation = ++armGeneration_] {
    const auto self = weak.lock();
    if (self && self->armGeneration_ == generation) self->OnConnectivityChanged(NetworkState::Connected);
  });
}

void NakamaReconnectRetryCoordinator::OnConnectivityChanged(NetworkState state) {
  if (state != NetworkState::Connected) return;
  sdk::Forget(RunOn(mainThread_, [self = shared_from_this()] { self->InitializeAgain(); }));
}

void NakamaReconnectRetryCoordinator::InitializeAgain() {
  if (!isArmed_) return;
  // Disarming first uses up the retry even if the next check stops it, lets a second notice find
  // nothing armed, and leaves a failed start free to arm again.
  Disarm();
  if (needs_.isAuthenticated() || isInitializing_ || needs_.isAutoAuthSuppressed()) return;
  NakamaLogger::Auth().Info("Connectivity restored; retrying InitializeAsync.");
  initializeAgain_();
}

void NakamaReconnectRetryCoordinator::Disarm() {
  ++armGeneration_;
  if (!std::exchange(isArmed_, false)) return;
  // The service is not null here, because HandleInitializationResult arms only if there is one.
  needs_.connectivityService->OnConnectivityChanged.Remove<&NakamaReconnectRetryCoordinator::OnConnectivityChanged>(
      this);
}

}  // namespace server
