#pragma once
#include <any>
#include <functional>
#include <vector>

#include "base/Errors.h"
#include "base/Event.h"

namespace game {

// Sends signals to all their subscribers. Signals are plain structs. The sender does not know the subscribers.
//
//   SignalBus::Subscribe<LeagueWon>(this, &Podium::ShowLeague);
//   SignalBus::Fire(LeagueWon{.league = 3});
class SignalBus {
 public:
  template <class Signal>
  using SignalDelegate = std::function<void(const Signal&)>;

  // Subscribes a method of an object. The subscription ends when the object is destroyed.
  template <class Signal, class Target, class Method>
  static base::Subscription Subscribe(Target* target, Method method) {
    base::Given(target, "target");
    return Listeners<Signal>().Remember(target, method, Listeners<Signal>().event.Add(target, method));
  }
  // Subscribes a function that belongs to no object.
  template <class Signal, class Function>
  static base::Subscription Subscribe(Function function) {
    SignalDelegate<Signal> call = base::Given(SignalDelegate<Signal>(function), "callback");
    return Listeners<Signal>().Remember(nullptr, function, Listeners<Signal>().event.Add(std::move(call)));
  }

  // Remove all subscriptions of this method of this object, or of this function. To remove a lambda, pass its
  // Subscription.
  template <class Signal, class Target, class Method>
  static void Unsubscribe(Target* target, Method method) {
    Listeners<Signal>().Forget([&](const Subscriber& one) { return one.target == target && one.Calls(method); });
  }
  template <class Signal, class Function>
  static void Unsubscribe(Function function) {
    Listeners<Signal>().Forget([&](const Subscriber& one) { return !one.hasTarget && one.Calls(function); });
  }
  template <class Signal>
  static void Unsubscribe(base::Subscription subscription) {
    Listeners<Signal>().Forget([&](const Subscriber& one) { return one.subscription.number == subscription.number; });
  }

  // Calls all subscribers. If a subscriber throws, the next ones are not called, and the exception reaches the caller.
  template <class Signal>
  static void Fire(const Signal& signal) {
    Listeners<Signal>().event.RaiseThrough(signal);
  }

 private:
  struct Subscriber {
    base::Ref<base::Referable> target;  // null for a function
    std::any methodInfo;
    base::Subscription subscription;
    bool hasTarget = false;

    template <class Function>
    bool Calls(Function function) const {
      const Function* own = std::any_cast<Function>(&methodInfo);
      return own && *own == function;
    }
  };
  template <class Signal>
  struct List {
    base::Event<const Signal&> event;
    std::vector<Subscriber> subscribers;

    base::Subscription Remember(base::Ref<base::Referable> target, std::any method, base::Subscription subscription) {
      std::erase_if(subscribers, [](const Subscriber& one) { return one.hasTarget && !one.target; });
      subscribers.push_back({target, std::move(method), subscription, static_cast<bool>(target)});
      return subscription;
    }
    template <class Test>
    void Forget(Test isMeant) {
      std::erase_if(subscribers, [&](const Subscriber& one) {
        if (!isMeant(one)) return false;
        event.Remove(one.subscription);
        return true;
      });
    }
  };
  template <class Signal>
  static List<Signal>& Listeners() {
    static List<Signal> listeners;
    return listeners;
  }
};

}  // namespace game
