/*
 * Passes a failed attempt first to the analytics registry and then to the game's subscribers, and
 * returns the classified failure, from which the retry loop decides how to go on. It keeps no
 * count of its own: the caller supplies the number of retries.
 */
#include "server/auth/AuthRetryFailureFunnel.h"

#include "server/core/tracking/NakamaLogger.h"

namespace server {

AuthRetryFailureFunnel::AuthRetryFailureFunnel(std::shared_ptr<NakamaTrackerRegistry> trackerRegistry)
    : trackerRegistry_(base::Given(std::move(trackerRegistry), "trackerRegistry")) {}

AttemptFailure AuthRetryFailureFunnel::ReportAttemptFailure(const std::exception_ptr& error, NakamaLoginType loginType,
                                                            int retryCount) const {
  AttemptFailure failure(error);
  trackerRegistry_->NotifyAuthFailed(loginType, failure.ErrorCode, base::MessageOf(error), retryCount);
  NotifyAuthenticationFailedSafely(base::MessageOf(error));
  return failure;
}

// Goes to the analytics alone; OnAuthenticationFailed is not raised.
void AuthRetryFailureFunnel::ReportDrainTimeout(NakamaLoginType loginType, int retryCount) const {
  trackerRegistry_->NotifyAuthFailed(loginType, "ConnectionTimeout",
                                     "A previous device authentication is still finishing.", retryCount);
}

void AuthRetryFailureFunnel::NotifyAuthenticationFailedSafely(const std::string& message) const {
  // What a subscriber throws ends up in the log as a warning, so that it does not replace the
  // sign-in error being reported.
  const auto report = [](const std::exception_ptr& thrown) {
    NakamaLogger::Auth().Warn("OnAuthenticationFailed subscriber threw: {}", base::MessageOf(thrown));
  };
  OnAuthenticationFailed.RaiseReporting(report, message);
}

AuthRetriesExhaustedException AuthRetryFailureFunnel::BuildExhaustedException(int maxRetries,
                                                                              const std::optional<AttemptFailure>& last,
                                                                              const std::string& message) const {
  AuthRetriesExhaustedException exhausted(maxRetries, last, message);
  // After the last attempt the game therefore gets two messages: the attempt's own error and this
  // final text.
  NotifyAuthenticationFailedSafely(exhausted.what());
  return exhausted;
}

}  // namespace server
