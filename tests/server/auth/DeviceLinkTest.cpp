// This device is linked to the account that the game knows.
#include <gtest/gtest.h>

#include "server/accounts/AnnouncedDeviceLink.h"
#include "server/accounts/GrpcAccountClient.h"
#include "tests/server/support/TestDevice.h"

using namespace server;

namespace {
constexpr auto link = "nakama.api.AccountService/LinkDevice";
constexpr auto getAccount = "nakama.api.AccountService/GetAccount";

struct DeviceLink : testing::Test, TestDevice {
  DeviceLink() {
    Initialize();
    account = *handler->TryGetAnnouncedAccount();
    identity->deviceId = "new device";
  }
  DeviceLinkOutcome Try() {
    const auto links = std::make_shared<AnnouncedDeviceLink>(
        AnnouncedDeviceLink::Needs{.accountClient = server->GetClient<IAccountClient>(),
                                   .identityService = identity,
                                   .settings = settings,
                                   .gate = handler});
    const DeviceLinkOutcome outcome = time.Finish(links->EnsureStarted(account));
    calls = standIn->WasAsked().size();
    time.Finish(links->EnsureStarted(account));
    isRetried = standIn->WasAsked().size() > calls;
    return outcome;
  }
  AnnouncedAccount account;
  std::size_t calls = 0;
  bool isRetried = false;
};

TEST_F(DeviceLink, IsMadeOnceAndVerified) {
  EXPECT_EQ(Try(), DeviceLinkOutcome::Linked);
  EXPECT_FALSE(isRetried);
  EXPECT_EQ(accounts.UserOf("new device"), account.UserId);
  EXPECT_EQ(Try(), DeviceLinkOutcome::AlreadyLinked);
  EXPECT_EQ(Asked(link), 1u);
}

TEST_F(DeviceLink, IsRepeatedOnlyAfterTemporaryFailures) {
  struct Case {
    const char* method;
    Fault fault;
    DeviceLinkOutcome outcome;
    bool isRetried;
    const char* text;
    int call = 0;
  };
  const Case cases[] = {
      {link, Fault::Refuse(StatusCode::AlreadyExists), DeviceLinkOutcome::OwnedByAnotherAccount, false,
       "belongs to another account"},
      {link, Fault::Refuse(StatusCode::PermissionDenied), DeviceLinkOutcome::Refused, false,
       "(PermissionDenied: refused). Not retried"},
      {link, Fault::Refuse(StatusCode::Unavailable), DeviceLinkOutcome::Failed, true, "Could not link device id"},
      {link, Fault::Refuse(StatusCode::Cancelled), DeviceLinkOutcome::Failed, true, "Could not link device id"},
      {getAccount, Fault::Refuse(StatusCode::Internal), DeviceLinkOutcome::Failed, true, "Could not check device id"},
      {getAccount, Fault::Refuse(StatusCode::Internal, ""), DeviceLinkOutcome::Failed, true,
       "RpcError 13. Retrying on"},  // a reason without text
      {getAccount, Fault::Refuse(StatusCode::Internal), DeviceLinkOutcome::Failed, true,
       "reading the account back failed", 1},
      {getAccount, Fault::Slow(5), DeviceLinkOutcome::Failed, true, "timed out after 4 s. Retrying"},
  };
  for (const Case& one : cases) {
    identity->deviceId += "'";
    standIn->Next(one.method, Fault(), one.call);
    standIn->Next(one.method, one.fault);
    EXPECT_EQ(Try(), one.outcome) << one.method;
    EXPECT_EQ(isRetried, one.isRetried) << one.method;
    EXPECT_TRUE(log.Has(one.text)) << one.text;
  }
  EXPECT_FALSE(log.Has(identity->deviceId));
}

TEST_F(DeviceLink, IsConfirmedOnlyIfThePlayersAccountListsTheDevice) {
  struct Forgetful : GrpcAccountClient {
    base::FreeTask<Account> GetAccountAsync(Token token, std::optional<std::string> session) override {
      ++asked;
      Account account = co_await GrpcAccountClient::GetAccountAsync(token, session);
      account.Devices.clear();
      if (isOfSomebodyElse) account.User->Id = "somebody else";
      co_return account;
    }
    std::atomic<bool> isOfSomebodyElse = false;
    std::atomic<int> asked = 0;
  };
  const auto client = std::make_shared<Forgetful>();
  client->Initialize(server);
  server->RegisterClient<IAccountClient>(client, true);
  EXPECT_EQ(Try(), DeviceLinkOutcome::Refused);
  EXPECT_FALSE(isRetried);
  EXPECT_TRUE(log.Has("but the account does not list it. Not retried until a later launch or a new sign-in."));
  client->isOfSomebodyElse = true;
  EXPECT_EQ(Try(), DeviceLinkOutcome::NotAttempted);
  EXPECT_TRUE(isRetried);
  EXPECT_EQ(Asked(link), 1u);

  const auto links = std::make_shared<AnnouncedDeviceLink>(AnnouncedDeviceLink::Needs{
      .accountClient = client, .identityService = identity, .settings = settings, .gate = handler});
  client->asked = 0;
  links->Start("somebody else");  // another player was announced
  time.Pass(1);
  EXPECT_EQ(client->asked, 0);
  links->Start(account.UserId);
  time.Pass(1);
  EXPECT_EQ(client->asked, 1);
}

TEST_F(DeviceLink, FailsWithoutThrowingIfTheDeviceIdCannotBeRead) {
  struct Broken : TestIdentity {
    std::string GetStickyId() override { throw std::runtime_error("no keychain"); }
  };
  const auto links = std::make_shared<AnnouncedDeviceLink>(
      AnnouncedDeviceLink::Needs{.accountClient = server->GetClient<IAccountClient>(),
                                 .identityService = std::make_shared<Broken>(),
                                 .settings = settings,
                                 .gate = handler});
  EXPECT_EQ(time.Finish(links->EnsureStarted(account)), DeviceLinkOutcome::Failed);
  EXPECT_TRUE(log.Has("Could not check device id '<null>' on account " + account.UserId));
  EXPECT_TRUE(log.Has("no keychain"));
}

TEST_F(DeviceLink, IsNotAttemptedWhileDeviceAuthenticationIsBlocked) {
  const auto block = handler->BlockRecoveryDeviceAuthFallback();
  EXPECT_EQ(Try(), DeviceLinkOutcome::NotAttempted);
  EXPECT_EQ(Asked(link), 0u);
}

TEST_F(DeviceLink, IsAbandonedWithoutAWarningWhenThePlayerSignsOut) {
  for (const char* method : {getAccount, link}) {
    const auto links = std::make_shared<AnnouncedDeviceLink>(
        AnnouncedDeviceLink::Needs{.accountClient = server->GetClient<IAccountClient>(),
                                   .identityService = identity,
                                   .settings = settings,
                                   .gate = handler});
    identity->deviceId += "'";
    standIn->Next(method, Fault::Slow(2));
    const base::SharedTask<DeviceLinkOutcome> attempt = links->EnsureStarted(*handler->TryGetAnnouncedAccount());
    time.Pass(0.5);
    ASSERT_FALSE(attempt.HasEnded());
    handler->Logout();
    EXPECT_EQ(time.Finish(attempt), DeviceLinkOutcome::NotAttempted) << method;
    EXPECT_FALSE(log.Has("device id '")) << method;
    Initialize();
  }
}
}  // namespace
