#pragma once
#include <map>
#include <memory>
#include <mutex>
#include <string>

#include "base/SharedSemaphore.h"

namespace sdk {

// A lock for each key that a task can hold and wait for. Keys do not block each other.
//
//   const AsyncKeyedLock::Releaser lock = co_await locks.LockAsync(user);
class AsyncKeyedLock {
 public:
  class Guard;
  // Releases the lock on Dispose, or when the last copy is destroyed. The task of LockAsync keeps a copy, too.
  using Releaser = std::shared_ptr<Guard>;

  // ---- for callers outside this game ----
  base::FreeTask<Releaser> LockAsync(std::string key);
  std::size_t KeyCount() const;  // keys that are locked or waited for

 private:
  struct Entry {
    base::SharedSemaphore place{1};
    int users = 0;
  };
  struct Locks {
    std::mutex mutex;
    std::map<std::string, Entry> entries;
  };
  std::shared_ptr<Locks> locks_ = std::make_shared<Locks>();
};

class AsyncKeyedLock::Guard {
 public:
  Guard(std::shared_ptr<Locks> locks, std::string key) : locks_(std::move(locks)), key_(std::move(key)) {}
  ~Guard() { Dispose(); }
  Guard(const Guard&) = delete;
  Guard& operator=(const Guard&) = delete;
  void Dispose();

 private:
  const std::shared_ptr<Locks> locks_;
  const std::string key_;
  bool isOpen_ = false;
};

// Blocks tasks until the given number of them has arrived. Can be used once.
class AsyncBarrier {
 public:
  explicit AsyncBarrier(int participants) : participants_(participants) {}

  // ---- for callers outside this game ----
  base::SharedTask<> SignalAndWait(base::CancellationToken token = {});

 private:
  const int participants_;
  std::atomic<int> arrived_ = 0;
  base::SharedSemaphore open_{0};
};

}  // namespace sdk
