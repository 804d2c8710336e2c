/*
 * Writes the log lines of the analytics to one shared category and passes the results of requests
 * on to EventsSent.
 */
#include "sdk/analytics/AnalyticsLogger.h"

#include "sdk/analytics/OstraThreadExecutor.h"
#include "sdk/core/LogCategory.h"

namespace sdk {

LogCategory& AnalyticsLog() {
  // Created at the first call and never destroyed, so it also works while other static objects
  // come and go.
  static LogCategory& log = *new LogCategory("AnalyticsLogger.Main");
  return log;
}

void AnalyticsLogger::WrappedLog(std::string_view tag, std::string_view message) {
  AnalyticsLog().InfoTag(tag, message);
}
void AnalyticsLogger::WrappedLogError(std::string_view tag, std::string_view message) {
  AnalyticsLog().ErrorTag(tag, message);
}
void AnalyticsLogger::WrappedCustomLogException(std::string_view tag, const std::exception_ptr& error) {
  AnalyticsLog().ExceptionTag(error, tag, "Exception happened on Analytics Module");
}

void AnalyticsEventLogger::LogEventsSentError(std::vector<std::string> lines, std::string error) {
  // The closure owns the texts, so it does not depend on this call when it runs.
  OstraThreadExecutor::Execute(
      [lines = std::move(lines), error = std::move(error)] { EventsSent.Raise(lines, error); });
}

}  // namespace sdk
