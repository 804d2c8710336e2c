#pragma once
#include <functional>
#include <memory>
#include <mutex>

namespace server {

// Counts the calls that rely on the player staying the same: linking, unlinking, merging. From any thread.
class PlatformAccountCallHolds : public std::enable_shared_from_this<PlatformAccountCallHolds> {
 public:
  std::shared_ptr<void> Hold();  // for as long as the answer is kept
  bool IsAnyHeld() const;
  // Runs it only when there is none, and lets none begin before it has ended.
  bool TryWhileNoneHeld(const std::function<void()>& enter);

 private:
  void End();
  mutable std::mutex mutex_;
  int held_ = 0;
};

}  // namespace server
