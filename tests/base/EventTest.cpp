#include <gtest/gtest.h>

#include "base/Event.h"
#include "tests/base/Actor.h"

using namespace base;

namespace {

TEST(Event, CallsSubscribersInOrderAndForgetsDestroyedOwners) {
  Event<int> event;
  Actor first("first"), second("second");
  auto gone = std::make_unique<Actor>();
  std::string order;
  event.Add(&first, [&](int) { order += "a"; });
  event.Add(gone.get(), [&](int) { order += "x"; });
  event.Add(&first, &Actor::Fail);
  const Subscription last = event.Add([&](int) { order += "b"; });
  event.Add(&second, &Actor::Hear);
  gone.reset();
  {
    const LogCapture log;
    event.Raise(7);
    EXPECT_EQ(log.text, "Error: first: broken\n");
  }
  EXPECT_TRUE(order == "ab" && second.heard == "7");

  bool threw = false;
  try {
    event.RaiseThrough(8);
  } catch (const std::runtime_error&) {
    threw = true;
  }
  EXPECT_TRUE(threw && order == "aba" && second.heard == "7");

  event.Remove(&first, &Actor::Fail);
  event.Remove(&first, &Actor::Fail);
  event.Remove(last);
  event.RaiseThrough(9);
  EXPECT_TRUE(order == "abaa" && second.heard == "79");
}

TEST(Event, ARaiseStillCallsRemovedSubscribersButNotAddedOnes) {
  Event<> nested;
  std::string calls;
  Subscription later;
  nested.Add([&] {
    calls += "1";
    nested.Remove(later);
    nested.Add([&] { calls += "3"; });
  });
  later = nested.Add([&] { calls += "2"; });
  nested.Raise();
  EXPECT_EQ(calls, "12");
  nested.Raise();
  EXPECT_EQ(calls, "1213");
}

TEST(Event, ASubscriberMayDestroyTheEvent) {
  std::string calls;
  auto shortLived = std::make_unique<Event<>>();
  shortLived->Add([&] { shortLived.reset(); });
  shortLived->Add([&] { calls = "end"; });
  shortLived->Raise();
  EXPECT_EQ(calls, "end");
}

}  // namespace
