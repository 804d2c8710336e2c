#include "sdk/core/AsyncKeyedLock.h"

namespace sdk {

void AsyncKeyedLock::Guard::Dispose() {
  const std::lock_guard lock(locks_->mutex);
  if (std::exchange(isOpen_, true)) return;
  const auto entry = locks_->entries.find(key_);
  entry->second.place.Leave();
  if (--entry->second.users == 0) locks_->entries.erase(entry);
}

base::FreeTask<AsyncKeyedLock::Releaser> AsyncKeyedLock::LockAsync(std::string key) {
  const std::shared_ptr<Locks> locks = locks_;
  base::SharedTask<> entered;
  {
    const std::lock_guard lock(locks->mutex);
    Entry& entry = locks->entries[key];
    ++entry.users;
    entered = entry.place.Enter();
  }
  co_await entered;  // the main thread may rest while tasks wait in line
  co_return std::make_shared<Guard>(locks, key);
}

std::size_t AsyncKeyedLock::KeyCount() const {
  const std::lock_guard lock(locks_->mutex);
  return locks_->entries.size();
}

base::SharedTask<> AsyncBarrier::SignalAndWait(base::CancellationToken token) {
  if (++arrived_ == participants_) open_.Leave(participants_);
  return open_.Enter(std::move(token));
}

}  // namespace sdk
