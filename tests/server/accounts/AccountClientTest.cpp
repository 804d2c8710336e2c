#include <gtest/gtest.h>

#include "base/Errors.h"
#include "base/Log.h"
#include "server/accounts/AccountService.h"
#include "server/accounts/GrpcAccountClient.h"
#include "server/accounts/ShownAccount.h"
#include "server/core/calls/RpcStatus.h"
#include "server/wire/accounts.pb.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/StandInAccounts.h"
#include "tests/server/support/TestClient.h"

using namespace server;

namespace {

// The two calls fail in different ways. Empty arguments are the caller's mistake and are reported
// only through the task, while a missing server is also written to the log.
TEST(AccountClient, FailedCallsEndTheirTaskAndAreLogged) {
  const base::LogCapture log;
  GrpcAccountClient client;
  const auto linking = client.LinkEmailAsync("", "", {});
  EXPECT_EQ(base::MessageOf(linking.Failure()), "Email cannot be null or empty");
  const auto reading = client.GetAccountAsync({}, {});  // there is no server
  EXPECT_TRUE(HasStatus(reading.Failure(), StatusCode::Unavailable));
  EXPECT_TRUE(log.Has("GetAccountAsync failed"));
  EXPECT_FALSE(log.Has("LinkEmailAsync"));
}

TEST(AccountClient, DatesOfTheServerAreInUtc) {
  FakeTime time;
  TestClient game;
  game.standIn->On<google::protobuf::Empty, nakama::api::Account>(
      "nakama.api.AccountService/GetAccount", [](const auto&, auto&) {
        nakama::api::Account account;
        account.mutable_user()->mutable_create_time()->set_seconds(1'700'000'000);
        // The largest fraction that a second can have. The expected text has seven decimals, so
        // 999'999'999 ns becomes .9999999 by cutting off; rounding would move the time on to
        // 22:13:21.
        account.mutable_user()->mutable_create_time()->set_nanos(999'999'999);
        return account;
      });
  game.server->RegisterClient<IAccountClient>(std::make_shared<GrpcAccountClient>());
  game.Connect();
  time.Finish(game.player->SignIn("7"));
  const Account account = time.Finish(game.server->GetClient<IAccountClient>()->GetAccountAsync());
  EXPECT_EQ(account.User->CreateTime.In(), base::Date::Zone::Utc);
  EXPECT_EQ(account.User->CreateTime.ToIso(), "2023-11-14T22:13:20.9999999Z");
  // The handler sets no update time and no disable time. The first must come out as a default date
  // and the second as no value, not as a moment in 1970.
  EXPECT_EQ(account.User->UpdateTime, base::Date());
  EXPECT_FALSE(account.DisableTime);
}

// Otherwise a device on which the player signs in with Apple would take the same account for another person's.
TEST(AccountService, AnAccountWithTwoLoginsIsKnownByEither) {
  FakeTime time;
  TestClient game;
  game.standIn->On<google::protobuf::Empty, nakama::api::Account>("nakama.api.AccountService/GetAccount",
                                                                  [](const auto&, auto&) {
                                                                    nakama::api::Account account;
                                                                    account.mutable_user()->set_google_id("g");
                                                                    account.mutable_user()->set_apple_id("a");
                                                                    return account;
                                                                  });
  game.server->RegisterClient<IAccountClient>(std::make_shared<GrpcAccountClient>());
  game.Connect();
  time.Finish(game.player->SignIn("7"));
  AccountService account(game.server->GetClient<IAccountClient>());
  const std::string google = IAccountService::LoginOf("g"), apple = IAccountService::LoginOf("a");
  // A login that belongs to the account is given back as it was asked for, so Apple is confirmed
  // although the account has a Google id too.
  EXPECT_EQ(time.Finish(account.LoginAsync(apple, {})), apple);
  EXPECT_EQ(time.Finish(account.LoginAsync(google, {})), google);
  // If the login fits neither id, the account's own login is returned, and Google comes before
  // Apple. The caller sees from the difference that the account is not the expected one.
  EXPECT_EQ(time.Finish(account.LoginAsync("of somebody else", {})), google);
}

TEST(AccountClient, CallsCancelledByAShutdownAreNotLogged) {
  FakeTime time;
  TestClient game;
  game.standIn->On<google::protobuf::Empty, nakama::api::Account>(
      "nakama.api.AccountService/GetAccount", [](const auto&, auto&) { return nakama::api::Account(); });
  // Holds the answer back for 10, so the call made below is still open when the shutdown begins.
  game.standIn->Next("nakama.api.AccountService/GetAccount", Fault::Slow(10));
  game.server->RegisterClient<IAccountClient>(std::make_shared<GrpcAccountClient>());
  game.Connect();
  time.Finish(game.player->SignIn("7"));
  const auto reading = game.server->GetClient<IAccountClient>()->GetAccountAsync();
  // Starts after the sign-in and after the call, so only what the shutdown causes is examined.
  const base::LogCapture log;
  time.Finish(game.server->ShutdownAsync());
  EXPECT_TRUE(HasStatus(reading.Failure(), StatusCode::Cancelled));
  EXPECT_FALSE(log.Has("GetAccountAsync")) << log.text;
}

// The level of a log line depends on the method, the status and the token together.
// InvalidArgument is a warning for LinkGoogle but an error for LinkDevice, and Unauthenticated is
// a warning for a call without a token of its own but an error if one was passed.
TEST(AccountClient, ExpectedRefusalsAreNotLoggedAsErrors) {
  FakeTime time;
  TestClient game;
  const StandInAccounts accounts(game.standIn);
  const auto client = std::make_shared<GrpcAccountClient>();
  game.server->RegisterClient<IAccountClient>(client);
  game.Connect();
  time.Pass(0);
  const auto google = [&] { return client->LinkGoogleAsync("token", {}); };
  const auto device = [&] { return client->LinkDeviceAsync("device", {}); };
  const auto code = [&] { return client->LinkGoogleWithCodeAsync("code", {}); };
  const auto account = [&](std::optional<std::string> token) {
    // token is captured by value because the parameter is gone once account returns. The coroutine
    // reads its captures from the lambda object, not from its own frame, so that object must
    // outlive the call; the std::function in cases keeps it until the loop is over. The account
    // that was read is dropped, so that the type fits call.
    return [&, token]() -> base::FreeTask<> { co_await client->GetAccountAsync({}, token); };
  };
  const struct {
    const char* method;
    StatusCode status;
    std::function<base::SharedTask<>()> call;
    const char* line;  // null: nothing is logged
  } cases[] = {
      {"LinkGoogleWithCode", StatusCode::AlreadyExists, code,
       "Warning: NakamaLogger.Accounts: LinkGoogleWithCodeAsync returned AlreadyExists (expected for account-link "
       "conflicts; handled via the "
       "account-merge flow, not an error). Detail: refused"},
      {"LinkGoogle", StatusCode::InvalidArgument, google,
       "Warning: NakamaLogger.Accounts: LinkGoogleAsync failed (InvalidArgument); caller may fall back to an alternate "
       "Google token mode. "
       "Detail: refused"},
      {"LinkDevice", StatusCode::InvalidArgument, device, "Error: NakamaLogger.Accounts: LinkDeviceAsync failed"},
      {"LinkDevice", StatusCode::Unavailable, device,
       "Warning: NakamaLogger.Accounts: LinkDeviceAsync failed (transient network failure)"},
      {"LinkDevice", StatusCode::Cancelled, device, nullptr},
      {"GetAccount", StatusCode::Unauthenticated, account(std::nullopt),
       "Warning: NakamaLogger.Accounts: GetAccountAsync was called without an authenticated session; authenticate "
       "before calling it. Detail: "
       "refused"},
      {"GetAccount", StatusCode::Unauthenticated, account("another"),
       "Error: NakamaLogger.Accounts: GetAccountAsync failed"},
  };
  for (const auto& one : cases) {
    // A new capture for each case. With a shared one, the lines of earlier LinkDevice cases would
    // make the Cancelled case fail, since it expects none.
    const base::LogCapture log;
    game.standIn->Next(std::string("nakama.api.AccountService/") + one.method, Fault::Refuse(one.status));
    const auto call = one.call();
    // These calls are meant to fail, so the test waits for the settled call and examines the
    // failure afterwards.
    time.WaitFor(base::Settled(call));
    EXPECT_TRUE(HasStatus(call.Failure(), one.status)) << one.method;
    if (one.line) {
      EXPECT_TRUE(log.Has(one.line)) << one.line << " is not in " << log.text;
    } else {
      // "Async" occurs in every line expected above, so its absence rules out all of them.
      EXPECT_FALSE(log.Has("Async")) << log.text;
    }
  }
}

TEST(AccountCreatedAt, DatesUpTo1970AreUnknownInAnyTimeZone) {
  // In POSIX notation the sign is reversed: CET-1 is one hour ahead of UTC. Second 0 then reads
  // 01:00 on the local clock, so a comparison of local clock times would take it for a known date.
  // It must be unknown in both forms, as -1 is, while 1 is known.
  setenv("TZ", "CET-1", 1);
  tzset();
  for (const int seconds : {-1, 0, 1}) {
    const base::Date date = base::Date::FromUnixSeconds(seconds), local = date.ToLocal();
    EXPECT_EQ(AccountCreatedAt::ToNullable(date), seconds > 0 ? std::optional(date) : std::nullopt);
    EXPECT_EQ(AccountCreatedAt::ToNullable(local), seconds > 0 ? std::optional(local) : std::nullopt);
  }
  // The variable belongs to the process, so without this and the second tzset later tests would
  // run in CET.
  unsetenv("TZ");
  tzset();
}

}  // namespace
