#pragma once
#include <functional>
#include <optional>

#include "server/core/session/PlatformAccount.h"

// The game's decision when another person has signed in on the platform. Without a call of Decide no resolver is
// registered.
class TestPlatformChange {
 public:
  ~TestPlatformChange() { server::PlatformAccountChangeResolverRegistry::Clear(); }
  void Decide(std::optional<server::PlatformAccountChangeDecision> decision) {  // empty: the resolver never answers
    server::PlatformAccountChangeResolverRegistry::Register(std::make_shared<Resolver>(*this, decision));
  }
  std::function<void()> meanwhile;
  int asked = 0;
  bool wasCancelled = false;

 private:
  struct Resolver : server::IPlatformAccountChangeResolver {
    using Decision = server::PlatformAccountChangeDecision;
    Resolver(TestPlatformChange& owner, std::optional<Decision> what) : test(owner), decision(what) {}
    base::SharedTask<Decision> ResolveAsync(server::PlatformAccountCheck, base::CancellationToken token) override {
      ++test.asked;
      if (test.meanwhile) test.meanwhile();
      const auto broken = token.OnCancelled([] { throw base::InvalidOperation("broken"); });
      const auto waiting = co_await base::Settled(base::Delay(decision ? 0 : -1, token));
      test.wasCancelled = waiting.WasCancelled();
      co_return decision.value();
    }
    TestPlatformChange& test;
    const std::optional<Decision> decision;
  };
};
