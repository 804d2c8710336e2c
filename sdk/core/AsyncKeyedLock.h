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
  using Releaser = std::shared_ptr<const Guard>;  // the lock opens when its last copy goes
  base::SharedTask<Releaser> LockAsync(std::string key);
  std::size_t KeyCount() const;  // that somebody holds or waits for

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

// Lets so many tasks go on only when all have arrived. For one use.
class AsyncBarrier {
 public:
  explicit AsyncBarrier(int participants) : participants_(participants) {}
  base::SharedTask<> SignalAndWait(base::CancellationToken token = {});

 private:
  const int participants_;
  std::atomic<int> arrived_ = 0;
  base::SharedSemaphore open_{0};
};

}  // namespace sdk
