/*
 * Brings analytics work to the main thread: Execute runs or posts it, and Run turns exceptions
 * into log entries.
 */
#include "sdk/analytics/OstraThreadExecutor.h"

#include "base/Errors.h"
#include "base/MainThread.h"
#include "sdk/analytics/AnalyticsLogger.h"
#include "sdk/core/LogCategory.h"

namespace sdk {

static void Run(const std::function<void()>& action) try { action(); } catch (...) {
  AnalyticsLog().ErrorTag("OstraThreadExecutor", "Exception during queued event execution: {0}",
                          base::Describe(std::current_exception()));
}

void OstraThreadExecutor::Execute(std::function<void()> action) {
  if (base::MainThread::IsCurrent()) return action();
  // The caller has moved on by then and cannot catch anything, so Run must.
  base::MainThread::Post([action = std::move(action)] { Run(action); });
}
void OstraThreadExecutor::SafeExecute(std::function<void()> action) {
  Execute([action = std::move(action)] { Run(action); });
}

}  // namespace sdk
