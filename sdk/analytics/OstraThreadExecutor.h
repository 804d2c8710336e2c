#pragma once
#include <functional>

namespace sdk {

// Runs actions of the analytics on the main thread. Thread-safe.
struct OstraThreadExecutor {
  // On the main thread, runs the action at once, and the caller gets its exceptions. On other threads, runs it on the
  // main thread in the next frame, and logs its exceptions.
  static void Execute(std::function<void()> action);

  // ---- for callers outside this game ----
  static void SafeExecute(std::function<void()> action);  // like Execute, but logs all exceptions
};

}  // namespace sdk
