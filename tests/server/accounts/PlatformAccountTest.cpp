// The platform's account is no longer the one to which the player's account was linked.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "sdk/identity/GoogleSignInUserAuthProvider.h"
#include "sdk/identity/SimulatedGoogleSignIn.h"
#include "server/accounts/NakamaApiService.h"
#include "server/accounts/UnsyncedChangesBeforeLogout.h"
#include "server/accounts/platform/PlatformAccountChangeResolution.h"
#include "tests/server/support/TestDevice.h"
#include "tests/server/support/TestPlatformChange.h"

using namespace server;
using testing::ElementsAre;
using testing::IsEmpty;
using Decision = PlatformAccountChangeDecision;
using Status = PlatformAccountSwitchStatus;

namespace {
constexpr auto google = NakamaLoginType::GoogleSignIn;
// The value under this key is the player's user ID, a line break and the platform user ID, for
// example ben's ID followed by "\nben" after a switch to him.
constexpr auto record = "nakama.platform_account.GoogleSignIn";
constexpr auto signInByGoogle = "nakama.api.Nakama/AuthenticateGoogle";
constexpr auto link = "nakama.api.AccountService/LinkDevice";
constexpr auto unlink = "nakama.api.AccountService/UnlinkDeviceV2";

// Each test starts with a mismatch: the player is signed in as anna, whose record names the Google
// account "anna", while the platform already reports "ben". ben has an account of his own on the
// server, so a switch has somewhere to go.
struct PlatformAccount : testing::Test, TestDevice {
  PlatformAccount() {
    Initialize();
    anna = handler->UserId();
    LinkGoogle("anna");
    // This goes straight to the API client and not through the handler, so the account comes into
    // being while anna stays signed in.
    ben = time.Finish(server->GetClient<INakamaApiClient>()->AuthenticateGoogleAsync("ben"))->UserId;
    identity->googleId = "ben";
  }
  void LinkGoogle(const std::string& person) {
    // RecordAsync is given no platform user ID, so the simulated platform has to report this
    // person before the record is made.
    identity->googleId = person;
    time.Finish(server->GetClient<IAccountClient>()->LinkGoogleAsync(person));
    time.Finish(handler->PlatformAccounts()->RecordAsync(google, handler->UserId()));
  }
  // The handlers are added after the launch and before Initialize, because the start itself raises
  // these events. What they note piles up in noticed over several launches until a test clears it.
  void Begin() {
    Launch();
    handler->OnPlatformAccountChanged().Add("test", [this](const PlatformAccountCheck& change) {
      noticed.push_back(change.StoredPlatformUserId + " to " + change.CurrentPlatformUserId);
    });
    handler->OnPlatformAccountSwitchedAtBoot().Add("test", [this](NakamaLoginType) { noticed.push_back("switched"); });
  }
  std::string UserOfNextLaunch() {
    Begin();
    Initialize();
    // Whatever became of a switch, the start must not leave the gate occupied.
    EXPECT_TRUE(handler->SwitchGate()->IsIdle());
    return handler->UserId();
  }
  std::string anna, ben;
  std::vector<std::string> noticed;
  TestPlatformChange game;
};

// Deferring does not touch the record, so the same change is reported again at the next launch.
// The three launches after noticed is cleared must report nothing: the platform account matches
// the record, is empty, or is not checked because the setting is off.
TEST_F(PlatformAccount, AChangeIsReportedAndThePlayerStaysSignedIn) {
  EXPECT_EQ(UserOfNextLaunch(), anna);
  EXPECT_THAT(noticed, ElementsAre("anna to ben"));
  game.Decide(Decision::Defer);
  EXPECT_EQ(UserOfNextLaunch(), anna);
  EXPECT_THAT(noticed, ElementsAre("anna to ben", "anna to ben"));
  noticed.clear();
  identity->googleId = "anna";
  EXPECT_EQ(UserOfNextLaunch(), anna);
  identity->googleId = "";  // unknown account
  EXPECT_EQ(UserOfNextLaunch(), anna);
  settings->platformAccountCheckEnabled = false;
  identity->googleId = "ben";
  EXPECT_EQ(UserOfNextLaunch(), anna);
  EXPECT_THAT(noticed, IsEmpty());
}

TEST_F(PlatformAccount, TheGameCanSwitchThePlayerToTheNewPlatformAccount) {
  game.Decide(Decision::SwitchToPlatformAccount);
  EXPECT_EQ(UserOfNextLaunch(), ben);
  EXPECT_EQ(known.back(), ben);
  // A change that is followed raises only the switch event; the report "anna to ben" is for
  // changes that remain open.
  EXPECT_THAT(noticed, ElementsAre("switched"));
  EXPECT_EQ(accounts.UserOf("device"), ben);
  EXPECT_EQ(keychain->GetString(record), ben + "\nben");
  EXPECT_EQ(UserOfNextLaunch(), ben);
  // The record now names ben for ben's account, so the second launch finds no difference and the
  // game is not asked again.
  EXPECT_EQ(game.asked, 1);
  handler->Logout();
  EXPECT_FALSE(keychain->HasKey(record));
}

// The game still shows anna while ben is being signed in.
TEST_F(PlatformAccount, ADeletionRequestedDuringTheSwitchDeletesNobodyElse) {
  const auto api = std::make_shared<NakamaApiService>(Needs());
  std::string meant;
  handler->OnPostAuthentication().Add("test", [&](const std::string&, bool, const auto&) -> base::SharedTask<> {
    // This runs in the middle of the switch and keeps the ID that the game would pass to a
    // deletion at that moment.
    meant = api->UserIdTheGameKnows();
    co_return;
  });
  const auto switching = std::make_shared<PlatformAccountSwitch>(Needs());
  const PlatformAccountCheck change{google, PlatformAccountStatus::Changed, anna, "anna", "ben"};
  ASSERT_EQ(time.Finish(switching->SwitchAsync(change, true)).Result.Status, Status::Switched);
  EXPECT_EQ(meant, anna);
  // By now ben is signed in while the request names anna. It must not be carried out on the
  // current session, and so both accounts survive.
  EXPECT_NE(time.Finish(api->DeleteAccountAndSignOutAsync(meant, {})).Status, DeleteAccountAndSignOutStatus::Deleted);
  EXPECT_TRUE(accounts.Has(anna) && accounts.Has(ben));
}

TEST_F(PlatformAccount, AFailedSwitchLeavesThePlayerInTheFormerAccount) {
  game.Decide(Decision::SwitchToPlatformAccount);
  // Two methods with three faults each make six launches, and each must report the change once,
  // hence the six entries expected below. The count of 9 makes repeated calls fail too, and
  // CalmDown removes what is left of it before the next launch.
  for (const char* method : {signInByGoogle, unlink}) {
    for (const Fault& fault : {Fault::Refuse(StatusCode::Unavailable), Fault::Cut(), Fault::Slow(100)}) {
      standIn->Next(method, fault, 9);
      EXPECT_EQ(UserOfNextLaunch(), anna) << method;
      EXPECT_EQ(accounts.UserOf("device"), anna) << method;
      standIn->CalmDown();
    }
  }
  EXPECT_EQ(noticed.size(), 6u);
  standIn->Next(link, Fault::Refuse(StatusCode::Unavailable));  // then the stored session belongs to ben
  EXPECT_EQ(UserOfNextLaunch(), ben);
  EXPECT_EQ(UserOfNextLaunch(), ben);
}

TEST_F(PlatformAccount, NoSwitchIfThisDeviceIsTheAccountsOnlyLogin) {
  // The link is removed on the server only, so the local record still shows a change and the
  // switch is attempted. The server then refuses to unlink the device, which would leave anna
  // without a login.
  time.Finish(server->GetClient<IAccountClient>()->UnlinkGoogleAsync());
  game.Decide(Decision::SwitchToPlatformAccount);
  EXPECT_EQ(UserOfNextLaunch(), anna);
  EXPECT_EQ(accounts.UserOf("device"), anna);
  EXPECT_TRUE(log.Has("returned FailureOnlyLoginMethod"));
}

// The record names "somebody" although the platform account "anna" belongs to the player who is
// signed in. Following the change therefore leads back to the same account: the record is
// rewritten, nothing is reported and the device is never unlinked.
TEST_F(PlatformAccount, AWrongRecordIsCorrectedWithoutASwitch) {
  identity->googleId = "anna";
  handler->PlatformAccounts()->Record(google, anna, "somebody");
  game.Decide(Decision::SwitchToPlatformAccount);
  EXPECT_EQ(UserOfNextLaunch(), anna);
  EXPECT_EQ(keychain->GetString(record), anna + "\nanna");
  EXPECT_THAT(noticed, IsEmpty());
  EXPECT_EQ(Asked(unlink), 0u);
}

TEST_F(PlatformAccount, ASwitchIsAbandonedWhenTheAccountChangesMeanwhile) {
  game.Decide(Decision::SwitchToPlatformAccount);
  // The game was asked about a change to ben, but by the time it has answered the platform reports
  // a third account, so its decision no longer applies.
  game.meanwhile = [this] { identity->googleId = "carla"; };  // changes again
  EXPECT_EQ(UserOfNextLaunch(), anna);
  EXPECT_TRUE(log.Has("PlatformAccountChangedAgain"));
  identity->googleId = "ben";

  std::shared_ptr<void> call;
  // The call counts as running for as long as the returned pointer is held, and a switch may not
  // start beside it. The gate still has to be idle after this launch, so IsIdle does not count
  // account calls.
  game.meanwhile = [&] { call = handler->SwitchGate()->BeginAccountCall(); };
  EXPECT_EQ(UserOfNextLaunch(), anna);
  EXPECT_TRUE(log.Has("AccountCallInProgress"));
  call = nullptr;

  game.meanwhile = nullptr;
  // The player signs out while one of the three calls of a switch is under way: the call takes 2,
  // and the sign-out comes after 1. An answer that arrives later must neither sign anybody in nor
  // keep the gate occupied.
  for (const char* method : {signInByGoogle, unlink, link}) {
    standIn->Next(method, Fault::Slow(2));
    Begin();
    const auto starting = handler->InitializeAsync();
    time.Pass(1);
    handler->Logout();
    time.WaitFor(starting);
    // Leaves time for late answers, which could otherwise undo the sign-out after the checks.
    time.Pass(20);
    EXPECT_FALSE(handler->IsAuthenticated()) << method;
    EXPECT_TRUE(handler->SwitchGate()->IsIdle()) << method;
    EXPECT_TRUE(accounts.Has(anna) && accounts.Has(ben));
    // Restores the mismatch for the next round. anna comes back by Google and not by the device,
    // whose link depends on how far the interrupted switch got.
    identity->googleId = "anna";
    handler->ReplaceSession(time.Finish(server->GetClient<INakamaApiClient>()->AuthenticateGoogleAsync("anna")));
    handler->PlatformAccounts()->Record(google, anna, "anna");
    identity->googleId = "ben";
  }
}

TEST_F(PlatformAccount, TheAccountIsKeptIfTheGameDoesNotDecide) {
  settings->platformAccountDecisionTimeoutMs = 2000;
  // Without a decision the resolver stays pending, so the limit of 2000 ms ends the wait and
  // cancels it.
  game.Decide(std::nullopt);
  EXPECT_EQ(UserOfNextLaunch(), anna);
  EXPECT_TRUE(log.Has("did not decide within 2000 ms") && game.wasCancelled);
  settings->platformAccountDecisionTimeoutMs = 0;
  // A TimeoutError from the game's own code must be logged as a failure of the resolver and not be
  // mistaken for the expired decision limit. The player stays and the change is reported in both
  // cases.
  game.meanwhile = [] { throw base::TimeoutError("of the game's own"); };
  EXPECT_EQ(UserOfNextLaunch(), anna);
  EXPECT_TRUE(log.Has("The platform account change resolver threw"));
  EXPECT_THAT(noticed, ElementsAre("anna to ben", "anna to ben"));
}

TEST_F(PlatformAccount, ChangesAreDecidedOneByOneUntilOneIsFollowed) {
  constexpr auto email = NakamaLoginType::EmailCode;  // no platform signs players in with it
  const auto resolve = [&](const std::vector<NakamaLoginType>& changed) {
    PlatformAccountChangeResolution::Checks changes;
    for (const NakamaLoginType type : changed) {
      // The changes carry a wrong recorded ID, so what matters is the account to which the current
      // platform user leads.
      changes.push_back({type, PlatformAccountStatus::Changed, anna, "somebody", identity->googleId});
    }
    const auto resolution = std::make_shared<PlatformAccountChangeResolution>(Needs());
    return time.Finish(resolution->ResolveAsync(handler->CurrentSession(), changes, {}));
  };
  game.Decide(Decision::SwitchToPlatformAccount);
  identity->googleId = "anna";
  // Google leads to anna herself, so this change is settled by correcting the record. The e-mail
  // change cannot be followed and stays unresolved. The game has been asked twice so far.
  const auto stayed = resolve({google, email});
  ASSERT_EQ(stayed.Unresolved.size(), 1u) << "for the other account, only the record had to be corrected";
  EXPECT_EQ(stayed.Unresolved[0].LoginType, email);

  identity->googleId = "ben";
  // The first e-mail change cannot be followed, the Google change is, and the last one is dropped
  // without a question because it concerned the former player. That makes two more questions, four
  // in all.
  const auto followed = resolve({email, google, email});
  EXPECT_EQ(game.asked, 4);
  EXPECT_THAT(followed.Unresolved, IsEmpty());
  EXPECT_EQ(handler->UserId(), ben);
  // During a start the new player is held back until the boot announces him, and the gate becomes
  // idle only with CompleteBootAnnounce.
  EXPECT_TRUE(handler->SwitchGate()->HasUnannouncedPlayer());
  followed.CompleteBootAnnounce();
  EXPECT_TRUE(handler->SwitchGate()->IsIdle());
}

TEST_F(PlatformAccount, ASwitchInARunningGameIsAnnounced) {
  const auto change = [&](PlatformAccountStatus status) {
    const auto switching = std::make_shared<PlatformAccountSwitch>(Needs());
    return time.Finish(switching->SwitchAsync({google, status, anna, "anna", "ben"}, true)).Result;
  };
  // The same request gives three results: nothing happens for an unchanged account, the second
  // call switches, and the third is rejected because it still expects anna while the session is
  // ben's. No separate announcement is needed here for the gate to become idle.
  EXPECT_EQ(change(PlatformAccountStatus::Unchanged).Status, Status::NotChanged);
  EXPECT_EQ(change(PlatformAccountStatus::Changed).Status, Status::Switched);
  EXPECT_EQ(known.back(), ben);
  EXPECT_EQ(change(PlatformAccountStatus::Changed).Status, Status::SessionChanged);
  EXPECT_TRUE(handler->SwitchGate()->IsIdle());
}

TEST_F(PlatformAccount, ASilentUploadDelaysASwitchForALimitedTime) {
  struct Silent : IUnsyncedChangesSource {
    bool HasUnsyncedChanges() override { return true; }
    // The upload stays pending until the test completes it, so the switch can only go on by giving
    // up the wait. It then has to report the unsynced data as discarded.
    base::FreeTask<> UploadBeforeLogoutAsync(base::CancellationToken) override { return answer.Task(); }
    const base::SharedCompletion<> answer;
  };
  const auto silent = std::make_shared<Silent>();
  UnsyncedChangesBeforeLogout::Add(silent);
  const auto switching = std::make_shared<PlatformAccountSwitch>(Needs());
  const double begun = base::Uptime();
  const PlatformAccountCheck change{google, PlatformAccountStatus::Changed, anna, "anna", "ben"};
  const PlatformAccountSwitchResult result = time.Finish(switching->SwitchAsync(change, true)).Result;
  EXPECT_EQ(result.Status, Status::Switched);
  EXPECT_TRUE(result.UnsyncedDataDiscarded);
  EXPECT_LT(base::Uptime() - begun, 6);
  silent->answer.TrySucceed();
}

TEST_F(PlatformAccount, AFailedSwitchReportsWhetherTheDeviceLinkIsLost) {
  // The unlink call takes too long, and the device is then linked to anna again. With 0 failing
  // links this succeeds and nothing is lost; with 1 it is refused, and the result has to say so.
  // anna stays signed in either way.
  for (const int failingLinks : {0, 1}) {
    standIn->Next(unlink, Fault::Slow(100));
    standIn->Next(link, Fault::Refuse(StatusCode::Unavailable), failingLinks);
    const auto switching = std::make_shared<PlatformAccountSwitch>(Needs());
    const PlatformAccountCheck change{google, PlatformAccountStatus::Changed, anna, "anna", "ben"};
    const PlatformAccountSwitchResult result = time.Finish(switching->SwitchAsync(change, true)).Result;
    EXPECT_EQ(result.Status, Status::DeviceUnlinkFailed);
    EXPECT_EQ(result.DeviceLinkLost, failingLinks > 0);
    EXPECT_EQ(handler->UserId(), anna);
  }
}

TEST_F(PlatformAccount, TokensRenewedDuringTheSwitchAreKept) {
  // The refusal as Unauthenticated makes the client renew its tokens in the middle of the switch.
  // If the switch then stored the tokens it had started with, the refresh below would use an
  // outdated one.
  standIn->Next(link, Fault::Refuse(StatusCode::Unauthenticated));
  const auto switching = std::make_shared<PlatformAccountSwitch>(Needs());
  const PlatformAccountCheck change{google, PlatformAccountStatus::Changed, anna, "anna", "ben"};
  EXPECT_EQ(time.Finish(switching->SwitchAsync(change, true)).Result.Status, Status::Switched);
  EXPECT_EQ(known.back(), ben);
  EXPECT_NE(time.Finish(handler->EnsureFreshSessionAsync()), nullptr);  // uses the newest refresh token
  EXPECT_EQ(handler->RecoveryDiagnostics()->Latest().LastPath, SessionRecoveryDebugPath::Refresh);
}

TEST_F(PlatformAccount, TokensRenewedDuringTheDecisionAreKept) {
  game.Decide(Decision::SwitchToPlatformAccount);
  const SessionRef newer = time.Finish(server->GetClient<INakamaApiClient>()->AuthenticateGoogleAsync("anna"));
  // The session is replaced by a newer one of the same player while the game decides. The switch
  // then fails at the unlink, and falling back must keep this session and not the one from before
  // the question.
  game.meanwhile = [&] { handler->ReplaceSession(newer); };
  standIn->Next(unlink, Fault::Refuse(StatusCode::Unavailable), 9);
  EXPECT_EQ(UserOfNextLaunch(), anna);
  EXPECT_EQ(handler->CurrentSession(), newer);
}

TEST_F(PlatformAccount, ASignOutInTheHandlerOfAChangeCancelsTheStart) {
  Begin();
  // The sign-out happens inside the event that the start raises, so the start has to notice it
  // after the handlers have run and must not report success.
  handler->OnPlatformAccountChanged().Add("game", [this](const auto&) { handler->Logout(); });
  EXPECT_EQ(Initialize().Result, NakamaInitResult::Cancelled);
}

TEST_F(PlatformAccount, NoChangeIsReportedForAPlayerWhoHasSignedOut) {
  game.Decide(Decision::Defer);
  const SessionRef next = time.Finish(server->GetClient<INakamaApiClient>()->AuthenticateGoogleAsync("ben"));
  // ben takes over while the decision about anna is pending. The deferred change concerned her, so
  // nothing may be reported to him.
  game.meanwhile = [&] { handler->ReplaceSession(next); };
  EXPECT_EQ(UserOfNextLaunch(), ben);
  EXPECT_THAT(noticed, IsEmpty());
}

// ---- the record ----

TEST(PlatformAccountRecord, BelongsToOnePlayerAndIsDeletedIfUnreadable) {
  const base::LogCapture log;
  const auto keychain = std::make_shared<TestKeychain>();
  const PlatformAccountRecordStore store(keychain);
  // The platform ID contains a line break itself, so only the first break separates it from the
  // player. Saving an empty ID leaves the existing record as it is.
  store.Save(google, "1", "a\nb");
  store.Save(google, "1", "");
  EXPECT_EQ(store.TryRead(google, "1"), "a\nb");
  EXPECT_EQ(store.TryRead(google, "2"), std::nullopt);
  EXPECT_THAT(store.RecordedFor("2"), IsEmpty());
  // Reading for player "2" found nothing, yet the record of player "1" must survive it.
  EXPECT_THAT(store.RecordedFor("1"), ElementsAre(google));
  // The three values lack the separator, the player and the platform ID in turn. Reading any of
  // them deletes the record.
  for (const char* value : {"1", "\na", "1\n"}) {
    keychain->SetString(record, value);
    EXPECT_THAT(store.RecordedFor("1"), IsEmpty());
    EXPECT_FALSE(keychain->HasKey(record));
  }
}

TEST_F(PlatformAccount, IsNotRecordedAfterAnUnlinkASignOutOrATimeout) {
  struct Slow : IPlatformAccountSource {
    base::SharedTask<std::string> GetCurrentPlatformUserIdAsync(int, base::CancellationToken token) override {
      // Cancelling the token runs a callback that throws, which must not disturb the tracker. The
      // registration is stored so that the callback stays in place.
      broken = token.OnCancelled([] { throw base::InvalidOperation("broken"); });
      return answer.Task();
    }
    base::SharedCompletion<std::string> answer;
    base::CancellationRegistration broken;
  };
  const auto source = std::make_shared<Slow>();
  const auto tracker = std::make_shared<PlatformAccountTracker>(
      PlatformAccountRecordStore(keychain), [=](NakamaLoginType) { return source; }, settings);
  for (const bool signsOut : {false, true}) {
    source->answer = base::SharedCompletion<std::string>();
    const auto recording = tracker->RecordAsync(google, "1");
    // The record is given up while the platform is still being read. The answer comes afterwards
    // and must not bring the record back.
    signsOut ? tracker->Clear() : tracker->Forget(google);
    source->answer.TrySucceed("a");
    time.Finish(recording);
    EXPECT_FALSE(keychain->HasKey(record)) << signsOut;
  }
  // The rounds above have deleted the record, and a check covers recorded logins only. The source
  // still has its answer "a", so this call saves a new record before the source falls silent.
  time.Finish(tracker->RecordAsync(google, "1"));
  source->answer = base::SharedCompletion<std::string>();
  EXPECT_EQ(time.Finish(tracker->CheckRecordedAsync("1")).at(0).Status, PlatformAccountStatus::Unknown);
  EXPECT_TRUE(log.Has("not readable within 3000 ms"));
  source->answer.TrySucceed("a");  // too late
}

TEST_F(PlatformAccount, IsComparedEvenIfThePlatformRestoresItsLoginLate) {
  struct Late : IPlatformAccountSource {
    base::SharedTask<std::string> GetCurrentPlatformUserIdAsync(int budgetMs, base::CancellationToken token) override {
      co_await base::Delay(std::min(budgetMs, 1000), token);
      // With a budget of 3000 ms the source waits 1000 ms and reports "ben". With 500 ms it would
      // give up after 500 and report nothing, and the change from the recorded "anna" would go
      // unnoticed.
      co_return budgetMs < 1000 ? "" : "ben";
    }
  };
  const auto tracker = std::make_shared<PlatformAccountTracker>(
      PlatformAccountRecordStore(keychain), [](NakamaLoginType) { return std::make_shared<Late>(); }, settings);
  EXPECT_EQ(time.Finish(tracker->CheckRecordedAsync(anna)).at(0).Status, PlatformAccountStatus::Changed);
}

TEST_F(PlatformAccount, IsUnknownWhenItsSourceThrows) {
  const auto tracker = std::make_shared<PlatformAccountTracker>(
      PlatformAccountRecordStore(keychain),
      [](NakamaLoginType) -> std::shared_ptr<IPlatformAccountSource> { throw base::IoError("no store"); }, settings);
  EXPECT_EQ(time.Finish(tracker->CheckRecordedAsync(anna)).at(0).Status, PlatformAccountStatus::Unknown);
  EXPECT_TRUE(log.Has("Reading the GoogleSignIn platform account failed: no store"));
}
TEST(GooglePeople, HaveTheSameAccountOnAnyDevice) {
  TestDevice device;
  device.Initialize();
  // This setting and the simulated answer are static and outlive the test, so both are put back at
  // the end.
  sdk::GoogleSignInAuthConfig::WebClientId = "client";
  auto& answer = sdk::SimulatedGoogleSignIn::Debug::answer;
  answer = sdk::SimulatedGoogleSignIn::Answer::FirstPerson;
  std::shared_ptr<sdk::GoogleSignInUserAuthProvider> provider;
  // Resetting the static SDK state and creating a new provider stands for a fresh installation, so
  // the token comes from a new sign-in.
  const auto tokenOfNewDevice = [&] {
    sdk::GoogleSignInUserAuthProvider::ResetSdkConfigurationState();
    provider = std::make_shared<sdk::GoogleSignInUserAuthProvider>(std::make_shared<sdk::SimulatedGoogleSignIn>());
    return device.time.Finish(provider->AuthenticateAsync()).UserAuthInfo->Token;
  };
  const auto signIn = [&](const std::string& token) {
    return device.time.Finish(device.server->GetClient<INakamaApiClient>()->AuthenticateGoogleAsync(token))->UserId;
  };
  const std::string first = tokenOfNewDevice();
  device.time.WaitFor(device.server->GetClient<IAccountClient>()->LinkGoogleAsync(first));
  const std::string second = tokenOfNewDevice();
  // The tokens differ but lead to the same account, so the account depends on the person and not
  // on the token's text.
  EXPECT_NE(second, first);
  EXPECT_EQ(signIn(second), device.handler->UserId());
  provider->ClearCache();
  answer = sdk::SimulatedGoogleSignIn::Answer::SecondPerson;
  EXPECT_NE(signIn(tokenOfNewDevice()), device.handler->UserId());
  answer = sdk::SimulatedGoogleSignIn::Answer::FirstPerson;
  sdk::GoogleSignInAuthConfig::WebClientId.clear();
}

}  // namespace
