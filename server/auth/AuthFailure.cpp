/*
 * Turns an exception and its chain of causes into what the sign-in code needs: an error code, a
 * one-line summary and the decision whether another attempt may succeed. AttemptFailure asks the
 * classifier once, at construction. AuthRetriesExhaustedException later copies the code and the
 * outage flag from the last AttemptFailure, so the final error agrees with what was reported for
 * that attempt.
 */
#include "server/auth/AuthFailure.h"

#include <algorithm>

#include "base/Letters.h"
#include "base/Text.h"
#include "server/core/calls/NetworkFailure.h"
#include "server/core/calls/RpcStatus.h"

namespace server {

// Walks from the outermost error to the innermost cause; the first link that passes a test
// decides. Within a link DNS goes first, so an IoError with the message "dns timeout" gives
// DnsLookupFailed and not ConnectionTimeout. A null error skips the loop and gives AuthFailed.
std::string AuthNetworkFailureClassifier::NormalizeErrorCode(const std::exception_ptr& error) {
  for (std::exception_ptr one = error; one; one = base::CauseOf(one)) {
    const std::string message = base::MessageOf(one);
    if (TransientNetworkFailure::HasDnsFailureMessage(message) || base::HasInAnyCase(message, "dns")) {
      return "DnsLookupFailed";
    }
    if (base::HasInAnyCase(message, "timeout") || base::HasInAnyCase(message, "timed out") ||
        HasStatus(one, StatusCode::DeadlineExceeded)) {
      return "ConnectionTimeout";
    }
    if (base::As<base::IoError>(one) || base::As<base::HttpError>(one) || HasStatus(one, StatusCode::Unavailable)) {
      return "NetworkUnavailable";
    }
  }
  return "AuthFailed";
}

std::string AuthNetworkFailureClassifier::Summarize(const std::exception_ptr& error) {
  if (!error) return "Unknown";
  const std::exception_ptr root = GetRootCause(error);
  std::string message = base::MessageOf(root);
  // Without a line break find_first_of returns npos, the largest value, and min keeps the whole
  // message. "a\nb" is cut to "a".
  message.resize(std::min(message.find_first_of("\r\n"), message.size()));
  // The limit of 200 covers the type name and the message together.
  return std::string(base::CutToUtf16(base::TypeNameOf(root) + ": " + message, 200));
}

std::exception_ptr AuthNetworkFailureClassifier::GetRootCause(const std::exception_ptr& error) {
  std::exception_ptr root = error;
  while (const std::exception_ptr cause = base::CauseOf(root)) root = cause;
  return root;
}

bool AuthNetworkFailureClassifier::IsLikelyTransientNetworkFailure(const std::exception_ptr& error) {
  return TransientNetworkFailure::IsLikely(error);
}

bool AuthNetworkFailureClassifier::IsTransientHttpHandlerCleanupFailure(const std::exception_ptr& error) {
  // One and the same link of the chain must have both the type and the text.
  return std::ranges::any_of(base::EnumerateExceptions(error), [](const std::exception_ptr& one) {
    const std::string message = base::MessageOf(one);
    return base::As<base::InvalidOperation>(one) && message.find("Handle is not initialized") != message.npos;
  });
}

// IsTransient reads IsNetworkOutage, so IsNetworkOutage must stay declared before it: members are
// initialised in the order of their declaration.
AttemptFailure::AttemptFailure(const std::exception_ptr& error)
    : Exception(error),
      ErrorCode(AuthNetworkFailureClassifier::NormalizeErrorCode(error)),
      IsNetworkOutage(AuthNetworkFailureClassifier::IsLikelyTransientNetworkFailure(error)),
      IsTransient(IsNetworkOutage || AuthNetworkFailureClassifier::IsTransientHttpHandlerCleanupFailure(error)) {}

AuthRetriesExhaustedException::AuthRetriesExhaustedException(int maxRetries, const std::optional<AttemptFailure>& last,
                                                             const std::string& message)
    : Error(message.empty() ? base::Format("Device authentication retries exhausted (max retries: {}).", maxRetries)
                            : message,
            last ? last->Exception : nullptr),
      MaxRetries(maxRetries) {
  // Without a last attempt the flag stays false and both texts stay empty.
  if (!last) return;
  IsTransientNetworkFailure = last->IsNetworkOutage;
  ErrorCode = last->ErrorCode;
  FailureSummary = AuthNetworkFailureClassifier::Summarize(last->Exception);
}

NativeDeviceAuthDrainTimeoutException::NativeDeviceAuthDrainTimeoutException(std::int64_t milliseconds)
    : TimeoutError(base::Format("Native device-auth drain timed out after {}ms.", milliseconds)) {}

}  // namespace server
