#pragma once
#include <exception>
#include <optional>
#include <string>

#include "base/Errors.h"

namespace server {

// What a failed sign-in means. Codes are names of NakamaInitErrorCode.
class AuthNetworkFailureClassifier {
 public:
  static std::string NormalizeErrorCode(const std::exception_ptr& error);  // "DnsLookupFailed" ... "AuthFailed"
  static std::string Summarize(const std::exception_ptr& error);           // of the innermost cause, in one line
  static std::exception_ptr GetRootCause(const std::exception_ptr& error);
  static bool IsLikelyTransientNetworkFailure(const std::exception_ptr& error);
  // A login of the game with a network client of its own has met one that was just being closed.
  static bool IsTransientHttpHandlerCleanupFailure(const std::exception_ptr& error);
};

// One try that did not work.
struct AttemptFailure {
  explicit AttemptFailure(const std::exception_ptr& error);
  std::exception_ptr Exception;
  std::string ErrorCode;
  bool IsNetworkOutage;
  bool IsTransient;  // another try may help
};

// Nobody could be signed in, however often it was tried.
struct AuthRetriesExhaustedException : base::Error {
  explicit AuthRetriesExhaustedException(int maxRetries, const std::optional<AttemptFailure>& last = std::nullopt,
                                         const std::string& message = "");
  int MaxRetries;
  bool IsTransientNetworkFailure = false;
  std::string ErrorCode, FailureSummary;  // of the last try; empty when that is not known
};

// An earlier sign-in of this device still runs; a second one beside it could make a second account.
struct NativeDeviceAuthDrainTimeoutException : base::TimeoutError {
  explicit NativeDeviceAuthDrainTimeoutException(std::int64_t milliseconds);
};
// What those are told who wanted the second one.
inline constexpr const char* stillFinishing = "A previous device authentication is still finishing; retry later.";

}  // namespace server
