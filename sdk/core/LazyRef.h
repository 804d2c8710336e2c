#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <optional>

#include "base/Errors.h"

namespace sdk {

// A value, or a pointer to one, that is made when somebody first asks for it: once, however many threads ask. When that
// fails, the next one tries again.
//
//   LazyRef<std::shared_ptr<Catalog>> catalog(Catalog::Load);
//   catalog.Reference()->Find("ball");
template <class T>
class LazyRef {
 public:
  explicit LazyRef(std::function<T()> valueFactory)
      : valueFactory_(base::Given(std::move(valueFactory), "valueFactory")) {}

  T Reference() {
    const std::lock_guard lock(mutex_);
    if (!value_) value_.emplace(valueFactory_());
    return *value_;
  }
  bool IsValueCreated() const {
    const std::lock_guard lock(mutex_);
    return value_.has_value();
  }
  void Reset() {  // the next one who asks gets a new value
    const std::lock_guard lock(mutex_);
    value_.reset();
  }

 private:
  mutable std::recursive_mutex mutex_;
  std::function<T()> valueFactory_;
  std::optional<T> value_;
};

}  // namespace sdk
