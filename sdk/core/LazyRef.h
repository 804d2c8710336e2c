#pragma once
#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>

#include "base/Errors.h"
#include "base/SharedSlot.h"

namespace sdk {

// A value that is created at the first use: once, however many threads use it. If creating it fails, the next use tries
// again. While the value is being created, only Reference waits for it.
template <class T>
class LazyRef {
 public:
  explicit LazyRef(std::function<T()> valueFactory)
      : valueFactory_(base::Given(std::move(valueFactory), "valueFactory")) {}

  bool IsValueCreated() const { return reference_.Get()->isCreated; }
  void Reset() { reference_.Exchange(std::make_shared<Holder>()); }  // the next use creates a new value

  // ---- for callers outside this game ----
  T Reference() {
    const std::shared_ptr<Holder> holder = reference_.Get();
    const std::lock_guard lock(holder->mutex);
    if (!holder->isCreated) {
      holder->value.emplace(valueFactory_());
      holder->isCreated = true;
    }
    return *holder->value;
  }

 private:
  struct Holder {
    std::mutex mutex;
    std::optional<T> value;
    std::atomic<bool> isCreated = false;
  };
  std::function<T()> valueFactory_;
  base::SharedSlot<Holder> reference_{std::make_shared<Holder>()};
};

}  // namespace sdk
