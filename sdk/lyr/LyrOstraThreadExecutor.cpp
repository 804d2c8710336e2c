/*
 * Runs an action now or posts it to the main thread; both paths end in SafeInvoke.
 */
#include "sdk/lyr/LyrOstraThreadExecutor.h"

#include "base/Errors.h"
#include "base/Log.h"
#include "base/MainThread.h"

namespace sdk {

bool LyrOstraThreadExecutor::IsMainThread() { return base::MainThread::IsCurrent(); }

void LyrOstraThreadExecutor::Execute(std::function<void()> action) {
  IsMainThread() ? SafeInvoke(action) : ExecuteOnUpdate(std::move(action));
}
void LyrOstraThreadExecutor::ExecuteOnUpdate(std::function<void()> action) {
  // The posted lambda owns the action, since the caller's may be gone by then.
  if (action) base::MainThread::Post([action = std::move(action)] { SafeInvoke(action); });
}
// Catches exceptions of any type, so none reaches the main thread's loop.
void LyrOstraThreadExecutor::SafeInvoke(const std::function<void()>& action) try {
  if (action) action();
} catch (...) {
  base::LogError("[{0}] Exception during event execution: {1}", "LyrOstraThreadExecutor",
                 base::Describe(std::current_exception()));
}

}  // namespace sdk
