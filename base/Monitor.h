#pragma once
#include <condition_variable>
#include <mutex>
#include <thread>

namespace base {

// A recursive lock with a condition to wait for. Use it with std::lock_guard.
class Monitor {
 public:
  void lock();
  void unlock();

  // Call while holding the lock. Releases it, however often this thread has locked it, until another thread calls
  // WakeAll, then locks it again. Returns false after `seconds` without a WakeAll.
  bool Wait(double seconds);
  void WakeAll();

 private:
  void Take(std::unique_lock<std::mutex>& lock, int depth);
  void Open();

  std::mutex mutex_;
  std::condition_variable opened_, woken_;
  std::thread::id holder_;
  int depth_ = 0;
  std::uint64_t wakes_ = 0;
};

}  // namespace base
