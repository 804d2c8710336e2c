#pragma once
#include <exception>
#include <string>

#include "base/Cancellation.h"

namespace server {

// What failed calls mean for the storage, and how they are logged: each once, and mildly when the device is offline or
// the program ends. From any thread.
class StorageRemoteFailures {
 public:
  // With the token of whoever has made the call: his wish is no failure.
  static void Log(const std::exception_ptr& error, const std::string& message,
                  const base::CancellationToken& token = {});
  static void WarnUnlessOffline(const std::exception_ptr& error, const std::string& message);
  // Whether that was for good. A failure that the next try may mend is somebody's to report when all tries are over.
  static bool WasReported(const std::exception_ptr& error);
  static void MarkReported(const std::exception_ptr& error);

  // The server may have done what it was asked.
  static bool IsOutcomeUnknown(const std::exception_ptr& error);
};

}  // namespace server
