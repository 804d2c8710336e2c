// If no name server answers, the system looks up a name for many seconds. Nothing else may wait for that.
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>

#include <latch>

#include "sdk/core/Http.h"
#include "tests/sdk/LocalServer.h"

static constexpr std::string_view silentName = "silent.invalid";
static std::latch lookUpMayEnd(1);

// Replaces the system's function, also for libraries.
extern "C" int getaddrinfo(const char* __restrict name, const char* __restrict service,
                           const addrinfo* __restrict hints, addrinfo** __restrict found) {
  static const auto ofTheSystem = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  if (!name || name != silentName) return ofTheSystem(name, service, hints, found);
  lookUpMayEnd.wait();
  return EAI_AGAIN;
}

TEST(SilentNameServer, DelaysNeitherTimeoutsNorOtherRequests) {
  const LocalServer server([](const LocalServer::Request&) { return LocalServer::Answer{200, "here"}; });
  const auto silent = sdk::Http::Send({.url = "http://" + std::string(silentName), .timeoutSeconds = 0.1});
  const bool hasEnded = silent.WaitHere(5);
  const auto other = sdk::Http::Send({.url = server.Url()});
  const bool isAnswered = other.WaitHere(5);
  lookUpMayEnd.count_down();
  EXPECT_TRUE(hasEnded && silent.HasFailed());
  EXPECT_TRUE(isAnswered && other.HasSucceeded());
}
