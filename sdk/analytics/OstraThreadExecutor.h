#pragma once
#include <functional>

namespace sdk {

// Runs actions of the analytics on the main thread. An action that throws is logged, and the others still run.
// Thread-safe.
struct OstraThreadExecutor {
  // Runs at once on the main thread, otherwise in the main thread's next frame.
  static void Execute(std::function<void()> action);
  static void SafeExecute(std::function<void()> action);  // the same, but also catches what the action throws at once
};

}  // namespace sdk
