#pragma once
#include <exception>
#include <optional>
#include <string>

#include "base/Errors.h"

namespace server {

// Explains why a sign-in has failed. Codes are names of NakamaInitErrorCode.
class AuthNetworkFailureClassifier {
 public:
  static std::string NormalizeErrorCode(const std::exception_ptr& error);  // "DnsLookupFailed" ... "AuthFailed"
  static std::string Summarize(const std::exception_ptr& error);           // describes the innermost cause in one line
  static std::exception_ptr GetRootCause(const std::exception_ptr& error);
  static bool IsLikelyTransientNetworkFailure(const std::exception_ptr& error);
  // Returns true if an authenticator that the game has added (NakamaPackage::ExtraAuthenticators) failed because its
  // network client was being closed. Another attempt may succeed.
  static bool IsTransientHttpHandlerCleanupFailure(const std::exception_ptr& error);
};

struct AttemptFailure {
  explicit AttemptFailure(const std::exception_ptr& error);
  std::exception_ptr Exception;
  std::string ErrorCode;
  bool IsNetworkOutage;
  bool IsTransient;  // another attempt may succeed
};

struct AuthRetriesExhaustedException : base::Error {
  explicit AuthRetriesExhaustedException(int maxRetries, const std::optional<AttemptFailure>& last = std::nullopt,
                                         const std::string& message = "");
  int MaxRetries;
  bool IsTransientNetworkFailure = false;
  std::string ErrorCode, FailureSummary;  // of the last attempt; empty if unknown
};

// Thrown while an earlier sign-in of this device still runs: a second one could create a second account.
struct NativeDeviceAuthDrainTimeoutException : base::TimeoutError {
  explicit NativeDeviceAuthDrainTimeoutException(std::int64_t milliseconds);
};
// The error message of a start or a session recovery that has failed because an earlier sign-in still runs.
inline constexpr const char* stillFinishing = "A previous device authentication is still finishing; retry later.";

}  // namespace server
