#pragma once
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
    return Listeners<Signal>().Add(subscriber...);
  }
  template <class Signal, class... Subscriber>
  static void Unsubscribe(Subscriber... subscriber) {
    Listeners<Signal>().Remove(subscriber...);
  }
  // What a subscriber throws ends the firing and reaches the caller.
  template <class Signal>
  static void Fire(const Signal& signal) {
    Listeners<Signal>().RaiseThrough(signal);
  }

 private:
  template <class Signal>
  static base::Event<const Signal&>& Listeners() {
    static base::Event<const Signal&> listeners;
    return listeners;
  }
};

}  // namespace game
