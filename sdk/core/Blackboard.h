#pragma once
#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "base/Errors.h"
#include "base/Record.h"
#include "base/SharedEvent.h"

namespace sdk {

// Named values with subscribers. Values set with SetPersistent survive a restart. A value keeps one type while the
// program runs: uint8_t, or any type that a record's field can have. Thread-safe; subscribers are called on the thread
// that sets the value.
class Blackboard {
 public:
  template <class T>
  static T Get(const std::string& key, T defaultValue = T()) {
    const auto value = Find<T>(key, false);
    return value ? value->Read() : defaultValue;
  }
  static std::string Get(const std::string& key, const char* defaultValue) {
    return Get<std::string>(key, defaultValue);
  }
  template <class T>
  static void Set(const std::string& key, T value) {
    Find<T>(key, true)->Write(std::move(value));
  }
  static void Set(const std::string& key, const char* value) { Set<std::string>(key, value); }
  template <class T>
  static void SetPersistent(const std::string& key, T value) {
    const auto entry = Find<T>(key, true);
    entry->Write(std::move(value));
    // Stores the current value: a subscriber or another thread may have changed it again.
    Store(key, [&entry] { return base::JsonOf(Plain<T>(entry->Read())); });
  }
  static void SetPersistent(const std::string& key, const char* value) { SetPersistent<std::string>(key, value); }

  static bool HasKey(const std::string& key);
  static void Remove(const std::string& key);
  static void Flush();      // writes all changes to the file before it returns
  static void Bootstrap();  // for the start-up: reads the file in the present player's folder

  // ---- for callers outside this game ----
  static void ClearSessionCache();     // forgets the values in memory, as a restart does
  static void ClearPersistentCache();  // deletes the stored values; those in memory stay

  struct Subscription {
    std::weak_ptr<void> value;  // the value that has the subscriber; after Remove, the key gets another value
    std::uint64_t number = 0;
  };
  // Calls `callback` on each later change, not for the current value. Pass the result to UnSubscribe.
  template <class T>
  static Subscription Subscribe(const std::string& key, std::function<void(T)> callback) {
    const auto value = Find<T>(key, true);
    return {value, value->changed.Add(key, base::Given(std::move(callback), "callback"))};
  }
  template <class T>
  static void UnSubscribe(const std::string& key, const Subscription& subscription) {
    const auto value = Find<T>(key, false);
    if (value && value == subscription.value.lock()) value->changed.Remove(subscription.number);
  }

 private:
  struct Entry {
    virtual ~Entry() = default;
  };
  template <class T>  // the stored type
  using Plain = std::conditional_t<std::is_same_v<T, std::uint8_t>, int, T>;
  template <class T>
  struct ReactiveValue : Entry {
    T Read() const {
      const std::lock_guard lock(mutex);
      return current;
    }
    void Write(T fresh) {
      {
        const std::lock_guard lock(mutex);
        if (current == fresh) return;
        current = fresh;
      }
      changed.Raise(std::move(fresh));
    }
    mutable std::mutex mutex;
    T current{};
    base::SharedEvent<void(T)> changed{"Blackboard"};
  };

  // Returns the entry of the key, created from the stored text if there is one. Otherwise null, unless `create` is set.
  template <class T>
  static std::shared_ptr<ReactiveValue<T>> Find(const std::string& key, bool create) {
    std::shared_ptr<Entry> entry = InSession(key, nullptr);
    while (!entry) {
      const int before = removals_;
      auto fresh = std::make_shared<ReactiveValue<T>>();
      const std::optional<std::string> stored = Stored(key);
      Plain<T> plain{};
      const bool known = stored && base::FromJsonValue(*stored, plain) && plain == Plain<T>(T(plain));
      if (known) fresh->current = T(plain);
      if (!known && stored) LogUnreadable(key);
      if (!known && !create) return nullptr;
      entry = InSession(key, fresh, before);
    }
    const auto found = std::dynamic_pointer_cast<ReactiveValue<T>>(entry);
    if (!found) throw base::InvalidOperation("The value '" + key + "' has another type.");
    return found;
  }
  // While one of the locks is held, nothing may be logged and no subscriber destroyed: log subscribers and destructors
  // may use this class.
  static std::mutex& Mutex();
  static std::map<std::string, std::shared_ptr<Entry>>& Session();
  // Returns the entry of the key. If there is none, adds `otherwise` and returns it. `removals` is the value of
  // `removals_` from before the caller created `otherwise`: if a key was removed since then, adds nothing and returns
  // null.
  static std::shared_ptr<Entry> InSession(const std::string& key, std::shared_ptr<Entry> otherwise, int removals = 0);
  static void LogUnreadable(const std::string& key);
  static std::optional<std::string> Stored(const std::string& key);
  static void Store(const std::string& key, const std::function<std::string()>& json);  // null removes the value
  inline static std::atomic<int> removals_ = 0;
};

}  // namespace sdk
