/*
 * Tests two static helpers: a register of event names and a bus that passes signals to subscribers
 * by their type. Handlers write into a text or a number of the test, which shows who was called
 * and in which order. Both helpers keep their state between calls, so handlers that refer to local
 * variables must not be called after their test.
 */
#include "base/Errors.h"
#include "spare/common/EventManager.h"
#include "spare/common/SignalBus.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

TEST(Events, IgnoreTheCaseOfTheirNames) {
  const LogCapture log;
  EventManager::AddEvent("Summer");
  // Adding the name again in another case changes nothing but logs a warning, so one removal is
  // enough below.
  EventManager::AddEvent("summer");
  EXPECT_TRUE(EventManager::HasEvent("SUMMER"));
  EventManager::RemoveEvent("SUMMER");
  EXPECT_FALSE(EventManager::HasEvent("Summer"));
  EXPECT_EQ(log.text, "Warning: [EventManager.AddEvent] event summer was already added\n");
}

TEST(Signals, ReachSubscribersOfTheirType) {
  struct Won {
    int league;
  };
  int sum = 0;
  const Subscription first = SignalBus::Subscribe<Won>([&](const Won& won) { sum += won.league; });
  SignalBus::Fire(Won{3});
  // An int is a signal of another type and must not reach the subscriber. If the last signal still
  // did, the sum would be 7.
  SignalBus::Fire(7);
  SignalBus::Unsubscribe<Won>(first);
  SignalBus::Fire(Won{4});
  EXPECT_EQ(sum, 3);
}

// Holds a reference, so that handlers can write into the text of whoever fires the signal.
struct Rang {
  std::string& heard;
};
void HearRinging(const Rang& bell) { bell.heard += "f"; }
struct Listener : Referable {
  std::string name;
  explicit Listener(std::string called) : name(std::move(called)) {}
  void Hear(const Rang& bell) { bell.heard += name; }
};

TEST(Signals, UnsubscribeRemovesAllEqualSubscriptions) {
  Listener a("a"), b("b");
  // Subscribing twice calls a handler twice, in the order of subscription. Unsubscribing then
  // removes both entries at once, and a method counts as equal only for the same listener, so b
  // stays.
  for (int i = 0; i < 2; ++i) {
    SignalBus::Subscribe<Rang>(&a, &Listener::Hear);
    SignalBus::Subscribe<Rang>(&HearRinging);
    SignalBus::Subscribe<Rang>(&b, &Listener::Hear);
  }
  std::string heard;
  SignalBus::Fire(Rang{heard});
  EXPECT_EQ(heard, "afbafb");
  SignalBus::Unsubscribe<Rang>(&a, &Listener::Hear);
  SignalBus::Unsubscribe<Rang>(&HearRinging);
  heard.clear();
  SignalBus::Fire(Rang{heard});
  EXPECT_EQ(heard, "bb");
}

TEST(Signals, RefuseAMissingCallback) {
  struct Left {};
  int heard = 0;
  EXPECT_THROW(SignalBus::Subscribe<Left>(std::function<void(const Left&)>()), ArgumentNullError);
  // The pointer needs its type, since a plain nullptr would not tell which class the method
  // belongs to.
  Listener* const nobody = nullptr;
  EXPECT_THROW(SignalBus::Subscribe<Rang>(nobody, &Listener::Hear), ArgumentNullError)
      << "a null listener must be refused, since it would never be called";
  SignalBus::Subscribe<Left>([&](const Left&) { ++heard; });
  SignalBus::Fire(Left());
  EXPECT_EQ(heard, 1) << "a refused callback must not disturb others";
}

}  // namespace
}  // namespace game
