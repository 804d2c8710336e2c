#pragma once
#include <utility>
#include <vector>

#include "base/Event.h"

namespace game {

// Signals are plain structs. Who fires one does not know who listens.
//
//   SignalBus::Subscribe<LeagueWon>(this, &Podium::ShowLeague);
//   SignalBus::Fire(LeagueWon{.league = 3});
class SignalBus {
 public:
  template <class Signal, class... Subscriber>
  static base::Subscription Subscribe(Subscriber... subscriber) {
    ++Listeners<Signal>().added;
    return Listeners<Signal>().event.Add(subscriber...);
  }
  // All subscriptions of this owner with this method.
  template <class Signal, class... Subscriber>
  static void Unsubscribe(Subscriber... subscriber) {
    for (int i = Listeners<Signal>().added; i > 0; --i) Listeners<Signal>().event.Remove(subscriber...);
  }
  // The same for functions that belong to no object.
  template <class Signal>
  static void Subscribe(void (*function)(const Signal&)) {
    List<Signal>& listeners = Listeners<Signal>();
    listeners.functions.emplace_back(function, listeners.event.Add(function));
  }
  template <class Signal>
  static void Unsubscribe(void (*function)(const Signal&)) {
    List<Signal>& listeners = Listeners<Signal>();
    std::erase_if(listeners.functions, [&](const auto& there) {
      if (there.first != function) return false;
      listeners.event.Remove(there.second);
      return true;
    });
  }
  // What a subscriber throws ends the firing and reaches the caller.
  template <class Signal>
  static void Fire(const Signal& signal) {
    Listeners<Signal>().event.RaiseThrough(signal);
  }

 private:
  template <class Signal>
  struct List {
    base::Event<const Signal&> event;
    int added = 0;  // so far; no more can be there
    std::vector<std::pair<void (*)(const Signal&), base::Subscription>> functions;
  };
  template <class Signal>
  static List<Signal>& Listeners() {
    static List<Signal> listeners;
    return listeners;
  }
};

}  // namespace game
