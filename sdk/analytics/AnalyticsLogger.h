#pragma once
#include <exception>
#include <string>
#include <string_view>
#include <vector>

#include "base/Event.h"

namespace sdk {
class LogCategory;

LogCategory& AnalyticsLog();  // "AnalyticsLogger.Main"

// Writes the log lines of the analytics, each with the tag of its source. Thread-safe.
class AnalyticsLogger {
 public:
  static void WrappedLog(std::string_view tag, std::string_view message);
  static void WrappedLogError(std::string_view tag, std::string_view message);
  // Call in a catch block with std::current_exception().
  static void WrappedCustomLogException(std::string_view tag, const std::exception_ptr& error);
  static void WrappedCustomLogException(const std::exception_ptr& error) {
    WrappedCustomLogException("Analytics", error);
  }
};

// Tells the event console of the debug screen whether events have reached the server. `lines` are the events as they
// were sent, each as one line of JSON. The error is empty if the server has accepted them. Thread-safe; EventsSent is
// raised on the main thread.
class AnalyticsEventLogger {
 public:
  static void LogEventsSentSuccessfully(std::vector<std::string> lines) { LogEventsSentError(std::move(lines), ""); }
  static void LogEventsSentError(std::vector<std::string> lines, std::string error);

  inline static base::Event<const std::vector<std::string>&, const std::string&> EventsSent;
};

}  // namespace sdk
