// Players cannot sign out of an account to which they could not return.
#include <gtest/gtest.h>

#include "sdk/core/MorvikTevlaServices.h"
#include "server/accounts/AccountLoginMethods.h"
#include "server/accounts/NakamaApiService.h"
#include "server/accounts/UnsyncedChangesBeforeLogout.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "server/core/session/IUnsyncedChangesSource.h"
#include "server/core/session/LegacyMigration.h"
#include "server/profiles/PlayerProfileService.h"
#include "tests/server/support/TestDevice.h"

using namespace server;

namespace {
constexpr auto getAccount = "nakama.api.AccountService/GetAccount";
constexpr auto unlinkDevice = "nakama.api.AccountService/UnlinkDeviceV2";

struct Logout : testing::Test, TestDevice {
  Logout() {
    Initialize();
    user = handler->UserId();
  }
  LogoutStatus Try(LogoutOptions options = {}) { return time.Finish(api->TryLogoutAsync(options, {})).Status; }
  void LinkGoogle() { time.Finish(server->GetClient<IAccountClient>()->LinkGoogleAsync("anna")); }

  const std::shared_ptr<NakamaApiService> api = std::make_shared<NakamaApiService>(Needs());
  std::string user;
};

TEST_F(Logout, AGuestIsRefusedUnlessOrphaningIsAllowed) {
  EXPECT_EQ(Try(), LogoutStatus::RefusedGuestOnly);
  EXPECT_EQ(handler->UserId(), user);
  EXPECT_EQ(Try({.AllowOrphaningGuestAccount = true}), LogoutStatus::LoggedOut);
  EXPECT_FALSE(api->IsUserAuthenticated());
  EXPECT_EQ(Try(), LogoutStatus::RefusedCannotVerify);
}

TEST_F(Logout, ACancelledUploadDoesNotPreventTheLogout) {
  const base::CancellationSource hurry;
  hurry.Cancel();
  EXPECT_TRUE(time.Finish(api->TryLogoutAsync({.AllowOrphaningGuestAccount = true}, hurry.Token())).IsLoggedOut());
  EXPECT_FALSE(api->IsUserAuthenticated());
}

TEST_F(Logout, AFormerIdOfThisDeviceIsNoOtherLogin) {
  time.Finish(server->GetClient<IAccountClient>()->LinkDeviceAsync("former"));
  identity->formerId = "former";
  EXPECT_EQ(Try(), LogoutStatus::RefusedGuestOnly);
  identity->formerId = "";
  EXPECT_EQ(Try(), LogoutStatus::LoggedOut);
}

struct GameWithAnId : ILegacyDeviceMigrator {
  bool IsMigrationComplete() const override { return true; }
  std::string GetLegacyDeviceId() override { return id ? id : throw base::IoError("no disk"); }
  base::SharedTask<LegacyMigrationChoice> ResolveConflictAsync(LegacyAccountConflict,
                                                               base::CancellationToken) override {
    throw base::Cancelled();
  }
  void OnMigrationFinished(LegacyMigrationResult) override {}
  const char* id = "of the game";
};

TEST_F(Logout, AnIdOfTheGameForThisDeviceIsNoOtherLogin) {
  const auto game = std::make_shared<GameWithAnId>();
  LegacyDeviceMigratorRegistry::Register(game);
  time.Finish(server->GetClient<IAccountClient>()->LinkDeviceAsync("of the game"));
  EXPECT_EQ(Try(), LogoutStatus::RefusedGuestOnly);
  time.Finish(api->ForceUnlinkDeviceAsync("of the game", {}));
  identity->deviceId = identity->formerId = "";  // cannot be read now
  game->id = " ";
  EXPECT_EQ(Try(), LogoutStatus::RefusedGuestOnly);
  game->id = nullptr;
  EXPECT_EQ(Try(), LogoutStatus::RefusedGuestOnly);
  EXPECT_TRUE(log.Has("threw reading its device id; it is not counted as this device (no disk)."));
  LegacyDeviceMigratorRegistry::Clear();
}

TEST_F(Logout, ALinkedPlayerCanLogOutAndSignInAgain) {
  EXPECT_FALSE(time.Finish(api->IsLinkedAsync(NakamaLoginType::GoogleSignIn, {})));
  LinkGoogle();
  EXPECT_TRUE(time.Finish(api->IsLinkedAsync(NakamaLoginType::GoogleSignIn, {})));
  EXPECT_FALSE(time.Finish(api->IsLinkedAsync(NakamaLoginType::Apple, {})));
  EXPECT_EQ(Try(), LogoutStatus::LoggedOut);
  EXPECT_EQ(accounts.UserOf("device"), "");  // the next player of this device gets a new account
  Initialize();
  EXPECT_NE(handler->UserId(), user);
  const auto google = handler->GetAuthenticator(NakamaLoginType::GoogleSignIn);
  const auto back = google->AuthenticateAsync(server->GetClient<INakamaApiClient>(), {.Token = "anna"});
  EXPECT_EQ(time.Finish(back)->UserId, user);
}

TEST_F(Logout, ThePlayerStaysSignedInIfTheServerDoesNotAnswer) {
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

TEST_F(Logout, ASecondRequestJoinsTheRunningLogout) {
  LinkGoogle();
  const auto first = api->TryLogoutAsync({}, {});
  const auto second = api->TryLogoutAsync({.SuppressAutoAuthUntilExplicitLogin = true}, {});
  EXPECT_TRUE(time.Finish(first).IsLoggedOut());
  EXPECT_TRUE(time.Finish(second).IsLoggedOut());
  EXPECT_EQ(Asked(unlinkDevice), 1u);
  EXPECT_TRUE(NakamaAutoAuthSuppress::IsSuppressed());
}

TEST_F(Logout, AResetOfTheIdentityIsDoneEvenIfALogoutIsNearlyCompleted) {
  LinkGoogle();
  const base::SharedCompletion<> forgotten;
  api->OnLogout().Add("test", [&] { return forgotten.Task(); });
  const auto first = api->TryLogoutAsync({}, {});
  time.Pass(1);
  EXPECT_FALSE(api->IsUserAuthenticated());
  EXPECT_FALSE(first.HasEnded());
  const auto second = api->TryLogoutAsync({.ResetDeviceIdentity = true, .AllowOrphaningGuestAccount = true}, {});
  EXPECT_EQ(identity->resets, 0);
  forgotten.TrySucceed();
  time.Finish(second);
  EXPECT_EQ(identity->resets, 1);
}

// The next player may sign in while the last one is being forgotten.
TEST_F(Logout, ALogoutOfTheNextPlayerDoesNotJoinTheFormerPlayers) {
  const base::SharedCompletion<> forgotten;
  api->OnLogout().Add("test", [&] { return forgotten.Task(); });
  const auto first = api->TryLogoutAsync({.AllowOrphaningGuestAccount = true}, {});
  time.Pass(1);
  Initialize();
  ASSERT_NE(handler->UserId(), user);
  const auto second = api->TryLogoutAsync({.AllowOrphaningGuestAccount = true}, {});
  forgotten.TrySucceed();
  EXPECT_TRUE(time.Finish(first).IsLoggedOut());
  EXPECT_TRUE(time.Finish(second).IsLoggedOut());
  EXPECT_FALSE(api->IsUserAuthenticated());
}

TEST_F(Logout, CancelsASignInThatBeganDuringTheFormerLogout) {
  api->OnLogout().Add("test", [] { return base::Delay(3000); });
  const auto first = api->TryLogoutAsync({.AllowOrphaningGuestAccount = true}, {});
  time.Pass(1);
  standIn->Next("nakama.api.Nakama/AuthenticateDevice", Fault::Slow(1));
  const auto starting = handler->InitializeAsync();
  time.Pass(0.5);
  EXPECT_EQ(Try({.SuppressAutoAuthUntilExplicitLogin = true, .AllowOrphaningGuestAccount = true}),
            LogoutStatus::LoggedOut);
  EXPECT_TRUE(first.HasEnded());
  EXPECT_EQ(time.Finish(starting).Result, NakamaInitResult::Cancelled);
  EXPECT_FALSE(api->IsUserAuthenticated());
  EXPECT_TRUE(NakamaAutoAuthSuppress::IsSuppressed());
}

TEST_F(Logout, APlayerWhoSignsInDuringAnEmptyLogoutHasAnOwnPreLogout) {
  const LogoutOptions options{.AllowOrphaningGuestAccount = true};
  time.Finish(api->TryLogoutAsync(options, {}));
  std::string told;
  api->OnPreLogout().Add("test", [&](const auto&) -> base::SharedTask<> {
    told += "<" + handler->UserId() + ">";
    co_await base::Delay(2000);
  });
  const auto first = api->TryLogoutAsync(options, {});
  time.Pass(0.5);
  Initialize();
  const std::string next = handler->UserId();
  const auto second = api->TryLogoutAsync(options, {});
  EXPECT_TRUE(time.Finish(first).IsLoggedOut());
  EXPECT_TRUE(time.Finish(second).IsLoggedOut());
  EXPECT_EQ(told, "<><" + next + ">");
}

TEST_F(Logout, APlayerWhoSignsInDuringTheLastStepHasAnOwnPreLogout) {
  std::string told;
  api->OnPreLogout().Add("test", [&](const auto&) {
    told += "<" + handler->UserId() + ">";
    return base::AllOf({});
  });
  standIn->Next(unlinkDevice, Fault::Slow(2));
  const auto leaving = api->TryLogoutAsync({.AllowOrphaningGuestAccount = true}, {});
  time.Pass(1);
  const auto google = handler->GetAuthenticator(NakamaLoginType::GoogleSignIn);
  const auto next = time.Finish(google->AuthenticateAsync(server->GetClient<INakamaApiClient>(), {.Token = "bert"}));
  time.Finish(handler->ProcessAuthenticationResult(next, false));
  EXPECT_TRUE(time.Finish(leaving).IsLoggedOut());
  EXPECT_FALSE(api->IsUserAuthenticated());
  EXPECT_EQ(told, "<" + user + "><" + next->UserId + ">");
}

TEST_F(Logout, AHandlerMayRequestAnotherLogoutAndAwaitIt) {
  const LogoutOptions options{.ResetDeviceIdentity = true, .AllowOrphaningGuestAccount = true};
  int told = 0;
  api->OnLogout().Add("test", [&]() -> base::SharedTask<> {
    if (++told < 9) co_await base::Settled(api->TryLogoutAsync(options, {}));
  });
  EXPECT_TRUE(time.Finish(api->TryLogoutAsync({.AllowOrphaningGuestAccount = true}, {})).IsLoggedOut());
  EXPECT_EQ(told, 1);
  EXPECT_EQ(identity->resets, 1);
}

struct Unsynced : IUnsyncedChangesSource {
  bool HasUnsyncedChanges() override { return isOwed; }
  base::FreeTask<> UploadBeforeLogoutAsync(base::CancellationToken token) override {
    co_await base::Delay(uploadMs, token);
    isOwed = false;
  }
  bool isOwed = true;
  int uploadMs = 1000;
};

TEST_F(Logout, WaitsForUploadsAndHandlersForALimitedTime) {
  LinkGoogle();
  const auto unsynced = std::make_shared<Unsynced>();
  sdk::MorvikTevlaServices::Add<IUnsyncedChangesSource>(unsynced);
  LogoutResult result = time.Finish(api->TryLogoutAsync({}, {}));
  EXPECT_TRUE(result.IsLoggedOut());
  EXPECT_FALSE(result.UnsyncedDataDiscarded);

  Initialize();
  time.Finish(server->GetClient<IAccountClient>()->LinkGoogleAsync("ben"));
  unsynced->isOwed = true;
  unsynced->uploadMs = 60000;
  const base::SharedCompletion<> silence;
  api->OnPreLogout().Add("silent", [=](const auto&) { return silence.Task(); });
  api->OnPreLogout().Add("broken", [](const auto&) -> base::SharedTask<> { throw base::InvalidOperation("broken"); });
  standIn->Next(unlinkDevice, Fault::Slow(60));
  const double begun = base::Uptime();
  result = time.Finish(api->TryLogoutAsync({}, {}));
  EXPECT_TRUE(result.IsLoggedOut());
  EXPECT_TRUE(result.UnsyncedDataDiscarded);
  EXPECT_LE(base::Uptime() - begun, 10.1);
  silence.TrySucceed();
  sdk::MorvikTevlaServices::Clear();
}

TEST_F(Logout, EachFeatureUploadsAndAFailedUploadIsReported) {
  const auto quick = std::make_shared<Unsynced>(), slow = std::make_shared<Unsynced>();
  slow->uploadMs = 60000;
  UnsyncedChangesBeforeLogout::Add(slow);
  UnsyncedChangesBeforeLogout::Add(quick);
  EXPECT_TRUE(time.Finish(api->TryLogoutAsync({.AllowOrphaningGuestAccount = true}, {})).UnsyncedDataDiscarded);
  EXPECT_FALSE(quick->isOwed);
}

TEST_F(Logout, AHandlerThatEndsAtItsCancellationIsNotLoggedAsRunning) {
  api->OnPreLogout().Add("test", [](const auto& token) { return base::Delay(-1, token); });
  EXPECT_EQ(Try({.AllowOrphaningGuestAccount = true}), LogoutStatus::LoggedOut);
  EXPECT_TRUE(log.Has("OnPreLogout timed out after 5s; proceeding with logout"));
  EXPECT_FALSE(log.Has("still running"));
}

TEST_F(Logout, AHandlerThatCancelsIsNotLoggedAsAFailure) {
  for (const char* name : {"one", "another"}) {
    api->OnPreLogout().Add(name, [](const auto&) -> base::SharedTask<> { throw base::Cancelled(); });
  }
  EXPECT_EQ(Try({.AllowOrphaningGuestAccount = true}), LogoutStatus::LoggedOut);
  EXPECT_FALSE(log.Has("OnPreLogout subscriber failed")) << log.text;
}

TEST_F(Logout, WorksEvenIfTheDeviceIdCannotBeRead) {
  struct Unreadable : TestIdentity {
    std::string GetStickyId() override { throw base::IoError("no store"); }
  };
  AccountNeeds needs = Needs();
  needs.identityService = std::make_shared<Unreadable>();
  const auto logout = std::make_shared<NakamaLogout>(needs);
  const auto unlinking = logout->ForceUnlinkDeviceAsync({});
  time.WaitFor(unlinking);
  EXPECT_TRUE(base::As<base::IoError>(unlinking.Failure()));
  time.Finish(logout->StartLogout({}));
  EXPECT_FALSE(api->IsUserAuthenticated());
}

TEST_F(Logout, MissingArgumentsAreNamed) {
  const auto missing = [&](auto logout, NakamaAccountLifecycle::FindAccountService find) -> std::string {
    try {
      NakamaAccountLifecycle(Needs(), logout, find);
    } catch (const base::ArgumentNullError& error) {
      return error.parameter;
    }
    return "nothing";
  };
  EXPECT_EQ(missing(nullptr, [] { return nullptr; }), "logout");
  EXPECT_EQ(missing(std::make_shared<NakamaLogout>(Needs()), nullptr), "accountService");
}

TEST_F(Logout, ForgetsTheProfilesThatThePlayerHasSeen) {
  const auto profiles =
      std::make_shared<PlayerProfileService>(std::make_shared<GrpcPlayerProfileClient>(), settings, nullptr);
  sdk::MorvikTevlaServices::Add<IPlayerProfileService>(profiles);
  profiles->Lookup().Keep({.Id = "ben"});
  EXPECT_EQ(Try({.AllowOrphaningGuestAccount = true}), LogoutStatus::LoggedOut);
  EXPECT_FALSE(profiles->Lookup().Find("ben"));
  sdk::MorvikTevlaServices::Clear();
}

TEST(AccountLoginMethodsTest, CountsLinkedProvidersAndOtherDevices) {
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
