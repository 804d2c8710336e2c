#pragma once
#include <functional>

namespace sdk {

// Runs actions of the analytics on the main thread. Thread-safe.
struct OstraThreadExecutor {
  // Runs the action at once if this is the main thread: then its exceptions reach the caller. Otherwise in the main
  // thread's next frame: then they are logged.
  static void Execute(std::function<void()> action);

  // ---- for callers outside this game ----
  static void SafeExecute(std::function<void()> action);  // like Execute, but logs all exceptions
};

}  // namespace sdk
