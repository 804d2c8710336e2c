#include "server/auth/SessionInitSender.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/BackOff.h"
#include "server/auth/AuthFailure.h"
#include "server/core/NakamaLogger.h"
#include "server/core/NakamaMainThread.h"
#include "server/core/NetworkFailure.h"

namespace server {
using sdk::NetworkState;

base::SharedTask<> SessionInitSender::SendAsync(std::shared_ptr<INakamaApiClient> client) {
  const std::string userId = currentUserId_();
  Watch();
  const bool isDone = co_await TryAsync(client, userId).Anywhere();
  if (userId.empty() || currentUserId_() != userId) co_return;
  isDone ? Disarm() : Arm(client, userId);
}

base::SharedTask<bool> SessionInitSender::TryAsync(std::shared_ptr<INakamaApiClient> client, std::string userId) {
  constexpr int attempts = 4;
  for (int attempt = 1;; ++attempt) {
    const base::SharedTask<> sending = client->OnSessionInitAsync();
    co_await base::Settled(sending).Anywhere();
    const std::exception_ptr error = sending.Failure();
    if (!error) co_return true;
    if (!TransientNetworkFailure::IsLikely(error)) std::rethrow_exception(error);
    const std::string text = AuthNetworkFailureClassifier::Summarize(error);
    if (attempt == attempts) {
      NakamaLogger::Auth().Warn("OnSessionInit failed after {} attempts: {}", attempt, text);
      co_return false;
    }
    NakamaLogger::Auth().Warn("OnSessionInit transient failure (attempt {}/{}): {}", attempt, attempts, text);
    co_await base::Delay(sdk::BackOff::PauseMs(attempt, 8)).Anywhere();
    if (currentUserId_() == userId) continue;
    NakamaLogger::Auth().Info("OnSessionInit retry dropped: the account changed or logged out.");
    co_return true;
  }
}

void SessionInitSender::Watch() {
  const bool isOffline = connectivity_ && connectivity_->CurrentState() == NetworkState::Disconnected;
  {
    const std::lock_guard lock(mutex_);
    resend_ = nullptr;
    wasOffline_ = isOffline;
    if (!connectivity_ || std::exchange(isWatching_, true)) return;
  }
  connectivity_->OnConnectivityChanged.Add<&SessionInitSender::OnConnectivityChanged>(shared_from_this());
}

void SessionInitSender::Arm(std::shared_ptr<INakamaApiClient> client, std::string userId) {
  if (!connectivity_) return;
  bool isBack = false;
  {
    const std::lock_guard lock(mutex_);
    resend_ = [weak = weak_from_this(), client = std::move(client), userId = std::move(userId)] {
      const auto self = weak.lock();
      if (self && self->currentUserId_() == userId) sdk::Forget(self->SendAsync(client));
    };
    isBack = wasOffline_ && connectivity_->CurrentState() == NetworkState::Connected;
  }
  if (isBack) OnConnectivityChanged(NetworkState::Connected);
}

void SessionInitSender::Disarm() {
  const std::lock_guard lock(mutex_);
  resend_ = nullptr;
}

void SessionInitSender::OnConnectivityChanged(NetworkState state) {
  std::function<void()> resend;
  {
    const std::lock_guard lock(mutex_);
    if (state == NetworkState::Disconnected) wasOffline_ = true;
    if (state == NetworkState::Connected) resend = std::exchange(resend_, nullptr);
  }
  if (!resend) return;
  NakamaLogger::Auth().Info("Connectivity restored; re-sending OnSessionInit.");
  resend();
}

}  // namespace server
