#include "base/Monitor.h"

#include "base/detail/LongestWait.h"

namespace base {

void Monitor::lock() {
  std::unique_lock lock(mutex_);
  if (holder_ == std::this_thread::get_id()) {
    ++depth_;
  } else {
    Take(lock, 1);
  }
}

void Monitor::unlock() {
  const std::lock_guard lock(mutex_);
  if (--depth_ == 0) Open();
}

bool Monitor::Wait(double seconds) {
  std::unique_lock lock(mutex_);
  const int depth = depth_;
  const std::uint64_t before = wakes_;
  Open();
  const bool woken = woken_.wait_for(lock, detail::LongestWait(seconds), [&] { return wakes_ != before; });
  Take(lock, depth);
  return woken;
}

void Monitor::WakeAll() {
  const std::lock_guard lock(mutex_);
  ++wakes_;
  woken_.notify_all();
}

void Monitor::Take(std::unique_lock<std::mutex>& lock, int depth) {
  opened_.wait(lock, [this] { return depth_ == 0; });
  holder_ = std::this_thread::get_id();
  depth_ = depth;
}

void Monitor::Open() {
  depth_ = 0;
  holder_ = {};
  opened_.notify_one();
}

}  // namespace base
