#pragma once
#include <memory>
#include <utility>

namespace base {
namespace detail {

// The values set on this thread, innermost first.
struct FlowValues {
  const void* owner;
  std::shared_ptr<const void> value;
  std::shared_ptr<const FlowValues> outer;
};
using Flow = std::shared_ptr<const FlowValues>;
Flow& CurrentFlow();

// Makes the values of `flow` current on this thread for the lifetime of the scope.
class FlowScope {
 public:
  explicit FlowScope(Flow flow) : before_(std::exchange(CurrentFlow(), std::move(flow))) {}
  ~FlowScope() { CurrentFlow() = std::move(before_); }
  FlowScope(const FlowScope&) = delete;
  FlowScope& operator=(const FlowScope&) = delete;

 private:
  Flow before_;
};
}  // namespace detail

// Keep the result while starting background work: that work sees no value of any FlowLocal.
[[nodiscard]] inline detail::FlowScope OutsideAllFlows() { return detail::FlowScope(nullptr); }

// A value that belongs to a chain of work, not to a thread. Work that is started while the value is set sees the value
// until the work ends, on any thread. Use it as a static, or as a member that outlives the work.
//
//   static FlowLocal<std::string> handlerUser;
//   const auto scope = handlerUser.Set("7");     // until the scope ends, also across co_await in a SharedTask
//   co_await handler(user);                      // handlerUser.Get() is "7" in there
template <class T>
class FlowLocal {
 public:
  FlowLocal() = default;
  FlowLocal(const FlowLocal&) = delete;
  FlowLocal& operator=(const FlowLocal&) = delete;

  T Get() const {  // T() when nothing is set
    for (const detail::FlowValues* at = detail::CurrentFlow().get(); at; at = at->outer.get()) {
      if (at->owner == this) return *static_cast<const T*>(at->value.get());
    }
    return T();
  }

  [[nodiscard]] detail::FlowScope Set(T value) const {
    return detail::FlowScope(std::make_shared<const detail::FlowValues>(
        detail::FlowValues{this, std::make_shared<const T>(std::move(value)), detail::CurrentFlow()}));
  }
};

}  // namespace base
