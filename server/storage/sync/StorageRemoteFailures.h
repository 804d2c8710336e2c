#pragma once
#include <exception>
#include <string>

#include "base/Cancellation.h"

namespace server {

// Classifies failed calls for the storage, and logs each failure once, at a low level if the device is offline or the
// program ends. Thread-safe.
class StorageRemoteFailures {
 public:
  // `token` is the caller's: cancellation by the caller is not logged as an error.
  static void Log(const std::exception_ptr& error, const std::string& message,
                  const base::CancellationToken& token = {});
  static void WarnUnlessOffline(const std::exception_ptr& error, const std::string& message);
  // Whether the failure was logged as final. Failures that may pass with another attempt are left to the caller, who
  // reports them after the last attempt.
  static bool WasReported(const std::exception_ptr& error);
  static void MarkReported(const std::exception_ptr& error);

  // Whether the server may have processed the request.
  static bool IsOutcomeUnknown(const std::exception_ptr& error);
};

}  // namespace server
