#pragma once
#include <functional>

namespace sdk {

// Runs actions of the analytics on the main thread. An action that throws is logged, and the others still run.
// Thread-safe.
struct OstraThreadExecutor {
  static void Execute(std::function<void()> action);  // at once on the main thread, otherwise in its next frame

  // ---- for callers outside this game ----
  static void SafeExecute(std::function<void()> action);  // also catches what it throws at once
};

}  // namespace sdk
