#pragma once
#include <exception>
#include <string>
#include <string_view>
#include <vector>

#include "base/Event.h"

namespace sdk {
class LogCategory;

LogCategory& AnalyticsLog();  // "AnalyticsLogger.Main"

// What the analytics tell the log, each line with the tag of who writes it. From any thread.
class AnalyticsLogger {
 public:
  static void WrappedLog(std::string_view tag, std::string_view message);
  static void WrappedLogError(std::string_view tag, std::string_view message);
  // In a catch block: std::current_exception().
  static void WrappedCustomLogException(std::string_view tag, const std::exception_ptr& error);
  static void WrappedCustomLogException(const std::exception_ptr& error) {
    WrappedCustomLogException("Analytics", error);
  }
};

// Tells the event console of the debug screen what became of the events that were sent: by their lines, and without an
// error when the server has taken them. From any thread; the event comes on the main thread.
class AnalyticsEventLogger {
 public:
  static void LogEventsSentSuccessfully(std::vector<std::string> lines) { LogEventsSentError(std::move(lines), ""); }
  static void LogEventsSentError(std::vector<std::string> lines, std::string error);

  inline static base::Event<const std::vector<std::string>&, const std::string&> EventsSent;
};

}  // namespace sdk
