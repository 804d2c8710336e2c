#pragma once
#include <functional>
#include <memory>
#include <mutex>

namespace server {

// Counts the running calls during which the player must not change: linking, unlinking, merging. Thread-safe.
class PlatformAccountCallHolds : public std::enable_shared_from_this<PlatformAccountCallHolds> {
 public:
  std::shared_ptr<void> Hold();  // counts as a call until the returned object is destroyed
  bool IsAnyHeld() const;
  // Runs `enter` only if there is no such call. Hold blocks until `enter` has ended; `enter` must not use this object.
  bool TryWhileNoneHeld(const std::function<void()>& enter);

 private:
  void End();
  mutable std::mutex mutex_;
  int held_ = 0;
};

}  // namespace server
