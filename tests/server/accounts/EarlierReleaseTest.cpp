// A player of an earlier release, which identified this device by another id, keeps the account.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/platform/Preferences.h"
#include "server/accounts/ThisDeviceIds.h"
#include "server/accounts/legacy/PreviousDeviceIdServerSupport.h"
#include "server/accounts/legacy/StickyIdDeviceMigrator.h"
#include "server/core/session/FormerAccounts.h"
#include "server/wire/accounts.pb.h"
#include "server/wire/nakama.pb.h"
#include "tests/server/support/TestDevice.h"

using namespace server;
using testing::ElementsAre;
using Result = LegacyMigrationResult;

namespace {
constexpr auto signIn = "nakama.api.Nakama/AuthenticateDevice";
constexpr auto refresh = "nakama.api.Nakama/SessionRefresh";
constexpr auto getVersion = "nakama.api.Nakama/Version";
constexpr auto getAccount = "nakama.api.AccountService/GetAccount";
constexpr auto link = "nakama.api.AccountService/LinkDevice";
constexpr auto unlink = "nakama.api.AccountService/UnlinkDeviceV2";

struct EarlierRelease : testing::Test, TestDevice {
  void Come(bool isSessionGood = true) {
    player = ComeFromEarlierRelease(isSessionGood);
    Listen();
  }
  void Listen() {
    handler->OnLegacyMigrationAttempted().Add(
        "test", [this](const LegacyMigrationDiagnostics& attempt) { attempts.push_back(attempt); });
  }
  std::string UserOfNextLaunch() {
    Launch();
    Listen();
    Initialize();
    return handler->UserId();
  }
  void LoseSession() {
    keychain->DeleteKey("nakama.token");
    keychain->DeleteKey("nakama.refresh_token");
  }
  Result LastResult() const { return attempts.empty() ? Result::NotNeeded : attempts.back().Result; }

  std::string player;
  std::vector<LegacyMigrationDiagnostics> attempts;
};

TEST(EarlierReleaseTest, TheAccountGetsTheCurrentDeviceIdAndLosesTheFormerOne) {
  struct Case {
    bool isSessionGood;
    const char* serverVersion;
    Result result;
  };
  const Case cases[] = {{true, "v1.4100.0", Result::Migrated},
                        {false, "v1.4100.0", Result::Migrated},   // with both ids at once
                        {false, "v1.3999.9", Result::Migrated}};  // with the former id, and then a link
  for (const Case& one : cases) {
    TestDevice device;
    device.accounts.version = one.serverVersion;
    const std::string user = device.ComeFromEarlierRelease(one.isSessionGood);
    std::vector<Result> results;
    device.handler->OnLegacyMigrationAttempted().Add(
        "test", [&](const LegacyMigrationDiagnostics& attempt) { results.push_back(attempt.Result); });
    EXPECT_TRUE(device.Initialize().IsSuccess());
    EXPECT_THAT(device.known, ElementsAre(user + " again"));
    EXPECT_THAT(results, ElementsAre(one.result));
    EXPECT_EQ(device.accounts.UserOf("device"), user);
    EXPECT_EQ(device.accounts.UserOf("former"), "");
    EXPECT_EQ(device.Asked(link), one.isSessionGood || one.serverVersion != cases[0].serverVersion ? 1u : 0u);
    EXPECT_FALSE(device.log.Has("'former'"));

    device.accounts.ForgetRefreshTokens();  // from now on the player signs in like all others
    device.time.Pass(2 * 3600);
    const std::size_t calls = device.Asked(getAccount);
    device.Launch();
    device.Initialize();
    EXPECT_EQ(device.handler->UserId(), user);
    EXPECT_EQ(device.Asked(getAccount), calls);
  }
}

TEST(EarlierReleaseTest, TheMigrationSurvivesAnyFailedCallAndIsCompletedLater) {
  struct Case {
    const char* method;
    int call;
  };
  const Case cases[] = {{refresh, 0},    {getVersion, 0}, {signIn, 0}, {getAccount, 0}, {getAccount, 1},
                        {getAccount, 2}, {getAccount, 3}, {link, 0},   {unlink, 0}};
  for (const bool isSessionGood : {true, false}) {
    for (const char* version : {"v1.4100.0", "v1.3999.9"}) {
      for (const Case& one : cases) {
        for (const Fault& fault : {Fault::Cut(), Fault::Slow(1000), Fault::Refuse(StatusCode::Unavailable)}) {
          SCOPED_TRACE(testing::Message() << isSessionGood << " " << version << " " << one.method << " " << one.call
                                          << " " << static_cast<int>(fault.kind));
          TestDevice device;
          device.accounts.version = version;
          const std::string user = device.ComeFromEarlierRelease(isSessionGood);
          device.standIn->Next(one.method, Fault(), one.call);
          device.standIn->Next(one.method, fault);
          for (int launch = 0; launch < 3; ++launch) {
            EXPECT_TRUE(device.Initialize().IsSuccess());
            ASSERT_EQ(device.handler->UserId(), user);
            device.Launch();
          }
          EXPECT_EQ(device.accounts.UserOf("device"), user);
          EXPECT_EQ(device.accounts.UserOf("former"), "");
        }
      }
    }
  }
}

// Without an answer to the first sign-ins there is no session, but the migration is still remembered.
TEST_F(EarlierRelease, ALaunchWithoutAConnectionKeepsTheMigrationPending) {
  Come(false);
  standIn->Next(signIn, Fault::Refuse(StatusCode::Unavailable), 3);
  EXPECT_FALSE(Initialize().IsSuccess());
  EXPECT_EQ(keychain->GetString("nakama.token"), "");
  EXPECT_EQ(UserOfNextLaunch(), player);
  EXPECT_EQ(accounts.UserOf("former"), "");
}

TEST_F(EarlierRelease, EnsureFreshSessionBeforeTheFirstSignInKeepsThePlayer) {
  Come(false);
  standIn->Next("nakama.api.Nakama/Echo", Fault::Slow(2));
  const auto starting = handler->InitializeAsync();
  time.Pass(1);
  EXPECT_EQ(time.Finish(handler->EnsureFreshSessionAsync()), nullptr);
  EXPECT_EQ(keychain->GetString("nakama.refresh_token"), "");
  EXPECT_TRUE(time.Finish(starting).IsSuccess());
  EXPECT_EQ(handler->UserId(), player);
}

TEST_F(EarlierRelease, AnotherPlayerWhoSignsInDuringTheMigrationDoesNotGetTheDevice) {
  accounts.version = "v1.3999.9";
  Come(false);
  standIn->Next(getAccount, Fault::Slow(2));
  const auto starting = handler->InitializeAsync();
  time.Pass(1);
  const auto other = std::make_shared<const Session>(accounts.SignIn("elsewhere"));
  sdk::Forget(handler->ProcessAuthenticationResult(other, false));
  time.Finish(starting);
  EXPECT_EQ(handler->CurrentSession(), other);
  EXPECT_EQ(accounts.UserOf("device"), "");
  EXPECT_EQ(accounts.UserOf("former"), player);
}

TEST_F(EarlierRelease, AnEmptyDeviceIdPostponesTheMigration) {
  Come();
  for (const char* unknown : {"", " "}) {
    identity->deviceId = unknown;
    EXPECT_EQ(UserOfNextLaunch(), player);
    ASSERT_EQ(LastResult(), Result::Failed);
    EXPECT_EQ(attempts.back().FailureMessage, "Current device id is empty.");
  }
  EXPECT_EQ(Asked(link), 0u);
  identity->deviceId = "device";
  EXPECT_EQ(UserOfNextLaunch(), player);
  EXPECT_EQ(accounts.UserOf("device"), player);
}

TEST_F(EarlierRelease, LaunchesWithAnEmptyDeviceIdKeepTheMigrationPending) {
  Come();
  standIn->Next(getAccount, Fault::Refuse(StatusCode::Unavailable), 99);
  Initialize();
  for (const char* unknown : {"", " "}) {  // with a session, and without
    identity->deviceId = unknown;
    UserOfNextLaunch();
    LoseSession();
  }
  standIn->CalmDown();
  identity->deviceId = "device";
  EXPECT_EQ(UserOfNextLaunch(), player);
}

TEST_F(EarlierRelease, AFirstLaunchWithoutIdsAndSessionKeepsTheMigrationPending) {
  Come(false);
  identity->deviceId = identity->formerId = "";
  EXPECT_FALSE(Initialize().IsSuccess());
  EXPECT_EQ(keychain->GetString("nakama.refresh_token"), "");
  identity->deviceId = "device";
  identity->formerId = "former";
  EXPECT_EQ(UserOfNextLaunch(), player);
  EXPECT_EQ(accounts.UserOf("device"), player);
}

TEST(EarlierReleaseTest, AFormerIdSetBySupportReplacesTheDevices) {
  for (const std::string set : {"lost", " "}) {  // blanks are not an id
    TestDevice device;
    const std::string lost = device.accounts.SignIn("lost").UserId, player = device.ComeFromEarlierRelease(false);
    engine::Preferences::Set("nakama.sticky_id.legacy_override", set);
    EXPECT_TRUE(device.Initialize().IsSuccess());
    EXPECT_EQ(device.handler->UserId(), set == "lost" ? lost : player);
    EXPECT_EQ(device.accounts.UserOf("device"), device.handler->UserId());
  }
}

TEST_F(EarlierRelease, ANewInstallationIgnoresTheFormerId) {
  Come();
  LoseSession();
  Initialize();
  EXPECT_NE(handler->UserId(), player);
  EXPECT_EQ(accounts.UserOf("former"), player);
  EXPECT_EQ(LastResult(), Result::NotNeeded);
}

TEST_F(EarlierRelease, ASignOutCancelsAPendingMigration) {
  Come();
  standIn->Next(getAccount, Fault::Refuse(StatusCode::Unavailable), 9);
  Initialize();
  EXPECT_EQ(LastResult(), Result::Failed);
  handler->Logout();
  standIn->CalmDown();
  Initialize();
  EXPECT_NE(handler->UserId(), player);
}

TEST_F(EarlierRelease, ASignOutCancelsThePendingMigrationEvenWithoutIds) {
  Come();
  standIn->Next(getAccount, Fault::Refuse(StatusCode::Unavailable), 9);
  Initialize();
  identity->deviceId = identity->formerId = "";
  handler->Logout();
  standIn->CalmDown();
  identity->deviceId = "device";
  identity->formerId = "former";
  Initialize();
  EXPECT_NE(handler->UserId(), player);
}

TEST_F(EarlierRelease, ASignOutStaysValidWhenTheNextSignInWaitsForTheDeviceId) {
  Come();
  standIn->Next(getAccount, Fault::Refuse(StatusCode::Unavailable), 9);
  Initialize();
  identity->deviceId = "";
  handler->Logout();
  standIn->CalmDown();
  const auto starting = handler->InitializeAsync();
  time.Pass(1);
  identity->deviceId = "device";
  EXPECT_TRUE(time.Finish(starting).IsSuccess());
  EXPECT_NE(handler->UserId(), player);
}

TEST_F(EarlierRelease, ThePlayerKeepsTheFormerIdIfTheCurrentIdHasAnotherAccount) {
  Come();
  const std::string other = accounts.SignIn("device").UserId;
  Initialize();
  EXPECT_EQ(handler->UserId(), player);
  EXPECT_EQ(LastResult(), Result::BlockedByDeviceIdOwner);
  LoseSession();
  EXPECT_EQ(UserOfNextLaunch(), player);
  EXPECT_EQ(accounts.UserOf("device"), other);
  EXPECT_EQ(accounts.UserOf("former"), player);
}

TEST_F(EarlierRelease, AnAccountWithoutTheFormerIdIsNotMigrated) {
  Come();
  const Session other = accounts.SignIn("elsewhere");
  keychain->SetString("nakama.token", other.Token);
  keychain->SetString("nakama.refresh_token", other.RefreshToken);
  Initialize();
  EXPECT_EQ(handler->UserId(), other.UserId);
  EXPECT_EQ(LastResult(), Result::Aborted);
  EXPECT_EQ(Asked(signIn) + Asked(link), 0u);
  UserOfNextLaunch();
  EXPECT_EQ(attempts.size(), 1u);
}

// ---- the former id is removed from the account ----

struct FormerId : EarlierRelease {
  FormerId() { Come(); }
  std::set<std::string> Ours() const { return ThisDeviceIds::Collect(*identity, *settings); }
};

TEST_F(FormerId, UnlinkingIsGivenUpAfterFiveLaunches) {
  standIn->On<nakama::api::UnlinkDeviceV2Req, nakama::api::UnlinkDeviceV2Resp>(
      unlink, [](const auto&, auto&) { return nakama::api::UnlinkDeviceV2Resp(); });
  Initialize();
  standIn->Next(unlink, Fault::Refuse(StatusCode::Unavailable));  // this attempt does not count
  for (int launch = 2; launch <= 6; ++launch) {
    EXPECT_EQ(StickyIdDeviceMigrator::PendingUnlink(), "former") << launch;
    EXPECT_EQ(UserOfNextLaunch(), player);
  }
  EXPECT_TRUE(log.Has("(attempt 4/5)") && log.Has("given up after 5 launches"));
  EXPECT_EQ(StickyIdDeviceMigrator::PendingUnlink(), "");
  EXPECT_EQ(StickyIdDeviceMigrator::AbandonedUnlink(), "former");
  identity->formerId = "";
  EXPECT_TRUE(Ours().contains("former"));
  UserOfNextLaunch();
  EXPECT_EQ(Asked(unlink), 6u);
}

TEST_F(FormerId, ALaunchWithSeveralSignInsCountsOnceForTheUnlink) {
  standIn->On<nakama::api::UnlinkDeviceV2Req, nakama::api::UnlinkDeviceV2Resp>(
      unlink, [](const auto&, auto&) { return nakama::api::UnlinkDeviceV2Resp(); });
  Initialize();
  for (std::size_t attempt = 2; attempt <= 7; ++attempt) {
    time.WaitFor(handler->StartAuthentificationForDevice());
    EXPECT_EQ(Asked(unlink), attempt);
  }
  EXPECT_EQ(StickyIdDeviceMigrator::PendingUnlink(), "former");
  EXPECT_TRUE(log.Has("(attempt 1/5)") && !log.Has("(attempt 2/5)"));
  UserOfNextLaunch();
  EXPECT_TRUE(log.Has("(attempt 2/5)"));
}

TEST_F(FormerId, AnUnlinkWaitsForItsAccountAndIsForgottenWithIt) {
  standIn->Next(unlink, Fault::Refuse(StatusCode::Unavailable));
  Initialize();
  const Session other = accounts.SignIn("elsewhere");
  keychain->SetString("nakama.token", other.Token);
  keychain->SetString("nakama.refresh_token", other.RefreshToken);
  EXPECT_EQ(UserOfNextLaunch(), other.UserId);
  EXPECT_TRUE(log.Has("(attempt 1/5)"));
  EXPECT_FALSE(StickyIdDeviceMigrator::ClearPendingUnlinkForDeletedAccount(other.UserId));
  EXPECT_TRUE(StickyIdDeviceMigrator::ClearPendingUnlinkForDeletedAccount(player));
  EXPECT_EQ(StickyIdDeviceMigrator::PendingUnlink(), "");
}

TEST_F(FormerId, UnlinkingDoesNotWaitForAnEndedSession) {
  standIn->Next(unlink, Fault::Refuse(StatusCode::Unavailable));
  Initialize();
  standIn->Reject(handler->AuthToken());
  accounts.ForgetRefreshTokens();
  const double begun = base::Uptime();
  EXPECT_EQ(UserOfNextLaunch(), player);
  EXPECT_LT(base::Uptime() - begun, 5);
  EXPECT_EQ(accounts.UserOf("former"), "");
}

TEST_F(FormerId, StaysPendingWhenAnotherPlayerSignsInDuringTheUnlink) {
  standIn->Next(unlink, Fault::Refuse(StatusCode::Unavailable));
  Initialize();
  const auto other = std::make_shared<const Session>(accounts.SignIn("elsewhere"));
  Launch();
  standIn->Next(getAccount, Fault::Slow(2));
  const auto starting = handler->InitializeAsync();
  time.Pass(1);
  handler->ReplaceSession(other);
  time.Finish(starting);
  EXPECT_EQ(accounts.UserOf("former"), player);
  EXPECT_EQ(StickyIdDeviceMigrator::PendingUnlink(), "former");
}

TEST_F(FormerId, IsNotUnlinkedIfItIsTheCurrentIdAgain) {
  Initialize();
  StickyIdDeviceMigrator::NotePendingUnlink("device", player);
  EXPECT_EQ(UserOfNextLaunch(), player);
  EXPECT_EQ(accounts.UserOf("device"), player);
  EXPECT_EQ(StickyIdDeviceMigrator::PendingUnlink(), "");
}

// ---- supported servers ----

TEST(PreviousDeviceId, NeedsAServerOfVersion1Dot4000) {
  using Support = PreviousDeviceIdServerSupport;
  for (const char* version : {"1.4000.0", "v1.4000.0", " V1.5000 ", "1.4000"}) {
    EXPECT_TRUE(Support::IsAtLeastMinimum(version)) << version;
  }
  for (const char* version : {"1.3999.9", "2.0.0", "0.0.0", "0.5000.1"}) {
    EXPECT_TRUE(Support::TryParse(version) && !Support::IsAtLeastMinimum(version)) << version;
  }
  for (const char* version : {"", "1", "v", "stand-in", "1.x.0", "1.99999999999.0"}) {
    EXPECT_FALSE(Support::TryParse(version) || Support::IsAtLeastMinimum(version)) << version;
  }
}

TEST_F(EarlierRelease, AServerWithoutAVersionCallCountsAsOld) {
  Come(false);
  standIn->Next(getVersion, Fault::Refuse(StatusCode::Unimplemented));
  standIn->Next(signIn, Fault::Refuse(StatusCode::Unavailable));
  Initialize();
  EXPECT_EQ(handler->UserId(), player);
  EXPECT_EQ(Asked(getVersion), 1u);
  EXPECT_EQ(standIn->WasAsked(signIn).back().request, R"(account { id: "former" } morvik_id: "analytics")");

  TestDevice other;  // an invalid answer is asked for again
  other.accounts.version = "nonsense";
  other.ComeFromEarlierRelease(false);
  EXPECT_FALSE(other.Initialize().IsSuccess());
  EXPECT_EQ(other.Asked(getVersion), 3u);
  EXPECT_EQ(other.Asked(signIn), 0u);

  TestDevice patient;  // the server does not answer
  patient.ComeFromEarlierRelease(false);
  patient.standIn->Next(getVersion, Fault::Slow(1000));
  EXPECT_TRUE(patient.Initialize().IsSuccess());
  EXPECT_TRUE(patient.log.Has("TimeoutError: Server version read timed out after 30000ms."));

  TestDevice behindProxy;  // the proxy resets the call
  behindProxy.ComeFromEarlierRelease(false);
  behindProxy.standIn->Next(getVersion, Fault::Refuse(StatusCode::Cancelled));
  EXPECT_TRUE(behindProxy.Initialize().IsSuccess());
}

TEST_F(EarlierRelease, TheSettingsCanOverrideTheCheckOfTheServersVersion) {
  using enum StickyIdPreviousDeviceIdMode;
  const std::pair<StickyIdPreviousDeviceIdMode, const char*> cases[] = {
      {Always, R"(account { id: "device" } morvik_id: "analytics" previous_device_id: "former")"},
      {LegacyIdOnly, R"(account { id: "former" } morvik_id: "analytics")"}};
  for (const auto& [mode, request] : cases) {
    TestDevice device;
    device.settings->stickyIdPreviousDeviceIdMode = mode;
    const std::string user = device.ComeFromEarlierRelease(false);
    device.Initialize();
    EXPECT_EQ(device.handler->UserId(), user);
    EXPECT_EQ(device.Asked(getVersion), 0u);
    EXPECT_EQ(device.standIn->WasAsked(signIn).back().request, request);
  }
}

// ---- a game with its own ids ----

class GameMigrator : public ILegacyDeviceMigrator {
 public:
  bool IsMigrationComplete() const override {
    if (isBroken) throw std::runtime_error("nobody knows");
    return isComplete;
  }
  std::string GetLegacyDeviceId() override { return id; }
  base::SharedTask<LegacyMigrationChoice> ResolveConflictAsync(LegacyAccountConflict asked,
                                                               base::CancellationToken) override {
    conflict = std::move(asked);
    if (thinkingMs) co_await base::Delay(thinkingMs);
    if (isClosed) throw base::Cancelled();
    if (!choice) throw std::runtime_error("no idea");
    co_return *choice;
  }
  void OnMigrationFinished(Result result) override { isComplete = result == Result::Migrated; }
  std::string id = "of the game";
  bool isComplete = false, isBroken = false, isClosed = false;
  std::int64_t thinkingMs = 0;
  std::optional<LegacyMigrationChoice> choice;
  LegacyAccountConflict conflict;
};

struct GameWithIds : EarlierRelease {
  GameWithIds() {
    LegacyDeviceMigratorRegistry::Register(migrator);
    Listen();
    gamePlayer = accounts.SignIn("of the game").UserId;
    const Session session = accounts.SignIn("device");
    player = session.UserId;
    keychain->SetString("nakama.token", session.Token);
    keychain->SetString("nakama.refresh_token", session.RefreshToken);
  }
  ~GameWithIds() { LegacyDeviceMigratorRegistry::Clear(); }
  const std::shared_ptr<GameMigrator> migrator = std::make_shared<GameMigrator>();
  std::string gamePlayer;
};

TEST_F(GameWithIds, TheMigratorChoosesWhichOfTwoAccountsIsKept) {
  Initialize();
  EXPECT_EQ(LastResult(), Result::Failed);
  EXPECT_EQ(attempts.back().FailureMessage, "ResolveConflictAsync threw: no idea");
  EXPECT_EQ(migrator->conflict.LegacyAccount.UserId, gamePlayer);
  migrator->choice = LegacyMigrationChoice::Abort;
  EXPECT_EQ(UserOfNextLaunch(), player);
  EXPECT_EQ(LastResult(), Result::Aborted);
  migrator->choice = LegacyMigrationChoice::KeepLegacyAccount;
  EXPECT_EQ(UserOfNextLaunch(), gamePlayer);
  EXPECT_EQ(LastResult(), Result::Migrated);
  EXPECT_FALSE(accounts.Has(player));
  EXPECT_EQ(FormerAccounts::SuccessorOf(player), gamePlayer);
  EXPECT_EQ(accounts.UserOf("device"), gamePlayer);
  EXPECT_TRUE(ThisDeviceIds::Collect(*identity, *settings).contains("of the game"));
  UserOfNextLaunch();
  EXPECT_EQ(attempts.size(), 3u);
}

TEST_F(GameWithIds, AMergeWithALostAnswerCountsIfItWasCompleted) {
  migrator->choice = LegacyMigrationChoice::KeepLegacyAccount;
  standIn->Next("nakama.api.AccountService/MergeAccount", Fault::Refuse(StatusCode::Unavailable));
  Initialize();
  EXPECT_EQ(handler->UserId(), player);
  EXPECT_EQ(LastResult(), Result::Failed);
  standIn->Next("nakama.api.AccountService/MergeAccount", Fault::Cut());
  EXPECT_EQ(UserOfNextLaunch(), gamePlayer);
  EXPECT_EQ(LastResult(), Result::Migrated);
}

TEST_F(GameWithIds, AMergeReceivedTwiceCountsAsCompleted) {
  migrator->choice = LegacyMigrationChoice::KeepLegacyAccount;
  standIn->Next("nakama.api.AccountService/MergeAccount", Fault::Twice());
  Initialize();
  EXPECT_EQ(handler->UserId(), gamePlayer);
  EXPECT_EQ(LastResult(), Result::Migrated);
}

TEST_F(GameWithIds, NoConflictIsRaisedWithoutASessionOfTheFormerId) {
  standIn->On<nakama::api::AuthenticateDeviceRequest, nakama::api::Session>(
      signIn, [](const auto&, auto&) { return nakama::api::Session(); });
  Initialize();
  EXPECT_EQ(handler->UserId(), player);
  EXPECT_EQ(attempts.back().FailureMessage, "Legacy device auth returned no session.");
  EXPECT_EQ(migrator->conflict.LegacyAccount.UserId, "");
}

TEST_F(GameWithIds, ASignInWithTheFormerIdThatTimesOutIsRepeatedAtTheNextLaunch) {
  migrator->choice = LegacyMigrationChoice::KeepActiveAccount;
  standIn->Next(signIn, Fault::Slow(1000));
  EXPECT_FALSE(Initialize().IsSuccess());
  EXPECT_TRUE(log.Has("Legacy migration device-auth timed out: Legacy device authentication timed out."));
  EXPECT_TRUE(attempts.empty());
  EXPECT_EQ(UserOfNextLaunch(), player);
  EXPECT_EQ(migrator->conflict.ActiveAccount.UserId, player);
}

TEST_F(GameWithIds, AMissingDescriptionOfTheOtherAccountHardlyDelaysTheQuestion) {
  migrator->choice = LegacyMigrationChoice::Abort;
  standIn->Next(getAccount, {}, 1);  // for the signed-in account
  standIn->Next(getAccount, Fault::Slow(1000));
  const double begun = base::Uptime();
  Initialize();
  EXPECT_EQ(LastResult(), Result::Aborted);
  EXPECT_FALSE(standIn->HasFaultsLeft());
  EXPECT_LT(base::Uptime() - begun, 10);
}

TEST_F(GameWithIds, AClosedQuestionCancelsTheStartAndIsRepeated) {
  migrator->isClosed = true;
  EXPECT_EQ(Initialize().Result, NakamaInitResult::Cancelled);
  EXPECT_TRUE(attempts.empty());
  migrator->isClosed = false;
  migrator->choice = LegacyMigrationChoice::KeepLegacyAccount;
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_EQ(handler->UserId(), gamePlayer);
}

TEST_F(GameWithIds, AFailingMigratorIsSkippedInThisLaunch) {
  migrator->isBroken = true;
  Initialize();
  EXPECT_EQ(handler->UserId(), player);
  EXPECT_TRUE(attempts.empty());
  const std::size_t told = log.text.find("skipping it for this attempt.");
  EXPECT_NE(told, log.text.npos);
  EXPECT_EQ(log.text.find("skipping it for this attempt.", told + 1), log.text.npos) << "once is enough";
}

TEST_F(GameWithIds, AFormerIdThatIsKnownLateStillLeadsToThePlayer) {
  migrator->id = "";
  player = ComeFromEarlierRelease(false);
  identity->deviceId = identity->formerId = "";
  standIn->Next("nakama.api.Nakama/Echo", Fault::Slow(2));
  const auto starting = handler->InitializeAsync();
  time.Pass(1);
  time.WaitFor(handler->EnsureFreshSessionAsync());  // requests the former id
  identity->deviceId = "today's";
  identity->formerId = "former";
  EXPECT_TRUE(time.Finish(starting).IsSuccess());
  EXPECT_EQ(handler->UserId(), player);
}

TEST_F(GameWithIds, AnAnswerOfTheMigratorAfterASignOutIsIgnored) {
  migrator->choice = LegacyMigrationChoice::Abort;
  migrator->thinkingMs = 10000;
  const auto starting = handler->InitializeAsync();
  time.Pass(1);
  ASSERT_EQ(migrator->conflict.LegacyAccount.UserId, gamePlayer);
  time.Finish(server->GetClient<IAccountClient>()->UnlinkDeviceAsync("device", true, {}));
  handler->Logout();
  Initialize();
  EXPECT_EQ(LastResult(), Result::Migrated);
  time.Pass(10);
  EXPECT_TRUE(starting.HasEnded() && migrator->isComplete);
}

TEST_F(GameWithIds, ThePlayerReturnsWithoutASessionEvenIfTheCurrentIdIsTaken) {
  LoseSession();
  for (int launch = 1; launch <= 2; ++launch) {
    EXPECT_EQ(UserOfNextLaunch(), gamePlayer);
    EXPECT_EQ(LastResult(), Result::BlockedByDeviceIdOwner);
  }
  EXPECT_EQ(accounts.UserOf("device"), player);
  EXPECT_FALSE(engine::Preferences::Has("nakama.sticky_id.blocked_for"));
}

TEST_F(GameWithIds, MayKeepTheActiveAccount) {
  migrator->choice = LegacyMigrationChoice::KeepActiveAccount;
  Initialize();
  EXPECT_EQ(handler->UserId(), player);
  EXPECT_EQ(accounts.UserOf("of the game"), player);
  EXPECT_FALSE(accounts.Has(gamePlayer));
}
}  // namespace
