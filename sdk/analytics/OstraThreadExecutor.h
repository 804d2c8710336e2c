#pragma once
#include <functional>

namespace sdk {

// Brings what analytics does in the background onto the main thread. What an action throws is logged, and the others
// still run. From any thread.
struct OstraThreadExecutor {
  static void Execute(std::function<void()> action);      // at once on the main thread, else in its next frame
  static void SafeExecute(std::function<void()> action);  // the same, and throws nothing at once either
};

}  // namespace sdk
