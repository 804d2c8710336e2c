// The server accepts each refresh token once, and only the session leads to the player's account. The player keeps it
// whatever happens on the phone, in any order. Only an answer that never arrives could lose it.
#include <gtest/gtest.h>

#include <random>

#include "server/accounts/IAccountClient.h"
#include "tests/server/support/TestDevice.h"

using namespace server;

namespace {
constexpr auto refresh = "nakama.api.Nakama/SessionRefresh";

struct Player : TestDevice {
  explicit Player(unsigned seed) : random(seed) {
    accounts.takesRefreshTokensOnce = true;
    accounts.sessionSeconds = 1200;
    Initialize();
    SignIn();
    Rest();
    user = handler->UserId();
  }
  int OneOf(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }

  void SignIn() {
    const auto session = std::make_shared<const Session>(accounts.SignIn("another device"));
    tasks.push_back(handler->ProcessAuthenticationResult(session, false));
  }
  void SetFault() {
    constexpr const char* others[] = {"nakama.api.Nakama/Echo", "nakama.api.Nakama/AuthenticateDevice",
                                      "nakama.api.Nakama/OnSessionInit", "nakama.api.AccountService/GetAccount"};
    const double pause = OneOf(4) ? OneOf(300) / 100.0 : OneOf(90);
    const Fault faults[] = {Fault::Slow(pause),
                            Fault::Refuse(StatusCode::Unavailable),
                            Fault::Refuse(StatusCode::Internal),
                            Fault::Cut(),
                            Fault::Late(pause),
                            Fault::Refuse(StatusCode::Unauthenticated)};
    if (OneOf(2)) {
      standIn->Next(refresh, faults[OneOf(3)], 1 + OneOf(2));
    } else {
      standIn->Next(others[OneOf(4)], faults[OneOf(6)], 1 + OneOf(2));
    }
  }
  void Kill() {
    keychain->isFull = false;
    if (wasFull) time.Pass(120);
    wasFull = false;
    do time.Pass(0.01);
    while (standIn->IsAnswering(refresh));
    Launch();
  }
  void Act() {
    switch (OneOf(15)) {
      case 0:
      case 1:
        return Kill();
      case 2:
      case 3:
        return standIn->Reject(handler->AuthToken());
      case 4:
      case 5:
        return time.Pass(OneOf(300) / 100.0);
      case 6:
        return time.Pass(OneOf(4000));
      case 7:
        return base::Date::Pretend(base::Date::UtcNow().AddSeconds(OneOf(8000) - 4000));
      case 8:
        keychain->isFull = OneOf(2) == 0;
        wasFull |= keychain->isFull;
        return;
      case 9:
        return network->Set(OneOf(2) ? sdk::NetworkState::Connected : sdk::NetworkState::Disconnected);
      case 10:
        handler->Logout();
        return SignIn();
      case 11:
        if (const auto client = server->TryGetClient<IAccountClient>(); client->IsReady()) {
          tasks.push_back(client->GetAccountAsync());
        }
        return;
      case 12:
        tasks.push_back(handler->EnsureFreshSessionAsync());
        return;
      case 13:
        tasks.push_back(handler->StartAuthentificationForDevice());
        return;
      default:
        tasks.push_back(handler->InitializeAsync());
    }
  }
  void Rest() {
    for (const auto& task : std::exchange(tasks, {})) time.WaitFor(task);
  }

  std::mt19937 random;
  std::string user;
  std::vector<base::AnySharedTask> tasks;
  bool wasFull = false;
};
}  // namespace

// REFRESH_SEED=12 runs only that game and prints its log; REFRESH_GAMES=1000 runs so many from there.
TEST(RandomRefresh, NeverLosesTheAccount) {
  const auto number = [](const char* name, unsigned otherwise) {
    const char* text = std::getenv(name);
    return text ? static_cast<unsigned>(std::atoi(text)) : otherwise;
  };
  const unsigned first = number("REFRESH_SEED", 1),
                 games = number("REFRESH_GAMES", std::getenv("REFRESH_SEED") ? 1 : 20);
  for (unsigned seed = first; seed < first + games; ++seed) {
    Player player(seed);
    std::string now = player.user;
    for (int i = 0; i < 60 && (now.empty() || now == player.user); ++i) {
      player.SetFault();
      for (int actions = player.OneOf(5); actions >= 0; --actions) player.Act();
      if (player.OneOf(2)) player.Rest();
      now = player.handler->UserId();
    }
    player.Rest();
    player.network->Set(sdk::NetworkState::Connected);
    player.standIn->CalmDown();
    player.Kill();
    EXPECT_TRUE(player.Initialize().IsSuccess()) << "seed " << seed;
    EXPECT_EQ(player.handler->UserId(), player.user) << "seed " << seed;
    if (games == 1 && HasFailure()) std::fputs(player.log.text.c_str(), stderr);
  }
}
