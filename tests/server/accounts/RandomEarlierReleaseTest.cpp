// After the update, calls fail at random. A player of an earlier release keeps the account until the sign-out, after
// which it does not return by itself.
#include <gtest/gtest.h>

#include <random>

#include "server/accounts/NakamaApiService.h"
#include "tests/server/support/RandomFault.h"
#include "tests/server/support/TestDevice.h"

using namespace server;

namespace {
// Plays one random game per seed on a simulated device and checks which account it ends up with.
// The constructor installs an account as an earlier release left it and keeps its id in `user`;
// each step then disturbs ids, network, keychain or server around an InitializeAsync. CalmDown
// ends the disturbances and launches again before the final checks. The choices come from
// `random`, so a seed repeats its game only while the draws keep their number and order.
struct Player : TestDevice {
  explicit Player(unsigned seed) : random(seed) {
    accounts.version = OneOf(2) ? "v1.4100.0" : "v1.3999.9";
    accounts.takesRefreshTokensOnce = OneOf(2) == 0;
    user = ComeFromEarlierRelease(OneOf(2) == 0);
    today = identity->deviceId;
  }
  int OneOf(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }

  void TellIds(bool today_, bool former, bool isStoreReady = true) {
    identity->deviceId = today_ ? today : "";
    identity->formerId = former ? "former" : "";
    identity->isStickyIdReady = isStoreReady;
  }
  void TellSomeIds() {
    // Of the ten draws, 0 tells neither id, 1 only the former one, 2 both from a store that is not
    // ready, and 3 to 9 both from a ready one.
    const int what = OneOf(10);
    TellIds(what > 1, what > 0, what != 2);
  }

  void Act() {
    TellSomeIds();
    if (OneOf(2)) SetRandomFault(*standIn, random, 3);
    keychain->isFull = OneOf(6) == 0;
    const int what = OneOf(8);
    if (what < 3) Launch();
    if (what == 3) standIn->Reject(handler->AuthToken());
    if (what == 4) accounts.ForgetRefreshTokens();
    if (what == 5) tasks.push_back(handler->EnsureFreshSessionAsync());
    if (what == 6) time.Pass(OneOf(5000));
    if (what == 7) network->Set(OneOf(2) ? sdk::NetworkState::Connected : sdk::NetworkState::Disconnected);
    // Rest() waits for the tasks before this goes out of scope, so a cancellation set for later
    // still finds its source alive while they run.
    const base::CancellationSource stop;
    if (OneOf(4) == 0) stop.CancelAfter(OneOf(3000));
    tasks.push_back(handler->InitializeAsync(stop.Token()));
    time.Pass(OneOf(3));
    if (OneOf(3) == 0) TellIds(true, true);
    Rest();
  }
  void SignOut() {
    TellSomeIds();
    if (OneOf(2)) SetRandomFault(*standIn, random, 3);
    const auto api = std::make_shared<NakamaApiService>(Needs());
    tasks.push_back(api->TryLogoutAsync({.ResetDeviceIdentity = true, .AllowOrphaningGuestAccount = true}, {}));
    time.Pass(OneOf(8));
    Rest();
    // The next TellIds gives this id, while the former id stays the same. Neither may bring the
    // account back.
    today = "another device";
  }
  void Rest() {
    for (const auto& task : std::exchange(tasks, {})) time.WaitFor(task);
  }
  void CalmDown() {
    TellIds(true, true);
    keychain->isFull = false;
    network->Set(sdk::NetworkState::Connected);
    standIn->CalmDown();
    time.Pass(200);
    Launch();
  }

  std::mt19937 random;
  std::string user, today;
  std::vector<base::AnySharedTask> tasks;
};
}  // namespace

// EARLIER_SEED=12 runs only that game; EARLIER_GAMES=1000 runs so many from there.
TEST(RandomEarlierRelease, KeepsTheAccountUntilTheSignOut) {
  const auto number = [](const char* name, unsigned otherwise) {
    const char* text = std::getenv(name);
    return text ? static_cast<unsigned>(std::atoi(text)) : otherwise;
  };
  const unsigned first = number("EARLIER_SEED", 1),
                 games = number("EARLIER_GAMES", std::getenv("EARLIER_SEED") ? 1 : 20);
  for (unsigned seed = first; seed < first + games; ++seed) {
    SCOPED_TRACE(seed);
    Player player(seed);
    for (int steps = player.OneOf(25); steps > 0; --steps) {
      player.Act();
      // An empty id is allowed, as the sign-in may have failed. A different one means that the
      // account was lost.
      const std::string now = player.handler->UserId();
      ASSERT_TRUE(now.empty() || now == player.user) << now << ", " << steps << " steps before the end";
    }
    const bool leaves = !player.handler->UserId().empty() && player.OneOf(2);
    if (leaves) player.SignOut();
    // The second launch shows that the outcome of the first one lasts.
    for (int launch = 0; launch < 2; ++launch) {
      player.CalmDown();
      EXPECT_TRUE(player.Initialize().IsSuccess());
      EXPECT_EQ(player.handler->UserId() == player.user, !leaves);
    }
  }
}
