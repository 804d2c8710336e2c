#include "server/accounts/legacy/StickyIdPreviousDeviceDecider.h"

#include <algorithm>

#include "server/core/calls/TimeLimit.h"

namespace server {
using Decider = StickyIdPreviousDeviceDecider;

void Decider::StartAttempt() {
  attemptUsedPreviousDeviceId_ = false;
  ++attempt_;
  support_->ForgetRefusal();
}

bool Decider::ConsumeServerResolved() { return std::exchange(attemptUsedPreviousDeviceId_, false); }

base::SharedTask<bool> Decider::DecideAsync(std::shared_ptr<INakamaApiClient> client, bool eligible,
                                            base::CancellationToken token) {
  const int attempt = attempt_;
  attemptUsedPreviousDeviceId_ = false;
  if (!eligible) co_return false;
  const bool isEnabled = co_await IsEnabledAsync(std::move(client), std::move(token));
  if (attempt == attempt_) attemptUsedPreviousDeviceId_ = isEnabled;
  co_return isEnabled;
}

base::SharedTask<bool> Decider::IsEnabledAsync(std::shared_ptr<INakamaApiClient> client,
                                               base::CancellationToken token) {
  using Mode = StickyIdPreviousDeviceIdMode;
  const Mode mode = settings_->stickyIdPreviousDeviceIdMode;
  if (mode == Mode::Always || mode == Mode::LegacyIdOnly) co_return mode == Mode::Always;
  co_return co_await IsSupportedBoundedAsync(std::move(client), std::move(token));
}

base::SharedTask<bool> Decider::IsSupportedBoundedAsync(std::shared_ptr<INakamaApiClient> client,
                                                        base::CancellationToken token) {
  const int budgetMs = std::max(settings_->ResolveInitTimeoutMs() / 2, 1);
  const auto read = [support = support_, client](base::CancellationToken limit) {
    return support->IsSupportedAsync(client, std::move(limit));
  };
  const auto reading = co_await base::Settled(WithinTimeAsync<bool>(budgetMs, read, token));
  token.ThrowIfCancelled();  // whatever the server has answered
  const std::exception_ptr error = reading.Failure();
  const std::string late = base::Format("Server version read timed out after {}ms.", budgetMs);
  if (base::As<base::TimeoutError>(error)) throw base::TimeoutError(late);
  // The server has ended the call: the caller has not cancelled it.
  if (IsCancellation(error)) throw base::TimeoutError(late, error);
  co_return reading.Result();
}

}  // namespace server
