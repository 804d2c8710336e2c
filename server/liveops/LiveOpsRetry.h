#pragma once
#include <cmath>
#include <functional>

#include "sdk/core/LogCategory.h"
#include "sdk/core/Result.h"
#include "server/core/calls/RpcStatus.h"

// How live features treat calls that fail. From any thread.
namespace server {

// A call returned, but its answer is of no use.
struct LiveOpsInvalidResultException final : base::InvalidOperation {
  using InvalidOperation::InvalidOperation;
};

class LiveOpsCallerCancellation {
 public:
  // Whether the work ended because its caller gave up, and nothing broke.
  static bool IsCallerCancellation(const std::exception_ptr& error, const base::CancellationToken& token);

  // After a failure of any kind: the error to report when the caller has given up meanwhile; none when he has not.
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

// What may go wrong after a sign-in without ending the preparation of a feature.
class PostAuthExceptionPolicy {
 public:
  static bool IsRecoverable(const std::exception_ptr& error);      // the network, time-outs, files, useless answers
  static std::string Categorize(const std::exception_ptr& error);  // for logs: "network", "RPC"
};

// How a call is tried again. Without functions: at once, after each failure, silently.
struct LiveOpsRetryPolicy {
  int maxAttempts = 1;                                                              // in all
  std::string operationLabel = {};                                                  // "Daily reward sync"
  std::string cancelledMessage = "The operation was cancelled.";                    // after a failure
  std::function<double(int attempt)> delayBeforeAttempt = {};                       // seconds; from attempt 1 on
  std::function<bool(const std::exception_ptr& error)> shouldRetry = {};            // also asked for useless answers
  std::function<void(int attempt, const std::exception_ptr& error)> logRetry = {};  // before each repeat

  // For the sync of one container: once more after a failure that may pass, unless the device has a state to go on
  // with.
  static LiveOpsRetryPolicy ForSync(const sdk::LogCategory& log, const std::string& containerId, bool hasState);
  static constexpr double InlineBaseDelay = 1, InlineMaxDelay = 8;  // seconds
  static double GetInlineDelayBeforeAttempt(int attempt);           // 1.073, 2.146, 4.019, then about 8
  static bool IsTransient(const std::exception_ptr& error);         // another try may help
};

class LiveOpsRetry {
 public:
  // Tries until an answer is of use; without `isSuccess` any is. Ends with that answer, or with the code for what went
  // wrong; it only fails itself when the policy allows no attempt or throws.
  template <class T, class Code>
  static base::SharedTask<sdk::Result<T, Code>> ExecuteAsync(
      std::function<base::SharedTask<T>(base::CancellationToken)> attempt, LiveOpsRetryPolicy policy,
      base::CancellationToken token, std::function<bool(const T&)> isSuccess = {}, Code cancelled = Code::Cancelled,
      Code requestFailed = Code::RequestFailed) {
    if (!attempt) throw base::ArgumentNullError("attempt");
    if (policy.maxAttempts < 1) {
      throw base::ArgumentRangeError("There is no attempt.", "maxAttempts", std::to_string(policy.maxAttempts));
    }
    const auto tryOnce = [&](int index) -> base::SharedTask<T> {
      const double seconds = index > 0 && policy.delayBeforeAttempt ? policy.delayBeforeAttempt(index) : 0;
      if (seconds > 0) co_await base::Delay(std::llround(seconds * 1000), token).Anywhere();
      T answer = co_await attempt(token).Anywhere();
      if (!isSuccess || isSuccess(answer)) co_return answer;
      throw LiveOpsInvalidResultException(policy.operationLabel.empty()
                                              ? "Operation returned an invalid result."
                                              : policy.operationLabel + " returned an invalid result.");
    };
    std::exception_ptr failure;
    for (int index = 0; index < policy.maxAttempts; ++index) {
      const base::SharedTask<T> trying = tryOnce(index);
      co_await base::Settled(trying).Anywhere();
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
