#pragma once
#include <exception>
#include <string>

#include "base/Cancellation.h"

namespace server {

// Classifies and logs failed calls of the storage. The log level is low if the device is offline or the program ends.
// Thread-safe.
class StorageRemoteFailures {
 public:
  // `token` is the caller's: cancellation by the caller is not logged as an error.
  static void Log(const std::exception_ptr& error, const std::string& message,
                  const base::CancellationToken& token = {});
  static void WarnUnlessOffline(const std::exception_ptr& error, const std::string& message);
  // Whether Log has reported the failure, so that the caller need not log it again. False for cancelled calls, and for
  // network failures that may pass with another attempt: the caller reports these after the last attempt.
  static bool WasReported(const std::exception_ptr& error);
  static void MarkReported(const std::exception_ptr& error);

  // Whether the server may have processed the request.
  static bool IsOutcomeUnknown(const std::exception_ptr& error);
};

}  // namespace server
