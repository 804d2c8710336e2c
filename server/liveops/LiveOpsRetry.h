#pragma once
#include <cmath>
#include <functional>

#include "sdk/core/LogCategory.h"
#include "sdk/core/Result.h"
#include "server/core/calls/RpcStatus.h"

// How live features repeat failed calls. Thread-safe.
namespace server {

// Thrown when a call has returned an answer that cannot be used.
struct LiveOpsInvalidResultException final : base::InvalidOperation {
  using InvalidOperation::InvalidOperation;
};

class LiveOpsCallerCancellation {
 public:
  // Whether the work ended only because its caller cancelled it.
  static bool IsCallerCancellation(const std::exception_ptr& error, const base::CancellationToken& token);

  // Call after any failure. Returns the error to report if the caller has cancelled in the meantime, else empty.
  template <class Code>
  static std::optional<sdk::Error<Code>> TryMapCancelledAfterAttemptFailure(const std::exception_ptr& error,
                                                                            const base::CancellationToken& token,
                                                                            const std::string& message,
                                                                            Code cancelled) {
    if (!token.IsCancelled()) return {};
    return sdk::Error(cancelled,
                      std::make_exception_ptr(error ? base::Cancelled(token, message, error) : base::Cancelled(token)));
  }
};

// Failures after a sign-in that do not end the preparation of a feature.
class PostAuthExceptionPolicy {
 public:
  // True for failures of the network, errors that the server returns, time-outs, file errors and unusable answers.
  static bool IsRecoverable(const std::exception_ptr& error);
  static std::string Categorize(const std::exception_ptr& error);  // a word for the log: "network", "RPC"
};

// How a call is repeated. Without the functions, it is repeated at once, after any failure, without a log line.
struct LiveOpsRetryPolicy {
  int maxAttempts = 1;              // including the first one
  std::string operationLabel = {};  // for messages: "Daily reward sync"
  // The error's message if the caller cancels after a failure.
  std::string cancelledMessage = "The operation was cancelled.";
  std::function<double(int attempt)> delayBeforeAttempt = {};             // seconds; the first repetition is 1
  std::function<bool(const std::exception_ptr& error)> shouldRetry = {};  // also called for unusable answers
  // Called before each repetition with the attempt that has failed; the first one is 0.
  std::function<void(int attempt, const std::exception_ptr& error)> logRetry = {};

  // The policy for syncing one container: one repetition after a temporary failure, but none if the device has a state
  // to continue with.
  static LiveOpsRetryPolicy ForSync(const sdk::LogCategory& log, const std::string& containerId, bool hasState);
  static constexpr double InlineBaseDelay = 1, InlineMaxDelay = 8;  // seconds
  static double GetInlineDelayBeforeAttempt(int attempt);           // 1.073, 2.146, 4.019, then about 8
  static bool IsTransient(const std::exception_ptr& error);         // whether another attempt may help
};

class LiveOpsRetry {
 public:
  // Repeats `attempt` until `isSuccess` accepts the answer; without `isSuccess` any answer is accepted. Returns that
  // answer or an error code. Throws only if the policy allows no attempt or one of its functions throws.
  template <class T, class Code>
  static base::FreeTask<sdk::Result<T, Code>> ExecuteAsync(
      std::function<base::SharedTask<T>(base::CancellationToken)> attempt, LiveOpsRetryPolicy policy,
      base::CancellationToken token, std::function<bool(const T&)> isSuccess = {}, Code cancelled = Code::Cancelled,
      Code requestFailed = Code::RequestFailed) {
    if (!attempt) throw base::ArgumentNullError("attempt");
    if (policy.maxAttempts < 1) {
      throw base::ArgumentRangeError("At least one attempt is required.", "maxAttempts",
                                     std::to_string(policy.maxAttempts));
    }
    const auto tryOnce = [&](int index) -> base::FreeTask<T> {
      const double seconds = index > 0 && policy.delayBeforeAttempt ? policy.delayBeforeAttempt(index) : 0;
      if (seconds > 0) co_await base::Delay(std::llround(seconds * 1000), token);
      T answer = co_await attempt(token);
      if (!isSuccess || isSuccess(answer)) co_return answer;
      throw LiveOpsInvalidResultException(policy.operationLabel.empty()
                                              ? "Operation returned an invalid result."
                                              : policy.operationLabel + " returned an invalid result.");
    };
    std::exception_ptr failure;
    for (int index = 0; index < policy.maxAttempts; ++index) {
      const auto trying = co_await base::Settled(tryOnce(index));
      if (trying.HasSucceeded()) co_return trying.Result();
      failure = trying.Failure();
      if (LiveOpsCallerCancellation::IsCallerCancellation(failure, token)) co_return sdk::Error(cancelled, failure);
      if (token.IsCancelled() || index + 1 == policy.maxAttempts) break;
      if (policy.shouldRetry && !policy.shouldRetry(failure)) break;
      if (policy.logRetry) policy.logRetry(index, failure);
    }
    const auto gaveUp = LiveOpsCallerCancellation::TryMapCancelledAfterAttemptFailure(
        failure, token, policy.cancelledMessage, cancelled);
    co_return gaveUp ? *gaveUp : sdk::Error(requestFailed, failure);
  }
};

}  // namespace server
