#pragma once
#include <exception>
#include <string>

namespace server {

// What failed calls mean for the storage, and how they are logged: each once, and mildly when the device is offline or
// the program ends. From any thread.
class StorageRemoteFailures {
 public:
  static void Log(const std::exception_ptr& error, const std::string& message);
  static void WarnUnlessOffline(const std::exception_ptr& error, const std::string& message);
  static bool WasReported(const std::exception_ptr& error);  // the one that was logged last

  // The server may have done what it was asked.
  static bool IsOutcomeUnknown(const std::exception_ptr& error);
};

}  // namespace server
