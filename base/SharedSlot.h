#pragma once
#include <memory>
#include <mutex>
#include <utility>

namespace base {

// A shared pointer that some threads read while others replace it. The standard libraries of phones have no
// std::atomic<std::shared_ptr>, and that of GCC 12 has a race.
template <class T>
class SharedSlot {
 public:
  explicit SharedSlot(std::shared_ptr<T> first = nullptr) : value_(std::move(first)) {}

  std::shared_ptr<T> Get() const {
    const std::lock_guard lock(mutex_);
    return value_;
  }
  // Returns the former value, so that it is never destroyed while the lock is held.
  std::shared_ptr<T> Exchange(std::shared_ptr<T> value) {
    const std::lock_guard lock(mutex_);
    value_.swap(value);
    return value;
  }

 private:
  mutable std::mutex mutex_;
  std::shared_ptr<T> value_;
};

}  // namespace base
