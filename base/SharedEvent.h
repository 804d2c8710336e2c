#pragma once
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "base/Log.h"

namespace base {

template <class Signature>
class SharedEvent;

// Calls its handlers in the order in which they were added. For the SDK and the server client: unlike Event it is
// thread-safe, and a handler may return a value.
//
//   SharedEvent<void(NetworkState)> OnConnectivityChanged{"OnConnectivityChanged"};
//   connectivity.OnConnectivityChanged.Remove<&Sync::Retry>(this);   // does nothing if this handler was not added
//   connectivity.OnConnectivityChanged.Add<&Sync::Retry>(this);
//
// A raise uses the list as it was at its beginning. A handler added with a plain pointer must be removed before its
// object is destroyed. A handler added with a shared pointer does nothing once its object is destroyed.
template <class Result, class... Args>
class SharedEvent<Result(Args...)> {
 public:
  class Handler {
   public:
    const std::string& Name() const { return name_; }  // "Sync.Retry"
    // Throws what the handler throws.
    Result operator()(Args... args) const { return call_(std::forward<Args>(args)...); }

   private:
    friend class SharedEvent;
    std::function<Result(Args...)> call_;
    std::string name_;
    const void* owner_ = nullptr;
    const void* method_ = nullptr;
    std::uint64_t number_ = 0;
  };

  explicit SharedEvent(std::string name) : name_(std::move(name)) {}
  SharedEvent(const SharedEvent&) = delete;
  SharedEvent& operator=(const SharedEvent&) = delete;

  template <auto method, class Owner>
  void Add(Owner* owner);
  template <auto method, class Owner>
  void Add(const std::shared_ptr<Owner>& owner);
  // Adds a handler without an owner. Pass the returned number to Remove.
  std::uint64_t Add(std::string name, std::function<Result(Args...)> call);

  // Removes the latest handler that was added with this method and owner.
  template <auto method, class Owner>
  void Remove(const Owner* owner);
  void Remove(std::uint64_t number);
  void RemoveAll();

  // Logs what a handler throws with the names of event and handler, and still calls the others.
  void Raise(Args... args) const;
  // The same, but passes each exception to `report`, which logs it with a text and category of its own.
  template <class Report>
  void RaiseReporting(Report report, Args... args) const;
  // Does not catch exceptions: the first one ends the raise and reaches the caller.
  void RaiseThrough(Args... args) const;
  // For callers that call the handlers one by one.
  std::vector<Handler> Handlers() const { return *Snapshot(); }

 private:
  using List = std::vector<Handler>;
  std::shared_ptr<const List> Snapshot() const {
    const std::lock_guard lock(mutex_);
    return list_;
  }
  std::uint64_t Insert(Handler handler);
  template <class IsWanted>
  void RemoveLast(IsWanted isWanted);

  const std::string name_;
  mutable std::mutex mutex_;
  std::shared_ptr<const List> list_ = std::make_shared<const List>();
  std::uint64_t last_ = 0;
};

// ---- how it works ----

namespace detail {
std::string MethodName(std::string_view function);  // from the compiler's name of MethodIdentity

// Returns the name of a method. The address of this string identifies the method.
template <auto method>
const std::string& MethodIdentity() {
  static const std::string name = MethodName(__PRETTY_FUNCTION__);
  return name;
}
}  // namespace detail

template <class Result, class... Args>
template <auto method, class Owner>
void SharedEvent<Result(Args...)>::Add(Owner* owner) {
  Handler handler;
  handler.call_ = [owner](Args... args) { return (owner->*method)(std::forward<Args>(args)...); };
  handler.name_ = detail::MethodIdentity<method>();
  handler.owner_ = owner;
  handler.method_ = &detail::MethodIdentity<method>();
  Insert(std::move(handler));
}

template <class Result, class... Args>
template <auto method, class Owner>
void SharedEvent<Result(Args...)>::Add(const std::shared_ptr<Owner>& owner) {
  Handler handler;
  handler.call_ = [weak = std::weak_ptr<Owner>(owner)](Args... args) -> Result {
    if (const auto alive = weak.lock()) return (*alive.*method)(std::forward<Args>(args)...);
    return Result();
  };
  handler.name_ = detail::MethodIdentity<method>();
  handler.owner_ = owner.get();
  handler.method_ = &detail::MethodIdentity<method>();
  Insert(std::move(handler));
}

template <class Result, class... Args>
std::uint64_t SharedEvent<Result(Args...)>::Add(std::string name, std::function<Result(Args...)> call) {
  Handler handler;
  handler.call_ = std::move(call);
  handler.name_ = std::move(name);
  return Insert(std::move(handler));
}

template <class Result, class... Args>
std::uint64_t SharedEvent<Result(Args...)>::Insert(Handler handler) {
  const std::lock_guard lock(mutex_);
  auto list = std::make_shared<List>(*list_);
  handler.number_ = ++last_;
  list->push_back(std::move(handler));
  list_ = std::move(list);
  return last_;
}

template <class Result, class... Args>
template <class IsWanted>
void SharedEvent<Result(Args...)>::RemoveLast(IsWanted isWanted) {
  std::shared_ptr<const List> before;  // destroyed after the lock: a handler's destructor may remove other handlers
  const std::lock_guard lock(mutex_);
  before = list_;
  for (std::size_t i = list_->size(); i-- > 0;) {
    if (!isWanted((*list_)[i])) continue;
    auto list = std::make_shared<List>(*list_);
    list->erase(list->begin() + static_cast<std::ptrdiff_t>(i));
    list_ = std::move(list);
    return;
  }
}

template <class Result, class... Args>
template <auto method, class Owner>
void SharedEvent<Result(Args...)>::Remove(const Owner* owner) {
  const void* identity = &detail::MethodIdentity<method>();
  RemoveLast([&](const Handler& handler) { return handler.owner_ == owner && handler.method_ == identity; });
}

template <class Result, class... Args>
void SharedEvent<Result(Args...)>::Remove(std::uint64_t number) {
  RemoveLast([&](const Handler& handler) { return handler.number_ == number; });
}

template <class Result, class... Args>
void SharedEvent<Result(Args...)>::RemoveAll() {
  auto removed = std::make_shared<const List>();
  const std::lock_guard lock(mutex_);
  list_.swap(removed);
}

template <class Result, class... Args>
void SharedEvent<Result(Args...)>::Raise(Args... args) const {
  const auto list = Snapshot();
  for (const Handler& handler : *list) {
    try {
      handler(args...);
    } catch (...) {
      LogException(name_ + " subscriber " + handler.Name());
    }
  }
}

template <class Result, class... Args>
template <class Report>
void SharedEvent<Result(Args...)>::RaiseReporting(Report report, Args... args) const {
  const auto list = Snapshot();
  for (const Handler& handler : *list) {
    try {
      handler(args...);
    } catch (...) {
      report(std::current_exception());
    }
  }
}

template <class Result, class... Args>
void SharedEvent<Result(Args...)>::RaiseThrough(Args... args) const {
  const auto list = Snapshot();
  for (const Handler& handler : *list) handler(args...);
}

}  // namespace base
