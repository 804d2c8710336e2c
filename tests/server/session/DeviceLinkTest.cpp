// This device leads to the account that the game knows.
#include <gtest/gtest.h>

#include "server/accounts/AnnouncedDeviceLink.h"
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

TEST_F(DeviceLink, IsTriedAgainOnlyWhenThatMayHelp) {
  struct Case {
    const char* method;
    Fault fault;
    DeviceLinkOutcome outcome;
    bool isRetried;
  };
  const Case cases[] = {
      {link, Fault::Refuse(StatusCode::AlreadyExists), DeviceLinkOutcome::OwnedByAnotherAccount, false},
      {link, Fault::Refuse(StatusCode::PermissionDenied), DeviceLinkOutcome::Refused, false},
      {link, Fault::Refuse(StatusCode::Unavailable), DeviceLinkOutcome::Failed, true},
      {getAccount, Fault::Slow(5), DeviceLinkOutcome::Failed, true},
  };
  for (const Case& one : cases) {
    identity->deviceId += "'";
    standIn->Next(one.method, one.fault);
    EXPECT_EQ(Try(), one.outcome) << one.method;
    EXPECT_EQ(isRetried, one.isRetried) << one.method;
  }
  EXPECT_FALSE(log.Has(identity->deviceId));
}

TEST_F(DeviceLink, IsNotMadeForAnAccountThatIsAboutToGo) {
  const auto block = handler->BlockDeviceAuth();
  EXPECT_EQ(Try(), DeviceLinkOutcome::NotAttempted);
  EXPECT_EQ(Asked(link), 0u);
}
}  // namespace
