/*
 * Holds the entries in a list ordered by use, with a hash index of iterators into that list, so
 * finding, moving and removing an entry need no search through the list. Each public method locks
 * the one mutex and keeps list and index in step. Nothing removes expired entries in the
 * background: they go when TryGet meets them, or through eviction, replacement or Clear.
 */
#pragma once
#include <chrono>
#include <cmath>
#include <list>
#include <mutex>
#include <optional>
#include <unordered_map>

#include "base/Errors.h"
#include "sdk/core/UptimeWithSleep.h"

namespace sdk {

// Keeps the most recently used values, each for a limited time if `timeToLive` is set. Time in which the device sleeps
// counts. Thread-safe.
template <class Key, class Value>
class LruCache {
 public:
  explicit LruCache(int capacity, std::optional<std::chrono::milliseconds> timeToLive = {})
      : capacity_(static_cast<std::size_t>(capacity)), timeToLive_(timeToLive) {
    if (capacity <= 0) throw base::ArgumentError("Capacity must be greater than zero", "capacity");
    // Only zero is refused. A negative time is accepted, and Set treats it as no time limit.
    if (timeToLive && timeToLive->count() == 0) {
      throw base::ArgumentError(
          "TTL cannot be zero. Zero TTL means 'don't cache' and should be handled at the caller layer.", "ttl");
    }
  }

  std::optional<Value> TryGet(const Key& key) {
    const std::lock_guard lock(mutex_);
    const auto found = index_.find(key);
    if (found == index_.end()) return {};
    if (found->second->end <= UptimeWithSleep()) {
      Remove(found);
      return {};
    }
    // Splicing moves the node without copying it, and the iterator in the index stays valid.
    entries_.splice(entries_.begin(), entries_, found->second);
    return found->second->value;
  }

  void Set(const Key& key, Value value) {
    const std::lock_guard lock(mutex_);
    // Removing the old entry first keeps a replacement from pushing out another key, and gives the
    // new value its full lifetime.
    if (const auto found = index_.find(key); found != index_.end()) Remove(found);
    const bool ends = timeToLive_ && timeToLive_->count() > 0;
    // The end is in seconds: 1500 ms adds 1.5. HUGE_VAL is never reached, so such entries don't
    // expire.
    const double end = ends ? UptimeWithSleep() + std::chrono::duration<double>(*timeToLive_).count() : HUGE_VAL;
    entries_.push_front({key, std::move(value), end});
    index_[key] = entries_.begin();
    // At most one entry is too many here, since each call adds one. With a capacity of 2, the
    // third key drops the least recently used one.
    if (index_.size() > capacity_) Remove(index_.find(entries_.back().key));
  }

  void Clear() {
    const std::lock_guard lock(mutex_);
    index_.clear();
    entries_.clear();
  }
  std::size_t Count() const {
    const std::lock_guard lock(mutex_);
    // Includes expired entries that have not been removed yet.
    return index_.size();
  }

  // ---- for callers outside this game ----
  bool Evict(const Key& key) {
    const std::lock_guard lock(mutex_);
    const auto found = index_.find(key);
    if (found == index_.end()) return false;
    Remove(found);
    return true;
  }

 private:
  struct Entry {
    Key key;
    Value value;
    double end;
  };
  using Index = std::unordered_map<Key, typename std::list<Entry>::iterator>;
  void Remove(typename Index::iterator found) {
    // The list entry must go first, because erasing from the index invalidates `found`.
    entries_.erase(found->second);
    index_.erase(found);
  }

  mutable std::mutex mutex_;
  std::list<Entry> entries_;  // the most recently used entry comes first
  Index index_;
  std::size_t capacity_;
  std::optional<std::chrono::milliseconds> timeToLive_;
};

}  // namespace sdk
