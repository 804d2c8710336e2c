// Nobody signs out of an account to which he could not come back.
#include <gtest/gtest.h>

#include "server/accounts/AccountLoginMethods.h"
#include "server/accounts/NakamaApiService.h"
#include "tests/server/support/TestDevice.h"

using namespace server;

namespace {
constexpr auto getAccount = "nakama.api.AccountService/GetAccount";

struct Logout : testing::Test, TestDevice {
  Logout() {
    Initialize();
    user = handler->UserId();
  }
  LogoutStatus Try(LogoutOptions options = {}) { return time.Finish(api->TryLogoutAsync(options, {})).Status; }
  void LinkGoogle() { time.Finish(server->GetClient<IAccountClient>()->LinkGoogleAsync("anna")); }

  const std::shared_ptr<NakamaApiService> api = std::make_shared<NakamaApiService>(
      NakamaApiService::Needs{.handler = handler, .server = server, .identityService = identity, .settings = settings});
  std::string user;
};

TEST_F(Logout, AGuestIsRefusedUnlessHeInsists) {
  EXPECT_EQ(Try(), LogoutStatus::RefusedGuestOnly);
  EXPECT_EQ(handler->UserId(), user);
  EXPECT_EQ(Try({.AllowOrphaningGuestAccount = true}), LogoutStatus::LoggedOut);
  EXPECT_FALSE(api->IsUserAuthenticated());
  EXPECT_EQ(Try(), LogoutStatus::RefusedCannotVerify);
}

TEST_F(Logout, AFormerIdOfThisDeviceIsNoOtherWayIn) {
  time.Finish(server->GetClient<IAccountClient>()->LinkDeviceAsync("former"));
  identity->formerId = "former";
  EXPECT_EQ(Try(), LogoutStatus::RefusedGuestOnly);
  identity->formerId = "";
  EXPECT_EQ(Try(), LogoutStatus::LoggedOut);
}

TEST_F(Logout, ALinkedPlayerLeavesAndComesBack) {
  EXPECT_FALSE(time.Finish(api->IsLinkedAsync(NakamaLoginType::GoogleSignIn, {})));
  LinkGoogle();
  EXPECT_TRUE(time.Finish(api->IsLinkedAsync(NakamaLoginType::GoogleSignIn, {})));
  EXPECT_FALSE(time.Finish(api->IsLinkedAsync(NakamaLoginType::Apple, {})));
  EXPECT_EQ(Try(), LogoutStatus::LoggedOut);
  EXPECT_EQ(accounts.UserOf("device"), "");  // the next player of this device gets an account of his own
  Initialize();
  EXPECT_NE(handler->UserId(), user);
  const auto google = handler->Providers().GetAuthenticator(NakamaLoginType::GoogleSignIn);
  const auto back = google->AuthenticateAsync(server->GetClient<INakamaApiClient>(), {.Token = "anna"});
  EXPECT_EQ(time.Finish(back)->UserId, user);
}

TEST_F(Logout, WithoutAnAnswerThePlayerStays) {
  LinkGoogle();
  for (const Fault& fault : {Fault::Refuse(StatusCode::Unavailable), Fault::Cut(), Fault::Slow(60)}) {
    standIn->Next(getAccount, fault, 9);
    const double begun = base::Uptime();
    EXPECT_EQ(Try(), LogoutStatus::RefusedCannotVerify);
    EXPECT_LE(base::Uptime() - begun, 5.1);
    EXPECT_EQ(handler->UserId(), user);
    standIn->CalmDown();
  }
  EXPECT_EQ(Try(), LogoutStatus::LoggedOut);
}

TEST(AccountLoginMethodsTest, CountsTheWaysIn) {
  Account account;
  account.User = User();
  account.Devices = {{"A"}, {"B"}};
  EXPECT_EQ(AccountLoginMethods::ProviderCount(account), 0);
  account.Email = "anna@example.com";
  account.User->GoogleId = account.User->FacebookId = "anna";
  EXPECT_EQ(AccountLoginMethods::ProviderCount(account), 3);
  EXPECT_EQ(AccountLoginMethods::OtherDeviceCount(account, {"A"}), 1);
  EXPECT_EQ(AccountLoginMethods::OtherDeviceCount(account, {"A", "B"}), 0);
  EXPECT_EQ(AccountLoginMethods::OtherDeviceCount(account, {}), 1);
  EXPECT_EQ(AccountLoginMethods::OtherDeviceCount({}, {}), 0);
}
}  // namespace
