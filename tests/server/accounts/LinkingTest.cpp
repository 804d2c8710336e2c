// How logins are linked, and what the device remembers of them.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "sdk/core/MorvikTevlaServices.h"
#include "server/accounts/NakamaApiService.h"
#include "server/accounts/platform/PlatformAccountSwitch.h"
#include "server/auth/GoogleAuthenticators.h"
#include "tests/server/support/MemoryStorage.h"
#include "tests/server/support/TestDevice.h"

using namespace server;
using testing::ElementsAre;

namespace {
using Group = AuthIdentityGroup;
using Type = NakamaLoginType;
using Status = LinkOrMergeStatus;
using Trigger = GoogleMigrationTrigger;
constexpr auto linkGoogle = "nakama.api.AccountService/LinkGoogle";

struct Tracker : INakamaEventTracker {
  void TrackAccountLinkSuccess(Type type) override { said = NakamaLoginTypeNames::ToName(type) + " linked"; }
  void TrackAccountLinkFailed(Type, const AccountLinkFailure& failure) override {
    said = failure.Reason + " " + failure.ErrorCode;
  }
  std::string said;
};

struct Linking : testing::Test, TestDevice, IAccountConflictResolver {
  Linking() {
    trackers->Register(tracker);
    sdk::MorvikTevlaServices::Add<IStorageService>(storage);
    linking->Start();
    identity->googleId = "anna";
    Initialize();
    time.Pass(1);
  }
  ~Linking() { sdk::MorvikTevlaServices::Clear(); }

  base::SharedTask<AccountConflictChoice> ResolveAsync(AccountConflict asked, base::CancellationToken) override {
    conflict = asked;
    co_return choice;
  }
  LinkOrMergeResult Link(Type type = Type::GoogleSignIn) {
    const auto resolver = std::shared_ptr<IAccountConflictResolver>(this, [](auto*) {});
    const auto result = time.Finish(linking->LinkOrMerge().LinkOrMergeAccountAsync(type, resolver, {}));
    time.Pass(1);
    return result;
  }
  std::string Remembered() const { return storage->Flushed(StorageType::Of<LinkedAuthProvidersCache>()); }
  AccountConflictChoice choice = AccountConflictChoice::Abort;
  AccountConflict conflict;
  void Remember(const char* json) { storage->Put(StorageType::Of<LinkedAuthProvidersCache>(), json); }

  const std::shared_ptr<MemoryStorage> storage = std::make_shared<MemoryStorage>();
  const std::shared_ptr<NakamaTrackerRegistry> trackers = std::make_shared<NakamaTrackerRegistry>();
  const std::shared_ptr<Tracker> tracker = std::make_shared<Tracker>();
  const std::shared_ptr<AccountLinking> linking =
      std::make_shared<AccountLinking>(AccountNeeds{.handler = handler,
                                                    .server = server,
                                                    .identityService = identity,
                                                    .settings = settings,
                                                    .trackerRegistry = trackers});
};

TEST_F(Linking, EachFailureIsReportedWithItsReason) {
  struct Case {
    const char* platformError;  // null: the platform provides a token
    Fault fault;
    Type type;
    Status status;
    const char* said;
  };
  const auto refuse = [](StatusCode code, const char* text = "no") { return Fault::Refuse(code, text); };
  const Case cases[] = {
      {"FAILED TO RETRIEVE the token", {}, Type::GoogleSignIn, Status::Failed, "NoPlatformToken "},
      {"No session to restore.", {}, Type::GoogleSignIn, Status::Failed, "NotSignedIn "},
      {"The player CANCELLED it.", {}, Type::GoogleSignIn, Status::Aborted, ""},
      {"", {}, Type::GoogleSignIn, Status::Failed, "Unknown "},
      {nullptr, refuse(StatusCode::Internal), Type::GoogleSignIn, Status::Failed, "Server Internal"},
      {nullptr, refuse(StatusCode::Unavailable, "dns error"), Type::GoogleSignIn, Status::Failed,
       "Network Unavailable"},
      {nullptr, Fault::Slow(3600), Type::GoogleSignIn, Status::Failed, "Server DeadlineExceeded"},
      {nullptr, refuse(StatusCode::Cancelled), Type::GoogleSignIn, Status::Failed, "Server Cancelled"},
      {nullptr, refuse(StatusCode::AlreadyExists), Type::GoogleSignIn, Status::Aborted, ""},
      {nullptr, {}, Type::Device, Status::Failed, ""},
      {nullptr, {}, Type::EmailCode, Status::Failed, ""},
      {nullptr, {}, Type::Apple, Status::Failed, ""},
      {nullptr, {}, Type::GoogleSignIn, Status::Linked, "GoogleSignIn linked"},
  };
  for (const Case& one : cases) {
    tracker->said.clear();
    identity->googleId = one.platformError ? "" : "anna";
    if (one.platformError) identity->platformError = one.platformError;
    if (one.fault.kind != Fault::Kind::None) standIn->Next(linkGoogle, one.fault);
    EXPECT_EQ(Link(one.type).Status, one.status) << one.said;
    EXPECT_EQ(tracker->said, one.said);
    EXPECT_EQ(Remembered().find("GoogleSignIn") != std::string::npos, one.status == Status::Linked);
  }
  trackers->NotifyAccountLinkFailed(Type::Apple, {.Reason = ""});
  EXPECT_EQ(tracker->said, "Unknown ");
  server->UnregisterClient<IAccountClient>();
  EXPECT_EQ(Link().Status, Status::Failed);
  EXPECT_EQ(tracker->said, "Unknown InvalidOperation");
}

TEST_F(Linking, ALinkSucceedsWhileTheSignInIsStillEnding) {
  for (const bool isAnotherPlayer : {false, true}) {
    handler->Logout();
    if (!isAnotherPlayer) linking->OnSessionEnded();
    if (isAnotherPlayer) identity->deviceId = identity->formerId = identity->googleId = "ben";
    const base::SharedCompletion<> busy;  // for the new player's data
    handler->OnPostAuthentication().RemoveAll();
    handler->OnPostAuthentication().Add("busy", [busy](const auto&...) { return busy.Task(); });
    const auto signingIn = handler->StartAuthentificationForDevice();
    time.Pass(1);
    ASSERT_TRUE(handler->IsAuthenticated() && !signingIn.HasEnded());
    standIn->Next(linkGoogle, Fault::Slow(5));
    const auto link = linking->Links().LinkAccountAsync(Type::GoogleSignIn, {});
    time.Pass(1);
    busy.TrySucceed();
    EXPECT_EQ(time.Finish(link), LinkResult::Success) << isAnotherPlayer;
    EXPECT_TRUE(signingIn.HasSucceeded());
  }
}

TEST_F(Linking, MissingArgumentsAreNamed) {
  const auto missing = [&](auto AccountNeeds::* field) -> std::string {
    AccountNeeds needs = Needs();
    needs.*field = nullptr;
    try {
      NakamaApiService api(needs);
    } catch (const base::ArgumentNullError& error) {
      return error.parameter;
    }
    return "nothing";
  };
  EXPECT_EQ(missing(&AccountNeeds::server), "server");
  EXPECT_EQ(missing(&AccountNeeds::settings), "settings");
  EXPECT_EQ(missing(&AccountNeeds::identityService), "identityService");
  EXPECT_EQ(missing(&AccountNeeds::handler), "authHandler");
}

TEST_F(Linking, IsRefusedDuringAPlatformAccountSwitch) {
  const SessionRef other = time.Finish(server->GetClient<INakamaApiClient>()->AuthenticateGoogleAsync("ben"));
  const auto resolver = std::shared_ptr<IAccountConflictResolver>(this, [](auto*) {});
  const auto linkDuring = [&](const std::function<void(const base::CancellationSource&)>& meanwhile) {
    const auto gate = handler->SwitchGate();
    time.Finish(gate->EnterAsync({}));
    const base::CancellationSource stop;
    const auto call = linking->LinkOrMerge().LinkOrMergeAccountAsync(Type::GoogleSignIn, resolver, stop.Token());
    time.Pass(1);
    EXPECT_TRUE(gate->IsAccountCallHeld());
    meanwhile(stop);
    const LinkOrMergeResult result = time.Finish(call);
    if (!gate->IsIdle()) gate->Exit();
    EXPECT_FALSE(gate->IsAccountCallHeld());
    return result;
  };
  EXPECT_THAT(linkDuring([](auto&) {}).ErrorMessage, testing::StartsWith("A platform account switch"));
  EXPECT_EQ(linkDuring([](auto& stop) { stop.Cancel(); }).Status, Status::Aborted);
  const LinkOrMergeResult refused = linkDuring([&](auto&) {
    handler->ReplaceSession(other);
    handler->SwitchGate()->Exit();
  });
  EXPECT_EQ(refused.ErrorCode, LinkOrMergeErrorCode::PlatformAccountSwitchInProgress);
  EXPECT_THAT(refused.ErrorMessage, testing::StartsWith("The signed-in player is not the one"));
  EXPECT_EQ(Asked(linkGoogle), 0u);
}

TEST_F(Linking, AConflictIsReportedEvenWithoutAccountDetails) {
  time.Finish(server->GetClient<INakamaApiClient>()->AuthenticateGoogleAsync("anna"));
  const auto client = server->GetClient<IAccountClient>();
  linking->Links().OnAccountLinked.Add("test", [&](LinkResult) { server->UnregisterClient<IAccountClient>(); });
  EXPECT_EQ(Link().Status, Status::Aborted) << "the result must be the one that the player has chosen";
  EXPECT_TRUE(log.Has("Could not fetch current-account metadata"));

  NakamaLinkingHandler& links = linking->Links();
  ASSERT_TRUE(links.LastLinkInfo());
  EXPECT_EQ(links.LastLinkInfo()->UserId, "anna");
  EXPECT_EQ(links.LastLinkInfo()->Token, "") << "the token is valid only once, so it must be cleared";
  for (const Type type : {Type::Apple, Type::GooglePlayGames}) {
    links.SetLastLinkInfo(std::make_shared<NakamaAuthenticatorInfo>(
        NakamaAuthenticatorInfo{.LoginType = type, .UserId = "anna", .Token = "token"}));
    links.NormalizeLastLinkInfoForMerge(type);
    EXPECT_EQ(links.LastLinkInfo()->Token.empty(), type == Type::GooglePlayGames);
  }
  handler->Logout();
  linking->OnSessionEnded();
  EXPECT_FALSE(links.LastLinkInfo());
  const auto looking = conflict.PreviewIncomingAsync();
  time.WaitFor(looking);
  EXPECT_THAT(base::MessageOf(looking.Failure()), testing::StartsWith("No pending link conflict."));
}

TEST_F(Linking, AnExternalConflictIsForgottenAtTheSignOut) {
  NakamaLinkingHandler& links = linking->Links();
  links.SetLastLinkInfo(std::make_shared<const NakamaAuthenticatorInfo>());
  time.Finish(links.UnlinkAccountAsync(Type::GoogleSignIn, {}));
  EXPECT_TRUE(links.LastLinkInfo());
  handler->Logout();
  linking->OnSessionEnded();
  EXPECT_FALSE(links.LastLinkInfo());
}

TEST_F(Linking, IsRecordedEvenIfTheStorageCannotBeRead) {
  storage->reading = MemoryStorage::Reading::Fails;
  EXPECT_EQ(Link().Status, Status::Linked);
  EXPECT_NE(Remembered().find("GoogleSignIn"), std::string::npos);
}

// The record was never read before, as after a start with a failing disk.
TEST_F(Linking, ChangesMissedByAFailingStorageAreAppliedLater) {
  storage->Invalidate();
  Remember(R"({"KnownProviders":["Apple","GooglePlayGames"],"LinkedGroups":["Apple","Google"]})");
  const auto recording = std::make_shared<LinkedProvidersService>(Needs());
  const auto read = [&] {
    time.Finish(recording->BackfillPlatformAccountRecordsAsync(handler->UserId()));
    time.Pass(1);
    return time.Finish(storage->LoadAsync<LinkedAuthProvidersCache>())->KnownProviders;
  };
  storage->reading = MemoryStorage::Reading::Fails;
  time.Finish(recording->RecordLinkedProviderAsync(Type::EmailPassword));
  time.Finish(recording->RemoveLinkedGroupAsync(Type::GooglePlayGames));
  storage->reading = MemoryStorage::Reading::Works;
  EXPECT_THAT(read(), ElementsAre("Apple", "EmailPassword"));
  EXPECT_NE(Remembered().find("EmailPassword"), std::string::npos);

  storage->Invalidate();
  Remember(R"({"KnownProviders":["Apple"],"LinkedGroups":["Apple"]})");
  storage->reading = MemoryStorage::Reading::Fails;
  time.Finish(recording->RecordLinkedProviderAsync(Type::GoogleSignIn));
  recording->ClearInMemoryCache();
  storage->reading = MemoryStorage::Reading::Works;
  EXPECT_THAT(read(), ElementsAre("Apple")) << "the login of the previous player must not be recorded for the next one";
}

TEST_F(Linking, SucceedsWithoutARecordFromTheStorage) {
  storage->reading = MemoryStorage::Reading::GivesNone;
  EXPECT_EQ(Link().Status, Status::Linked);
}

TEST_F(Linking, IsRecordedLaterWhenTheDiskIsFull) {
  storage->isFull = true;
  EXPECT_EQ(Link().Status, Status::Linked);
  storage->isFull = false;
  time.Finish(storage->FlushDirty());  // as when the game is paused
  EXPECT_NE(Remembered().find("GoogleSignIn"), std::string::npos);
}

TEST_F(Linking, IsRecordedBeforeAMergeIsReportedAsCompleted) {
  for (const auto keep : {AccountConflictChoice::KeepCurrentAccount, AccountConflictChoice::SwitchToIncomingAccount}) {
    choice = keep;
    identity->googleId = keep == AccountConflictChoice::KeepCurrentAccount ? "eve" : "ben";
    time.Finish(server->GetClient<INakamaApiClient>()->AuthenticateGoogleAsync(identity->googleId));
    storage->Invalidate();
    storage->readingMs = 300;
    const auto resolver = std::shared_ptr<IAccountConflictResolver>(this, [](auto*) {});
    const auto merging = linking->LinkOrMerge().LinkOrMergeAccountAsync(Type::GoogleSignIn, resolver, {});
    EXPECT_EQ(time.Finish(merging).Status, Status::Merged);
    EXPECT_NE(Remembered().find("GoogleSignIn"), std::string::npos);
  }
}

TEST_F(Linking, AnUnlinkedLoginIsForgotten) {
  ASSERT_EQ(Link().Status, Status::Linked);
  NakamaLinkingHandler& links = linking->Links();
  ASSERT_EQ(time.Finish(links.LinkEmailAccountAsync("anna@example.com", "secret", {})), LinkResult::Success);
  std::string said;
  links.OnAccountUnlinked.Add("test", [&said](bool success) { said += success ? "yes " : "no "; });
  EXPECT_FALSE(time.Finish(links.UnlinkAccountAsync(Type::Device, {})));
  standIn->Next("nakama.api.AccountService/UnlinkGoogle", Fault::Refuse(StatusCode::Internal));
  EXPECT_FALSE(time.Finish(links.UnlinkAccountAsync(Type::GoogleSignIn, {})));
  EXPECT_TRUE(time.Finish(links.IsLinkedAsync(Type::GoogleSignIn, {})));
  EXPECT_TRUE(time.Finish(links.UnlinkAccountAsync(Type::GoogleSignIn, {})));
  EXPECT_TRUE(time.Finish(links.UnlinkEmailAccountAsync("", {})));
  EXPECT_EQ(said, "no yes yes ");
  time.Pass(1);
  EXPECT_FALSE(time.Finish(links.IsLinkedAsync(Type::GoogleSignIn, {})));
  EXPECT_EQ(Remembered().find("GoogleSignIn"), std::string::npos);
  EXPECT_EQ(Remembered().find("Email"), std::string::npos);
}

TEST_F(Linking, AnUnlinkDuringAnAccountSwitchDoesNotChangeTheNewAccount) {
  ASSERT_EQ(Link().Status, Status::Linked);
  const std::string anna = handler->UserId();
  identity->googleId = "ben";
  time.Finish(server->GetClient<INakamaApiClient>()->AuthenticateGoogleAsync("ben"));
  standIn->Next("nakama.api.AccountService/LinkDevice", Fault::Slow(3));
  const auto move = std::make_shared<PlatformAccountSwitch>(Needs());
  const auto moving =
      move->SwitchAsync({Type::GoogleSignIn, PlatformAccountStatus::Changed, anna, "anna", "ben"}, true);
  time.Pass(1);
  ASSERT_NE(handler->UserId(), anna) << "the client must already have the new player, before the game knows it";
  EXPECT_FALSE(time.Finish(linking->Links().UnlinkAccountAsync(Type::GoogleSignIn, {})));
  EXPECT_TRUE(time.Finish(moving).Result.IsSwitched());
  EXPECT_TRUE(time.Finish(linking->Links().IsLinkedAsync(Type::GoogleSignIn, {})));
}

TEST_F(Linking, TheLatestChangeWinsOverADelayedEarlierOne) {
  storage->reading = MemoryStorage::Reading::Hangs;
  ASSERT_EQ(Link().Status, Status::Linked);
  storage->reading = MemoryStorage::Reading::Works;
  EXPECT_TRUE(time.Finish(linking->Links().UnlinkAccountAsync(Type::GoogleSignIn, {})));
  time.Pass(700);
  EXPECT_EQ(Remembered().find("GoogleSignIn"), std::string::npos);
}

TEST_F(Linking, ALateUnlinkDoesNotChangeTheNextPlayersRecord) {
  ASSERT_EQ(Link().Status, Status::Linked);
  standIn->Next("nakama.api.AccountService/UnlinkGoogle", Fault::Slow(30));
  const auto unlinking = linking->Links().UnlinkAccountAsync(Type::GoogleSignIn, {});
  time.Pass(1);
  EXPECT_TRUE(handler->SwitchGate()->IsAccountCallHeld())
      << "the device must not move to another account before the unlink has ended";
  handler->Logout();
  linking->OnSessionEnded();
  storage->Invalidate();
  identity->deviceId = identity->formerId = identity->googleId = "ben";
  Initialize();
  ASSERT_EQ(Link().Status, Status::Linked);
  time.WaitFor(unlinking);
  EXPECT_FALSE(handler->SwitchGate()->IsAccountCallHeld());
  time.Pass(60);
  EXPECT_NE(Remembered().find("GoogleSignIn"), std::string::npos);
}

// A login provider of the game may ignore the cancellation.
TEST_F(Linking, ALateAnswerOfAGamesLoginDoesNotChangeTheNextPlayersRecord) {
  struct Own : GoogleSignInNakamaAuthenticator {
    using GoogleSignInNakamaAuthenticator::GoogleSignInNakamaAuthenticator;
    base::SharedTask<LinkResult> LinkAsync(AccountClient, NakamaAuthenticatorInfo, Token token) override {
      broken = token.OnCancelled([] { throw base::InvalidOperation("broken"); });
      return linked.Task();
    }
    base::CancellationRegistration broken;
    base::SharedTask<bool> UnlinkAsync(AccountClient, Info, Token) override { return unlinked.Task(); }
    const base::SharedCompletion<LinkResult> linked;
    const base::SharedCompletion<bool> unlinked;
  };
  const auto own = std::make_shared<Own>(settings, identity);
  ownLogins = {own};
  Launch();
  const auto api = std::make_shared<AccountLinking>(Needs());
  Initialize();
  const auto unlinking = api->Links().UnlinkAccountAsync(Type::GoogleSignIn, {});
  const auto link = api->Links().LinkAccountAsync(Type::GoogleSignIn, {});
  time.Pass(1);
  handler->Logout();
  EXPECT_NO_THROW(api->OnSessionEnded());
  storage->Invalidate();
  identity->deviceId = identity->formerId = "ben";
  Initialize();
  own->linked.TrySucceed(LinkResult::Success);
  EXPECT_EQ(time.Finish(link), LinkResult::Success);
  time.Pass(1);
  EXPECT_EQ(Remembered().find("GoogleSignIn"), std::string::npos);

  Remember(R"({"KnownProviders":["GoogleSignIn"],"LinkedGroups":["Google"]})");
  own->unlinked.TrySucceed(true);
  EXPECT_TRUE(time.Finish(unlinking));
  time.Pass(1);
  EXPECT_NE(Remembered().find("GoogleSignIn"), std::string::npos);
}

TEST_F(Linking, NoPlatformAccountIsRecordedAfterThePlayerHasSignedOut) {
  struct Slow : GoogleSignInNakamaAuthenticator {
    Slow(Settings settings, Identity identity, std::string name)
        : GoogleSignInNakamaAuthenticator(settings, identity), id(std::move(name)) {}
    std::string AuthenticatorId() const override { return id; }
    base::SharedTask<std::string> GetCurrentPlatformUserIdAsync(int, Token token) override {
      co_await base::Delay(1000, token);
      co_return "anna";
    }
    const std::string id;
  };
  for (const char* id : {"GoogleSignIn", "EmailPassword"}) {
    ownLogins.push_back(std::make_shared<Slow>(settings, identity, id));
  }
  Launch();
  Initialize();
  storage->Invalidate();
  Remember(R"({"KnownProviders":["GoogleSignIn","EmailPassword"]})");
  const auto noting = std::make_shared<LinkedProvidersService>(Needs());
  const auto backfill = noting->BackfillPlatformAccountRecordsAsync(handler->UserId());
  time.Pass(0.5);
  handler->Logout();
  time.Finish(backfill);
  EXPECT_FALSE(keychain->HasKey("nakama.platform_account.EmailPassword"));
}

TEST_F(Linking, ALateGoogleMigrationDoesNotChangeTheNextPlayersRecord) {
  const auto linkThroughPlayGames = [&](const std::string& googleId) {
    time.Finish(server->GetClient<IAccountClient>()->LinkGoogleAsync(googleId));
    storage->Invalidate();
    Remember(R"({"KnownProviders":["GooglePlayGames"],"LinkedGroups":["Google"]})");
  };
  for (const std::string call : {"GetAccount", "UnlinkGoogle", "LinkGoogle"}) {
    SCOPED_TRACE(call);
    linkThroughPlayGames("anna " + call);
    identity->googleId = "eve " + call;
    standIn->Next("nakama.api.AccountService/" + call, Fault::Slow(30));
    const auto moving = linking->GoogleMigration().MigrateGoogleProviderAsync(Type::GoogleSignIn, {}, Trigger::Manual);
    time.Pass(1);
    handler->Logout();
    linking->OnSessionEnded();
    identity->deviceId += " " + call;
    Initialize();
    time.Pass(1);
    linkThroughPlayGames("ben " + call);
    time.WaitFor(moving);
    time.Pass(1);
    const auto record = time.Finish(storage->LoadAsync<LinkedAuthProvidersCache>());
    EXPECT_THAT(record->KnownProviders, ElementsAre("GooglePlayGames"));
  }
}

TEST_F(Linking, AGoogleMigrationStopsIfAnotherPlayerIsSignedIn) {
  time.Finish(server->GetClient<IAccountClient>()->LinkGoogleAsync("anna"));
  storage->Invalidate();
  Remember(R"({"KnownProviders":["GooglePlayGames"],"LinkedGroups":["Google"]})");
  identity->googleId = "eve";
  accounts.ForgetRefreshTokens();
  identity->deviceId = identity->formerId = "ben";  // the next sign-in of this device leads to this player
  standIn->Next(linkGoogle, Fault::Refuse(StatusCode::Unauthenticated));
  const auto moving = linking->GoogleMigration().MigrateGoogleProviderAsync(Type::GoogleSignIn, {}, Trigger::Manual);
  EXPECT_TRUE(time.Finish(moving).GoogleLinkRemoved);
  EXPECT_EQ(Asked("nakama.api.AccountService/LinkGoogleWithCode"), 0u);
}

TEST_F(Linking, ACancelledGoogleMigrationIsRecordedIfItSucceeds) {
  constexpr auto getAccount = "nakama.api.AccountService/GetAccount";
  for (const std::string slow : {linkGoogle, getAccount}) {  // the new link, and the check after it
    SCOPED_TRACE(slow);
    time.Finish(server->GetClient<IAccountClient>()->LinkGoogleAsync("anna"));
    storage->Invalidate();
    Remember(R"({"KnownProviders":["GooglePlayGames"],"LinkedGroups":["Google"]})");
    if (slow == getAccount) standIn->Next(getAccount, {});
    standIn->Next(slow, Fault::Slow(30));
    const std::size_t links = Asked(linkGoogle);
    const base::CancellationSource stop;
    const auto moving =
        linking->GoogleMigration().MigrateGoogleProviderAsync(Type::GoogleSignIn, stop.Token(), Trigger::Manual);
    time.Pass(1);
    ASSERT_EQ(Asked(linkGoogle), links + 1);
    stop.Cancel();
    time.WaitFor(moving);
    EXPECT_NE(Remembered().find("GoogleSignIn"), std::string::npos) << Remembered();
  }
}

TEST_F(Linking, WithoutAnAccountClientTheLocalRecordIsUsed) {
  storage->Invalidate();
  Remember(R"({"KnownProviders":["GooglePlayGames"],"LinkedGroups":["Google"]})");
  server->UnregisterClient<IAccountClient>();
  const auto moving = linking->GoogleMigration().MigrateGoogleProviderAsync(Type::GoogleSignIn, {}, Trigger::Automatic);
  EXPECT_EQ(time.Finish(moving).Status, GoogleMigrationStatus::Deferred);
  EXPECT_TRUE(log.Has("Could not reconcile linked providers with server"));
}

TEST_F(Linking, ALateMergeDoesNotChangeTheNextPlayersRecord) {
  const auto leave = [&](const char* nextDevice) {
    handler->Logout();
    linking->OnSessionEnded();
    storage->Invalidate();
    identity->deviceId = identity->formerId = nextDevice;
    Initialize();
    time.Pass(1);
  };
  ASSERT_EQ(Link().Status, Status::Linked);
  leave("second");
  choice = AccountConflictChoice::KeepCurrentAccount;
  standIn->Next("nakama.api.AccountService/MergeAccount", Fault::Slow(30));
  const auto resolver = std::shared_ptr<IAccountConflictResolver>(this, [](auto*) {});
  const auto merging = linking->LinkOrMerge().LinkOrMergeAccountAsync(Type::GoogleSignIn, resolver, {});
  time.Pass(1);
  leave("third");
  EXPECT_EQ(time.Finish(merging).Status, Status::Merged);
  time.Pass(1);
  EXPECT_EQ(Remembered().find("GoogleSignIn"), std::string::npos) << Remembered();
}

TEST(LinkedProviders, TheRecordFollowsTheServer) {
  LinkedAuthProvidersCache record;
  EXPECT_TRUE(StorageType::Of<LinkedAuthProvidersCache>().FromJson(
      R"({"KnownProviders":["Google","GooglePlayGames","Email","Later"],"LinkedGroups":["Google","Later","Email"]})",
      record));
  EXPECT_THAT(record.KnownProviders, ElementsAre("GooglePlayGames", "EmailPassword", "Later"));

  Account account;
  account.User = User();
  account.User->GoogleId = "anna";
  account.User->AppleId = "apple";
  std::vector<Group> removed;
  bool hasOther = false;
  EXPECT_TRUE(record.Reconcile(account, removed) && record.UpdateGoogleIdTracking(account, hasOther));
  EXPECT_THAT(removed, ElementsAre(Group::Email));
  EXPECT_TRUE(record.BuildSnapshot().IsGroupLinked(Group::Apple));
  EXPECT_FALSE(record.BuildSnapshot().IsLinked(Type::Apple));  // the server does not tell which login was used
  EXPECT_FALSE(hasOther);
  EXPECT_FALSE(record.Reconcile(account, removed));  // nothing new

  account.User->GoogleId = "eve";
  EXPECT_TRUE(record.UpdateGoogleIdTracking(account, hasOther) && hasOther);
  EXPECT_FALSE(record.UpdateGoogleIdTracking(account, hasOther) || hasOther)
      << "an unchanged Google id must not be reported again";
  account.User->GoogleId = "";
  EXPECT_TRUE(record.Reconcile(account, removed));
  EXPECT_THAT(record.KnownProviders, ElementsAre("Later"));
  EXPECT_THAT(record.LinkedGroups, ElementsAre("Later", "Apple"));
  EXPECT_TRUE(record.GoogleReconcileCompleted);
  EXPECT_FALSE(record.Add(Type::Device));
  EXPECT_TRUE(record.Add(Type::GoogleSignIn));
  EXPECT_FALSE(record.GoogleReconcileCompleted);

  removed.clear();
  LinkedAuthProvidersCache lost;
  EXPECT_TRUE(lost.Reconcile(account, removed));
  EXPECT_THAT(removed, ElementsAre(Group::Google))
      << "a provider that the lost record may have had must be reported as removed";
}

TEST_F(Linking, AGoogleLinkOfAnEarlierReleaseIsKeptOrMoved) {
  const auto signInAgain = [&](const char* remembered) {
    storage->Invalidate();
    Remember(remembered);
    linking->OnSessionEnded();
    handler->OnAuthenticationCompleted().Raise(handler->UserId(), true);
    time.Pass(1);
  };
  const auto recorded = [&] {
    return time.Finish(handler->PlatformAccounts()->CheckRecordedAsync(handler->UserId())).size();
  };
  time.Finish(server->GetClient<IAccountClient>()->LinkGoogleAsync("anna"));
  signInAgain("{}");  // unknown which of Google's logins was used
  EXPECT_NE(Remembered().find("GoogleSignIn"), std::string::npos);
  EXPECT_EQ(recorded(), 1u);
  handler->PlatformAccounts()->Forget(Type::GoogleSignIn);
  signInAgain(R"({"KnownProviders":["GoogleSignIn"],"LinkedGroups":["Google"]})");
  EXPECT_EQ(recorded(), 1u);  // also records the owner of a link from before owners were recorded

  signInAgain(R"({"KnownProviders":["GooglePlayGames"],"LinkedGroups":["Google"],"LastGoogleId":"anna"})");
  EXPECT_EQ(Remembered().find("GoogleSignIn"), std::string::npos);  // a new link would need the player
  EXPECT_EQ(Asked("nakama.api.AccountService/UnlinkGoogle"), 0u);

  identity->googleId = "eve";
  const auto migrate = [&] {
    return time.Finish(linking->GoogleMigration().MigrateGoogleProviderAsync(Type::GoogleSignIn, {}, Trigger::Manual));
  };
  standIn->Next("nakama.api.AccountService/UnlinkGoogle", Fault::Refuse(StatusCode::Unavailable));
  EXPECT_EQ(migrate().Status, GoogleMigrationStatus::Failed);
  const GoogleMigrationResult result = migrate();
  EXPECT_TRUE(result.DidMigrate() && result.AccountChanged);
  const auto check = handler->PlatformAccounts()->CheckAsync(Type::GoogleSignIn, handler->UserId());
  EXPECT_EQ(time.Finish(check).Status, PlatformAccountStatus::Unchanged)
      << "the login belongs to the account that is signed in now";
  EXPECT_EQ(migrate().Status, GoogleMigrationStatus::NotNeeded);

  for (const char* lost : {"nakama.api.AccountService/UnlinkGoogle", linkGoogle}) {
    signInAgain(R"({"KnownProviders":["GooglePlayGames"],"LinkedGroups":["Google"]})");
    standIn->Next(lost, Fault::Cut());
    EXPECT_TRUE(migrate().DidMigrate()) << "a lost answer must not fail the migration: " << lost;
  }
  signInAgain(R"({"KnownProviders":["GooglePlayGames"],"LinkedGroups":["Google"]})");
  standIn->Next(linkGoogle, Fault::Refuse(StatusCode::Internal));
  EXPECT_TRUE(migrate().GoogleLinkRemoved);
  EXPECT_EQ(Remembered().find("GooglePlayGames"), std::string::npos);
  EXPECT_EQ(recorded(), 0u);
}
}  // namespace
