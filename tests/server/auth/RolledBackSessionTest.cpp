// An older build was installed for a while and has signed in to another account.
#include <gtest/gtest.h>

#include "engine/platform/Preferences.h"
#include "server/auth/INakamaApiClient.h"
#include "server/auth/NakamaAuthProviderManager.h"
#include "tests/server/support/TestDevice.h"

using namespace server;

namespace {
struct RolledBackSession : testing::Test, TestDevice {
  RolledBackSession() {
    identity->formerId = "former";
    engine::Preferences::Set("nakama.sticky_id.migrated_to", "device");
    Initialize();
    player = handler->UserId();
    const auto preferring = std::dynamic_pointer_cast<IPreferredIdDeviceAuthClient>(Api());
    mint = time.Finish(preferring->AuthenticateDeviceWithPreferredIdAsync("former", "", "mint"));
    Store(*mint);
  }
  void Store(const Session& session) {
    keychain->SetString("nakama.token", session.Token);
    keychain->SetString("nakama.refresh_token", session.RefreshToken);
  }
  std::shared_ptr<INakamaApiClient> Api() const { return server->GetClient<INakamaApiClient>(); }
  void MakeItThePlayersOwn() {
    handler->ReplaceSession(mint);
    const auto signIn = handler->GetAuthenticator(NakamaLoginType::GoogleSignIn);
    EXPECT_EQ(time.Finish(signIn->LinkAsync(server->GetClient<IAccountClient>(), {.Token = "anna"})),
              LinkResult::Success);
    keychain->SetString("nakama.session_owner", player);
    keychain->SetString("nakama.session_owner_next", player);
  }
  // Recovers the stored session before the first sign-in.
  std::string UserOfFreshSessionInNextLaunch() {
    Launch();
    time.Finish(server->InitializeAsync({.host = "memory", .serverKey = "key"}));
    return time.Finish(handler->EnsureFreshSessionAsync())->UserId;
  }
  std::string UserOfNextLaunch() {
    Launch();
    Initialize();
    return handler->UserId();
  }
  std::string player;
  SessionRef mint;
};

TEST_F(RolledBackSession, IsReplacedByThePlayersOwnSession) {
  struct Told : NakamaKelEventTracker {
    void TrackRolledBackSessionDiscarded(NakamaLoginType, const std::string& from, const std::string& to) override {
      all.push_back(from + " to " + to);
    }
    std::vector<std::string> all;
  };
  const auto told = std::make_shared<Told>();
  trackers->Register(told);
  EXPECT_EQ(UserOfNextLaunch(), player);
  EXPECT_EQ(told->all, std::vector{"mint to " + player});
  EXPECT_EQ(known.back(), player + " again");
  EXPECT_EQ(UserOfNextLaunch(), player);
  EXPECT_EQ(keychain->GetString("nakama.rolled_back_from"), "");
}

TEST_F(RolledBackSession, IsReplacedEvenAfterARecoveryBeforeTheFirstSignIn) {
  EXPECT_EQ(UserOfFreshSessionInNextLaunch(), "mint");
  standIn->Next("nakama.api.AccountService/GetAccount", Fault::Slow(10));
  const auto signingIn = handler->InitializeAsync();
  time.Pass(3);
  EXPECT_EQ(time.Finish(handler->EnsureFreshSessionAsync())->UserId, "mint");  // again, during the check
  EXPECT_EQ(time.Finish(signingIn).UserId, player);
}

TEST_F(RolledBackSession, IsKeptForOneLaunchIfTheAccountCannotBeChecked) {
  standIn->Next("nakama.api.AccountService/GetAccount", Fault::Slow(100));
  EXPECT_EQ(UserOfNextLaunch(), "mint");
  standIn->Next("nakama.api.AccountService/GetAccount", Fault::Refuse(StatusCode::Internal, ""));
  EXPECT_EQ(UserOfNextLaunch(), "mint");
  EXPECT_TRUE(log.Has("its account could not be read (RpcError: RpcError 13). Keeping it for this launch"));
  network->Set(sdk::NetworkState::Disconnected);
  EXPECT_EQ(UserOfNextLaunch(), "mint");
  network->Set(sdk::NetworkState::Connected);
  for (std::string* id : {&identity->deviceId, &identity->formerId}) {
    const std::string known = std::exchange(*id, "");
    EXPECT_EQ(UserOfNextLaunch(), "mint");
    *id = known;
  }
  EXPECT_EQ(UserOfNextLaunch(), player);
}

TEST_F(RolledBackSession, IsKeptIfThePlayerHasLinkedThisDeviceToIt) {
  MakeItThePlayersOwn();
  EXPECT_EQ(UserOfNextLaunch(), "mint");
  EXPECT_EQ(keychain->GetString("nakama.session_owner"), "mint");
}

TEST_F(RolledBackSession, IsKeptEvenAfterARecoveryBeforeTheFirstSignIn) {
  MakeItThePlayersOwn();
  EXPECT_EQ(UserOfFreshSessionInNextLaunch(), "mint");
  EXPECT_EQ(Initialize().UserId, "mint");
  time.Finish(handler->EnsureFreshSessionAsync());
  EXPECT_EQ(keychain->GetString("nakama.session_owner"), "mint");
}

TEST_F(RolledBackSession, AnExpiredSessionIsRememberedUntilThePlayerIsSignedInAgain) {
  time.Pass(2 * 3600);
  accounts.ForgetRefreshTokens();
  standIn->Next("nakama.api.Nakama/AuthenticateDevice", Fault::Refuse(StatusCode::Unavailable), 3);
  EXPECT_EQ(UserOfNextLaunch(), "");
  EXPECT_EQ(keychain->GetString("nakama.rolled_back_from"), "mint");
  EXPECT_EQ(UserOfNextLaunch(), player);
  EXPECT_EQ(known.back(), player + " again");
}

TEST_F(RolledBackSession, IsReplacedEvenIfThePlayersOwnSessionHadEnded) {
  constexpr auto signIn = "nakama.api.Nakama/AuthenticateDevice";
  EXPECT_EQ(UserOfNextLaunch(), player);
  time.Pass(2 * 3600);
  accounts.ForgetRefreshTokens();
  standIn->Next(signIn, Fault::Refuse(StatusCode::Unavailable), 3);
  EXPECT_EQ(UserOfNextLaunch(), "");
  Store(accounts.SignIn("former"));
  EXPECT_EQ(UserOfNextLaunch(), player);

  accounts.ForgetRefreshTokens();
  standIn->Next(signIn, Fault::Refuse(StatusCode::Unavailable));
  EXPECT_EQ(time.Finish(handler->EnsureFreshSessionAsync()), nullptr);
  EXPECT_EQ(keychain->GetString("nakama.token"), "");
  Store(accounts.SignIn("former"));
  EXPECT_EQ(UserOfNextLaunch(), player);
}
}  // namespace
