#pragma once
#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>

#include "base/Errors.h"
#include "base/SharedSlot.h"

namespace sdk {

// A value, or a pointer to one, that is made when somebody first asks for it: once, however many threads ask. When that
// fails, the next one tries again. Only Reference waits while it is being made.
//
//   LazyRef<std::shared_ptr<Catalog>> catalog(Catalog::Load);
//   catalog.Reference()->Find("ball");
template <class T>
class LazyRef {
 public:
  explicit LazyRef(std::function<T()> valueFactory)
      : valueFactory_(base::Given(std::move(valueFactory), "valueFactory")) {}

  T Reference() {
    const std::shared_ptr<Holder> holder = reference_.Get();
    const std::lock_guard lock(holder->mutex);
    if (!holder->isCreated) {
      holder->value.emplace(valueFactory_());
      holder->isCreated = true;
    }
    return *holder->value;
  }
  bool IsValueCreated() const { return reference_.Get()->isCreated; }
  void Reset() { reference_.Exchange(std::make_shared<Holder>()); }  // the next one who asks gets a new value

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
