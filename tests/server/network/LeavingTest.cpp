// A player leaves the account while the connection breaks: at each call in turn, before or after the server has
// executed it. The player never loses a wanted account, is told the truth, and can continue to play.
#include <gtest/gtest.h>

#include "tests/server/support/TestPhone.h"

using namespace server;

namespace {
struct Leaving : TestPhone {
  Leaving() {
    Finish(handler->InitializeAsync());
    user = handler->UserId();
    const auto client = server->GetClient<IAccountClient>();
    Finish(client->LinkGoogleAsync("anna"));
  }
  // Returns whether there was such a call. If the player has left the account, play continues with a new one.
  bool Goes(const std::function<void()>& leave, int call, const Fault& fault) {
    const std::size_t before = standIn->WasAsked().size();
    standIn->At(call, fault);
    leave();
    const bool hadCall = standIn->WasAsked().size() >= before + static_cast<std::size_t>(call);
    standIn->CalmDown();
    const bool hasLeft = !handler->IsAuthenticated();
    EXPECT_TRUE(Finish(handler->InitializeAsync()).IsSuccess());
    EXPECT_EQ(handler->UserId() != user, hasLeft);
    return hadCall;
  }
  std::string user;
};

const Fault faults[] = {Fault::Cut(), Fault::Refuse(StatusCode::Unavailable), Fault::Twice()};

TEST(BrokenConnection, NoAccountIsLostAtASignOut) {
  const base::LogCapture log;
  for (const Fault& fault : faults) {
    bool hadCall = true;
    for (int call = 1; hadCall; ++call) {
      SCOPED_TRACE(testing::Message() << "call " << call << ", fault " << static_cast<int>(fault.kind));
      Leaving phone;
      const auto leave = [&] {
        const auto first = phone.api->TryLogoutAsync({.ResetDeviceIdentity = true}, {});
        const auto second = phone.api->TryLogoutAsync({.ResetDeviceIdentity = true}, {});
        const bool isFirstOut = phone.Finish(first).IsLoggedOut(), isSecondOut = phone.Finish(second).IsLoggedOut();
        EXPECT_EQ(isFirstOut || isSecondOut, !phone.api->IsUserAuthenticated());
      };
      hadCall = phone.Goes(leave, call, fault);
      EXPECT_TRUE(phone.accounts.Has(phone.user));
      const auto google = phone.handler->GetAuthenticator(NakamaLoginType::GoogleSignIn);
      const auto back = google->AuthenticateAsync(phone.server->GetClient<INakamaApiClient>(), {.Token = "anna"});
      EXPECT_EQ(phone.Finish(back)->UserId, phone.user);
    }
  }
}

TEST(BrokenConnection, TheResultOfADeletionIsTrue) {
  const base::LogCapture log;
  for (const Fault& fault : faults) {
    bool hadCall = true;
    for (int call = 1; hadCall; ++call) {
      SCOPED_TRACE(testing::Message() << "call " << call << ", fault " << static_cast<int>(fault.kind));
      Leaving phone;
      const auto leave = [&] {
        const auto result = phone.Finish(phone.api->DeleteAccountAndSignOutAsync(phone.user, {}));
        const bool hasFailed = result.Status == DeleteAccountAndSignOutStatus::Failed;
        EXPECT_EQ(phone.accounts.Has(phone.user), hasFailed);
        EXPECT_EQ(phone.api->IsUserAuthenticated(), hasFailed);
      };
      hadCall = phone.Goes(leave, call, fault);
    }
  }
}
}  // namespace
