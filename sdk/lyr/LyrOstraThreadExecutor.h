#pragma once
#include <functional>

namespace sdk {

// Brings what the advert network tells on its own threads onto the main thread. What an action throws is logged, and
// the others still run. From any thread; without an action nothing happens.
struct LyrOstraThreadExecutor {
  static bool IsMainThread();
  static void Execute(std::function<void()> action);          // at once on the main thread, else in its next frame
  static void ExecuteOnUpdate(std::function<void()> action);  // in the next frame
  static void SafeInvoke(const std::function<void()>& action);
};

}  // namespace sdk
