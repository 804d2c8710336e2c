#pragma once
#include <functional>

namespace sdk {

// Brings events of the advert network from its own threads onto the main thread. An action that throws is logged, and
// the others still run. Thread-safe; null actions are ignored.
struct LyrOstraThreadExecutor {
  static bool IsMainThread();
  static void Execute(std::function<void()> action);          // at once on the main thread, otherwise in its next frame
  static void ExecuteOnUpdate(std::function<void()> action);  // in the next frame
  static void SafeInvoke(const std::function<void()>& action);
};

}  // namespace sdk
