#pragma once
#include <condition_variable>
#include <mutex>
#include <thread>

namespace base {

// A lock that its thread may take again, and that it can wait on. Used with std::lock_guard.
class Monitor {
 public:
  void lock();
  void unlock();

  // Opens the lock, however often it was taken, until somebody calls WakeAll; false when that takes longer. The lock is
  // held before and after.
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
