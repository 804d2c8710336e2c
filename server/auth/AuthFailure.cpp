#include "server/auth/AuthFailure.h"

#include <algorithm>

#include "base/Letters.h"
#include "base/Text.h"
#include "server/core/NetworkFailure.h"
#include "server/core/RpcStatus.h"

namespace server {

std::string AuthNetworkFailureClassifier::NormalizeErrorCode(const std::exception_ptr& error) {
  for (std::exception_ptr one = error; one; one = base::CauseOf(one)) {
    const std::string message = base::MessageOf(one);
    if (base::HasInAnyCase(message, "dns") || base::HasInAnyCase(message, "failed to lookup") ||
        base::HasInAnyCase(message, "no address associated with hostname")) {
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
  std::exception_ptr root = error;
  while (const std::exception_ptr cause = base::CauseOf(root)) root = cause;
  std::string message = base::MessageOf(root);
  message.resize(std::min(message.find_first_of("\r\n"), message.size()));
  return (base::TypeNameOf(root) + ": " + message).substr(0, 200);
}

AuthRetriesExhaustedException::AuthRetriesExhaustedException(const std::string& message, const std::exception_ptr& last)
    : Error(message, last),
      IsTransientNetworkFailure(TransientNetworkFailure::IsLikely(last)),
      ErrorCode(AuthNetworkFailureClassifier::NormalizeErrorCode(last)),
      FailureSummary(AuthNetworkFailureClassifier::Summarize(last)) {}

NativeDeviceAuthDrainTimeoutException::NativeDeviceAuthDrainTimeoutException(std::int64_t milliseconds)
    : TimeoutError(base::Format("Native device-auth drain timed out after {}ms.", milliseconds)) {}

}  // namespace server
