// Two accounts with the same login: they are merged as shown to the player, or not at all.
#include <gtest/gtest.h>

#include "sdk/core/MorvikTevlaServices.h"
#include "server/accounts/NakamaApiService.h"
#include "server/accounts/linking/NakamaAccountMergeHandler.h"
#include "server/core/session/FormerAccounts.h"
#include "tests/server/support/TestDevice.h"

using namespace server;

namespace {
using Choice = AccountConflictChoice;
using Code = LinkOrMergeErrorCode;
using Status = LinkOrMergeStatus;
using Result = LinkOrMergeResult;
constexpr auto merge = "nakama.api.AccountService/MergeAccount";
constexpr auto getAccount = "nakama.api.AccountService/GetAccount";
constexpr auto refresh = "nakama.api.Nakama/SessionRefresh";
constexpr auto signIn = "nakama.api.Nakama/AuthenticateDevice";

// The player's second phone. The login "anna" belongs to the account of the first, to which the player wants to switch.
struct Meeting : TestDevice, IAccountConflictResolver, std::enable_shared_from_this<Meeting> {
  using Event = base::SharedTask<> (*)(Meeting& at, AccountConflict conflict);
  void Begin() {
    identity->googleId = "anna";
    Initialize();
    first = handler->UserId();
    EXPECT_EQ(Finish(Link()).Status, Status::Linked);
    const auto email = api->LinkOrMergeEmailAccountAsync("anna@example.com", "secret", shared_from_this(), {});
    EXPECT_EQ(Finish(email).Status, Status::Linked);
    handler->Logout();
    identity->deviceId = identity->formerId = "second";
    Initialize();
    second = handler->UserId();
  }
  static std::shared_ptr<Meeting> Make() {
    const auto meeting = std::make_shared<Meeting>();
    meeting->Begin();
    return meeting;
  }

  base::SharedTask<Result> Link(base::CancellationToken token = {}) {
    return api->LinkOrMergeAccountAsync(NakamaLoginType::GoogleSignIn, shared_from_this(), std::move(token));
  }
  Result Finish(const base::SharedTask<Result>& task) { return time.Finish(task); }
  base::SharedTask<Choice> ResolveAsync(AccountConflict conflict, base::CancellationToken token) override {
    wanted = token;
    if (meanwhile) co_await meanwhile(*this, conflict);
    co_return choice;
  }

  const std::shared_ptr<NakamaApiService> api = std::make_shared<NakamaApiService>(Needs());
  std::string first, second;
  Event meanwhile = nullptr;  // happens while the player decides
  Choice choice = Choice::SwitchToIncomingAccount;
  base::CancellationToken wanted;  // cancelled if no longer needed
};

TEST(Merge, OnlyTheAccountsShownToThePlayerAreMerged) {
  struct Case {
    const char* name;
    Code code;
    Meeting::Event meanwhile;
  };
  const Case cases[] = {
      {"another person signs in on the platform", Code::ReAuthFailed,
       [](Meeting& at, AccountConflict) -> base::SharedTask<> {
         at.identity->googleId = "eve";
         co_return;
       }},
      {"the platform does not tell who has signed in", Code::ReAuthFailed,
       [](Meeting& at, AccountConflict) -> base::SharedTask<> {
         at.identity->googleId = at.identity->platformError = "";
         co_return;
       }},
      {"the login is taken off the other account", Code::ReAuthFailed,
       [](Meeting& at, AccountConflict conflict) -> base::SharedTask<> {
         const auto shown = co_await conflict.PreviewIncomingAsync();
         EXPECT_EQ(shown.UserId, at.first);
         Metadata other;
         other.Add("authorization", "Bearer " + shown.SessionToken);
         const auto request = std::make_shared<const std::string>();
         co_await at.standIn->AnswerAsync("nakama.api.AccountService/UnlinkGoogle", request, other);
         at.accounts.ForgetRefreshTokens();
       }},
      {"the player signs out", Code::ConflictChanged,
       [](Meeting& at, AccountConflict) -> base::SharedTask<> {
         at.handler->Logout();
         co_return;
       }},
      {"another login is linked", Code::ConflictChanged,
       [](Meeting& at, AccountConflict) -> base::SharedTask<> {
         at.meanwhile = nullptr;
         co_await at.api->LinkOrMergeEmailAccountAsync("eve@example.com", "secret", at.shared_from_this(), {});
       }},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.name);
    const auto phone = Meeting::Make();
    phone->meanwhile = one.meanwhile;
    EXPECT_EQ(phone->Finish(phone->Link()).ErrorCode, one.code);
    EXPECT_TRUE(phone->accounts.Has(phone->first) && phone->accounts.Has(phone->second));
    EXPECT_EQ(phone->Asked(merge), 0u);
  }
}

TEST(Merge, AConflictIsNotMixedUpWithAnotherRunningLink) {
  struct SlowPlayer : IEmailCodeVerifier {
    base::SharedTask<std::string> GetVerificationCodeAsync(std::string, base::CancellationToken) override {
      co_await base::Delay(5000);
      co_return "1234";
    }
  };
  sdk::MorvikTevlaServices::Add<IEmailCodeVerifier>(std::make_shared<SlowPlayer>());
  const auto phone = Meeting::Make();
  phone->meanwhile = [](Meeting&, AccountConflict conflict) -> base::SharedTask<> {
    ADD_FAILURE() << conflict.Reason;
    co_return;
  };
  phone->standIn->Next("nakama.api.AccountService/LinkGoogle", Fault::Slow(1));
  const auto google = phone->Link();
  const auto email = phone->api->LinkOrMergeEmailAccountWithCodeAsync("eve@example.com", phone, "", {});
  EXPECT_EQ(phone->Finish(google).ErrorCode, Code::ConflictChanged);
  EXPECT_EQ(phone->Finish(email).Status, Status::Linked);
  sdk::MorvikTevlaServices::Clear();
}

TEST(Merge, AnEmailNeedsItsPasswordOrCode) {
  struct Verifier : IEmailCodeVerifier {
    base::SharedTask<std::string> GetVerificationCodeAsync(std::string, base::CancellationToken) override {
      const std::string code = codes.front();
      codes.erase(codes.begin());
      if (code != "signs out") co_return code;
      co_await phone->api->TryLogoutAsync({.AllowOrphaningGuestAccount = true}, {});
      co_return "1234";
    }
    std::vector<std::string> codes;
    Meeting* phone = nullptr;
  };
  struct Case {
    const char* password;            // null: use codes
    std::vector<std::string> codes;  // typed by the player
    Code code;
  };
  const Case cases[] = {{"guess", {}, Code::ReAuthFailed},
                        {nullptr, {"0000"}, Code::LinkFailed},
                        {nullptr, {""}, Code::None},
                        {nullptr, {"signs out"}, Code::None},
                        {nullptr, {"1234", "0000"}, Code::ReAuthFailed}};
  const auto verifier = std::make_shared<Verifier>();
  sdk::MorvikTevlaServices::Add<IEmailCodeVerifier>(verifier);
  for (const Case& one : cases) {
    SCOPED_TRACE(one.codes.empty() ? one.password : one.codes.back());
    const auto phone = Meeting::Make();
    const std::string email = "anna@example.com";
    verifier->codes = one.codes;
    verifier->phone = phone.get();
    const Result result =
        phone->Finish(one.password ? phone->api->LinkOrMergeEmailAccountAsync(email, one.password, phone, {})
                                   : phone->api->LinkOrMergeEmailAccountWithCodeAsync(email, phone, "", {}));
    EXPECT_NE(result.Status, Status::Merged);
    EXPECT_EQ(result.ErrorCode, one.code);
    EXPECT_TRUE(phone->accounts.Has(phone->first) && phone->accounts.Has(phone->second));
  }
  sdk::MorvikTevlaServices::Clear();
}

TEST(Merge, TheKeptAccountIsAnnouncedToSubscribers) {
  const auto phone = Meeting::Make();
  std::string announced;
  phone->api->OnAuthenticationCompleted().Add("test", [&](const std::string& userId, bool) {
    if (phone->api->TryGetAnnouncedScope(userId)) announced = userId;  // calls with the device id are allowed
  });
  EXPECT_EQ(phone->Finish(phone->Link()).Status, Status::Merged);
  EXPECT_EQ(announced, phone->first);
}

TEST(Merge, ASignOutDuringAMergeStaysValid) {
  const auto phone = Meeting::Make();
  phone->standIn->Next(merge, Fault::Slow(5));
  const auto linking = phone->Link();
  phone->time.Pass(2);
  phone->handler->Logout();
  const Result result = phone->Finish(linking);
  EXPECT_EQ(result.ErrorCode, Code::PostMergeAuthFailed);
  EXPECT_EQ(result.Session, nullptr);
  EXPECT_FALSE(phone->handler->IsAuthenticated());
}

TEST(Merge, TheNextPlayerIsNotRecordedWithTheMergedLogin) {
  const auto phone = Meeting::Make();
  phone->handler->OnPostAuthentication().Add("slow", [](auto&&...) { return base::Delay(5000); });
  const auto linking = phone->Link();
  while (phone->handler->UserId() != phone->first) phone->time.Pass(0.1);
  phone->handler->Logout();
  phone->identity->deviceId = phone->identity->formerId = "third";
  phone->Initialize();
  phone->time.WaitFor(linking);
  phone->time.Pass(5);
  EXPECT_FALSE(phone->log.Has("Recorded the GoogleSignIn platform account for user " + phone->handler->UserId()));
}

TEST(Merge, AMergeCancelledByTheCallerStillEndsInTheKeptAccount) {
  const auto phone = Meeting::Make();
  phone->standIn->Next(merge, Fault::Slow(5));
  const base::CancellationSource stop;
  const auto linking = phone->Link(stop.Token());
  phone->time.Pass(2);
  stop.Cancel();
  phone->time.WaitFor(linking);
  EXPECT_TRUE(linking.WasCancelled());
  phone->time.Pass(5);
  EXPECT_EQ(phone->handler->UserId(), phone->first);
}

TEST(Merge, ACancellationAfterTheMergeStillReturnsItsResult) {
  const auto phone = Meeting::Make();
  phone->handler->OnPostAuthentication().Add("slow", [](auto&&...) { return base::Delay(5000); });
  const base::CancellationSource stop;
  const auto linking = phone->Link(stop.Token());
  while (phone->handler->UserId() != phone->first) phone->time.Pass(0.1);
  stop.Cancel();
  const Result result = phone->Finish(linking);
  EXPECT_EQ(result.Status, Status::Merged);
  EXPECT_EQ(result.Choice, Choice::SwitchToIncomingAccount);
}

TEST(Merge, AFailureAfterTheMergeReportsTheKeptAccount) {
  for (const std::string what : {"broken", "no keychain"}) {
    const auto phone = Meeting::Make();
    if (what == "broken") {
      phone->handler->OnPostAuthentication().Add("broken", [](auto&&...) -> base::SharedTask<> {
        throw base::InvalidOperation("broken");
        co_return;
      });
    }
    phone->keychain->isBroken = what == "no keychain";
    const Result result = phone->Finish(phone->Link());
    EXPECT_EQ(result.ErrorCode, Code::PostMergeAuthFailed);
    EXPECT_EQ(result.ErrorMessage, what);
    EXPECT_EQ(result.Choice, Choice::SwitchToIncomingAccount);
    ASSERT_TRUE(result.Session);
    EXPECT_EQ(result.Session->UserId, phone->first);
    EXPECT_EQ(phone->handler->UserId(), phone->first);
  }
}

TEST(Merge, ALostConnectionAfterTheMergeCreatesNoNewAccount) {
  const auto phone = Meeting::Make();
  const std::size_t signIns = phone->Asked(signIn);
  phone->standIn->Next(merge, Fault::Cut());
  phone->standIn->Next(merge, Fault::Refuse(StatusCode::Unavailable), 99);
  phone->standIn->Next(getAccount, {}, 1);  // for the current side of the conflict
  phone->standIn->Next(getAccount, Fault::Refuse(StatusCode::Unavailable), 99);
  const double begun = base::Uptime();
  EXPECT_EQ(phone->Finish(phone->Link()).ErrorCode, Code::MergeRpcFailed);
  EXPECT_LE(base::Uptime() - begun, 61);
  EXPECT_EQ(phone->Finish(phone->Link()).Status, Status::Failed);  // the first merge is still running
  phone->standIn->CalmDown();
  phone->time.Pass(60);
  EXPECT_EQ(phone->handler->UserId(), phone->first);
  EXPECT_EQ(phone->Asked(signIn), signIns);
}

TEST(Merge, ALostAnswerCountsAsMergedIfOneAccountIsGone) {
  for (const Choice choice : {Choice::SwitchToIncomingAccount, Choice::KeepCurrentAccount}) {
    const auto phone = Meeting::Make();
    phone->choice = choice;
    phone->standIn->Next(merge, Fault::Refuse(StatusCode::Unavailable));
    phone->standIn->Next(getAccount, {}, 1);  // for the current side of the conflict
    phone->standIn->Next(getAccount, Fault::Refuse(StatusCode::Unauthenticated));
    EXPECT_EQ(phone->Finish(phone->Link()).Status, Status::Merged);
    EXPECT_FALSE(phone->standIn->HasFaultsLeft());
    EXPECT_NE(phone->accounts.Has(phone->first), phone->accounts.Has(phone->second));
    const std::string stays = phone->accounts.Has(phone->first) ? phone->first : phone->second;
    for (const std::string& user : {phone->first, phone->second}) EXPECT_EQ(FormerAccounts::SuccessorOf(user), stays);
  }
}

TEST(Merge, ACancellationByTheServerIsReportedWithItsCause) {
  const auto phone = Meeting::Make();
  phone->standIn->Next(merge, Fault::Refuse(StatusCode::Cancelled), 99);
  const auto linking = phone->Link();
  phone->time.WaitFor(linking);
  ASSERT_TRUE(linking.WasCancelled());
  EXPECT_EQ(base::MessageOf(linking.Failure()), "Account merge cancelled during or after the merge RPC.");
  EXPECT_TRUE(HasStatus(base::CauseOf(linking.Failure()), StatusCode::Cancelled));
}

TEST(Merge, ACancellationByTheServerBeforeTheMergeIsTolerated) {
  const auto phone = Meeting::Make();
  phone->standIn->Next(getAccount, Fault::Refuse(StatusCode::Cancelled));  // for the current side of the conflict
  phone->standIn->Next(refresh, Fault::Refuse(StatusCode::Cancelled));
  EXPECT_EQ(phone->Finish(phone->Link()).Status, Status::Merged);
  EXPECT_FALSE(phone->standIn->HasFaultsLeft());
}

TEST(Merge, ASessionThatCannotBeRenewedIsStillUsed) {
  const Meeting::Event cases[] = {
      [](Meeting& at, AccountConflict) -> base::SharedTask<> {  // the session has no refresh token
        at.handler->ReplaceSession(std::make_shared<const Session>(at.handler->AuthToken(), "", at.second));
        co_return;
      },
      [](Meeting& at, AccountConflict) -> base::SharedTask<> {  // the server rejects the session's refresh token
        at.accounts.ForgetRefreshTokens();
        co_return;
      },
      [](Meeting& at, AccountConflict) -> base::SharedTask<> {  // its refresh token belongs to another player
        const auto anna = NakamaAuthenticatorInfo::ForEmailPassword("anna@example.com", "secret");
        const SessionRef other = co_await at.handler->AuthenticateWithPlatformAsyncFromAuthInfo(anna, {});
        at.handler->ReplaceSession(
            std::make_shared<const Session>(at.handler->AuthToken(), other->RefreshToken, at.second));
      }};
  for (const Meeting::Event& one : cases) {
    for (const Choice choice : {Choice::SwitchToIncomingAccount, Choice::KeepCurrentAccount}) {
      const auto phone = Meeting::Make();
      phone->choice = choice;
      phone->meanwhile = one;
      phone->identity->deviceId = phone->identity->formerId = "third";  // the device's own login differs
      const std::size_t signIns = phone->Asked(signIn);
      EXPECT_EQ(phone->Finish(phone->Link()).Status, Status::Merged);
      EXPECT_EQ(phone->Asked(signIn), signIns);
      EXPECT_EQ(phone->handler->UserId(), choice == Choice::KeepCurrentAccount ? phone->second : phone->first);
    }
  }
}

TEST(Merge, AMergeReportedAsFailedIsNotCompletedLater) {
  for (const double hours : {0.1, 3.0}) {  // later the session has expired
    const auto phone = Meeting::Make();
    phone->standIn->Next(merge, Fault::Refuse(StatusCode::Unavailable), 999);
    phone->standIn->Next(getAccount, {}, 1);  // for the current side of the conflict
    phone->standIn->Next(getAccount, Fault::Refuse(StatusCode::Unavailable), 999);
    EXPECT_EQ(phone->Finish(phone->Link()).ErrorCode, Code::MergeRpcFailed);
    EXPECT_TRUE(phone->handler->SwitchGate()->IsAccountCallHeld())
        << "no other player may be signed in before the merge has ended";
    phone->time.Pass(hours * 3600);
    phone->standIn->CalmDown();
    phone->time.Pass(120);
    EXPECT_FALSE(phone->handler->SwitchGate()->IsAccountCallHeld());
    EXPECT_TRUE(phone->accounts.Has(phone->first) && phone->accounts.Has(phone->second));
    EXPECT_EQ(phone->handler->UserId(), phone->second);
  }
}

TEST(Merge, EachCallWithoutAnAnswerTimesOut) {
  struct Case {
    const char* silent;
    int after;  // answers before it is silent
    Status status;
  };
  const Case cases[] = {{"nakama.api.AccountService/LinkGoogle", 0, Status::Failed},
                        {getAccount, 0, Status::Merged},
                        {getAccount, 1, Status::Merged},  // for the other side of the conflict
                        {"nakama.api.Nakama/AuthenticateGoogle", 0, Status::Merged},
                        {"nakama.api.Nakama/SessionRefresh", 0, Status::Merged}};
  for (const Case& one : cases) {
    SCOPED_TRACE(one.silent);
    const auto phone = Meeting::Make();
    phone->meanwhile = [](Meeting&, AccountConflict conflict) -> base::SharedTask<> {
      co_await base::Settled(conflict.PreviewIncomingAsync());
    };
    phone->standIn->Next(one.silent, {}, one.after);
    phone->standIn->Next(one.silent, Fault::Slow(3600));
    const double begun = base::Uptime();
    EXPECT_EQ(phone->Finish(phone->Link()).Status, one.status);
    EXPECT_LT(base::Uptime() - begun, 40);
    EXPECT_FALSE(phone->standIn->HasFaultsLeft());
    const bool isMerged = one.status == Status::Merged;
    EXPECT_EQ(phone->accounts.Has(phone->first) && phone->accounts.Has(phone->second), !isMerged);
  }
}

TEST(Merge, TheChosenOptionIsReportedAndLogged) {
  using Option = AccountMergeOption;
  struct Case {
    Option decision;
    bool stopsWaiting;
    std::vector<Option> told;
    const char* log;
  };
  const Case cases[] = {
      {Option::KeepCurrent, false, {Option::KeepCurrent}, "Merge finished (success: True, option: KeepCurrent)."},
      {Option::KeepOther, false, {Option::KeepOther}, "Merge finished (success: True, option: KeepOther)."},
      {Option::KeepOther, true, {Option::KeepOther}, "KeepOther merge RPC succeeded"},
      {Option::Cancel, false, {Option::Cancel}, "Merge decision: Cancel."},
      {static_cast<Option>(7), false, {}, "Unknown merge option: 7."}};
  for (const Case& one : cases) {
    SCOPED_TRACE(one.log);
    const auto phone = Meeting::Make();
    const auto providers = std::make_shared<LinkedProvidersService>(phone->Needs());
    const auto links = std::make_shared<NakamaLinkingHandler>(phone->Needs(), providers);
    const auto merges = std::make_shared<NakamaAccountMergeHandler>(phone->Needs(), links, providers);
    std::vector<Option> told;
    merges->OnAccountMerged.Add("broken", [](Option) { throw std::runtime_error("broken"); });
    merges->OnAccountMerged.Add("test", [&](Option option) { told.push_back(option); });
    ASSERT_EQ(phone->time.Finish(links->LinkAccountAsync(NakamaLoginType::GoogleSignIn, {})),
              LinkResult::AnotherAccountAlreadyExists);
    const auto decide = [&](const std::string&, const base::CancellationToken&) -> base::SharedTask<Option> {
      co_return one.decision;
    };
    phone->standIn->Next(merge, Fault::Slow(5));
    const base::CancellationSource stop;
    const auto merging = merges->RunMergeAsync(decide, links->LastLinkInfo(), stop.Token());
    phone->time.Pass(2);
    if (one.stopsWaiting) stop.Cancel();
    phone->time.Pass(10);
    EXPECT_EQ(merging.WasCancelled(), one.stopsWaiting);
    EXPECT_EQ(told, one.told);
    EXPECT_TRUE(phone->log.Has(one.log)) << phone->log.text;
  }
}

TEST(Merge, APreviewDuringAMergeBelongsToThatMerge) {
  const auto phone = Meeting::Make();
  const auto providers = std::make_shared<LinkedProvidersService>(phone->Needs());
  const auto links = std::make_shared<NakamaLinkingHandler>(phone->Needs(), providers);
  const auto merges = std::make_shared<NakamaAccountMergeHandler>(phone->Needs(), links, providers);
  phone->time.Finish(links->LinkAccountAsync(NakamaLoginType::GoogleSignIn, {}));
  const auto look = [&] { return merges->PreviewConflictingAccountAsync(nullptr, {}); };
  const auto decide = [&](const std::string&, const base::CancellationToken&) -> base::SharedTask<AccountMergeOption> {
    EXPECT_EQ((co_await look()).UserId, phone->first);
    merges->ClearPreviewMergeSession();
    const auto eve = NakamaAuthenticatorInfo::ForEmailPassword("eve@example.com", "secret");
    links->SetLastLinkInfo(std::make_shared<const NakamaAuthenticatorInfo>(eve));
    const auto refused = co_await base::Settled(look());
    EXPECT_TRUE(base::As<base::InvalidOperation>(refused.Failure()));
    co_return AccountMergeOption::KeepOther;
  };
  const auto merging = merges->RunMergeAsync(decide, links->LastLinkInfo(), {});
  EXPECT_EQ(phone->time.Finish(merging).FailureReason, MergeFailureReason::ConflictChanged);
}

TEST(Merge, APreviewFailsWhenAnotherConflictHasReplacedItsOwn) {
  const auto phone = Meeting::Make();
  const auto providers = std::make_shared<LinkedProvidersService>(phone->Needs());
  const auto links = std::make_shared<NakamaLinkingHandler>(phone->Needs(), providers);
  const auto merges = std::make_shared<NakamaAccountMergeHandler>(phone->Needs(), links, providers);
  phone->time.Finish(links->LinkAccountAsync(NakamaLoginType::GoogleSignIn, {}));
  const auto conflict = links->LastLinkInfo();
  EXPECT_EQ(phone->time.Finish(merges->PreviewConflictingAccountAsync(conflict, {})).UserId, phone->first);
  phone->standIn->Next("nakama.api.Nakama/SessionRefresh", Fault::Slow(3600));
  const auto looking = merges->PreviewConflictingAccountAsync(conflict, {});
  phone->time.Pass(1);
  const auto eve = NakamaAuthenticatorInfo::ForEmailPassword("eve@example.com", "secret");
  links->SetLastLinkInfo(std::make_shared<const NakamaAuthenticatorInfo>(eve));
  phone->time.WaitFor(looking);
  EXPECT_TRUE(base::As<base::InvalidOperation>(looking.Failure()));
}

TEST(Merge, APreviewSessionIsUsedOnlyForItsConflict) {
  const auto phone = Meeting::Make();
  const auto providers = std::make_shared<LinkedProvidersService>(phone->Needs());
  NakamaMergeSessionProvider sessions(phone->Needs(),
                                      std::make_shared<NakamaLinkingHandler>(phone->Needs(), providers));
  const auto renewed = std::make_shared<const Session>("renewed", "", "anna");
  sessions.SetPreviewSession(std::make_shared<const Session>("token", "", "anna"), "6|anna|");
  sessions.SetPreviewSession(renewed, "");
  EXPECT_EQ(sessions.TryGetCachedPreviewSession("6|anna|"), renewed);
  EXPECT_EQ(sessions.TryGetCachedPreviewSession("6|eve|"), nullptr);
  EXPECT_EQ(sessions.TryGetCachedPreviewSession("6|anna|"), nullptr);
}

TEST(Merge, APreviewNeedsTheRightPasswordEachTime) {
  const auto phone = Meeting::Make();
  const auto providers = std::make_shared<LinkedProvidersService>(phone->Needs());
  const auto links = std::make_shared<NakamaLinkingHandler>(phone->Needs(), providers);
  const auto sessions = std::make_shared<NakamaMergeSessionProvider>(phone->Needs(), links);
  for (const std::string password : {"secret", "guess"}) {
    const auto linking = links->LinkEmailAccountAsync("anna@example.com", password, {});
    ASSERT_EQ(phone->time.Finish(linking), LinkResult::AnotherAccountAlreadyExists);
    for (int look = 0; look < 2; ++look) {
      const auto looking = sessions->PreviewConflictingAccountAsync(nullptr, {});
      phone->time.WaitFor(looking);
      EXPECT_EQ(looking.HasSucceeded(), password == "secret");
    }
  }
}

// Without a separator between address and password, both logins would look the same.
TEST(Merge, ASessionOfOneEmailIsNeverUsedForAnother) {
  const auto phone = Meeting::Make();
  const auto providers = std::make_shared<LinkedProvidersService>(phone->Needs());
  const auto links = std::make_shared<NakamaLinkingHandler>(phone->Needs(), providers);
  const auto sessions = std::make_shared<NakamaMergeSessionProvider>(phone->Needs(), links);
  const auto meet = [&](const char* email, const char* password) {
    const auto info = NakamaAuthenticatorInfo::ForEmailPassword(email, password);
    links->SetLastLinkInfo(std::make_shared<const NakamaAuthenticatorInfo>(info));
  };
  meet("anna@example.com", "secret");
  EXPECT_EQ(phone->time.Finish(sessions->PreviewConflictingAccountAsync(nullptr, {})).UserId, phone->first);
  meet("anna@example.co", "msecret");
  EXPECT_NE(phone->time.Finish(sessions->ResolveMergeSessionAsync({}))->UserId, phone->first);
}

TEST(Merge, MissingArgumentsAreNamedBeforeAnyCall) {
  const auto phone = Meeting::Make();
  const auto providers = std::make_shared<LinkedProvidersService>(phone->Needs());
  const auto links = std::make_shared<NakamaLinkingHandler>(phone->Needs(), providers);
  const auto executor = std::make_shared<NakamaAccountMergeExecutor>(phone->Needs(), links, providers);
  const auto missing = [&](const base::AnySharedTask& task) {
    phone->time.WaitFor(task);
    const auto* error = base::As<base::ArgumentNullError>(task.Failure());
    return error ? error->parameter : "nothing";
  };
  const SessionRef some = phone->handler->CurrentSession();
  const auto option = AccountMergeOption::KeepOther;
  EXPECT_EQ(missing(executor->ExecuteMergeAsync({.option = option, .incoming = some}, {})), "current");
  EXPECT_EQ(missing(executor->ExecuteMergeAsync({.option = option, .current = some}, {})), "incoming");
  const NakamaAccountMergeExecutor::Merge untold{
      .option = option, .current = some, .incoming = some, .onMergeCompleted = nullptr};
  EXPECT_EQ(missing(executor->ExecuteMergeAsync(untold, {})), "onMergeCompleted");
  const NakamaMergeSessionProvider sessions(phone->Needs(), links);
  EXPECT_EQ(missing(sessions.TryRefreshPreviewSessionAsync(nullptr, {})), "cached");
  EXPECT_EQ(phone->Asked(merge), 0u);
}

TEST(Merge, ANewMergeMayBeginInTheCallbackOfTheLast) {
  const auto phone = Meeting::Make();
  const auto providers = std::make_shared<LinkedProvidersService>(phone->Needs());
  const auto links = std::make_shared<NakamaLinkingHandler>(phone->Needs(), providers);
  const auto merges = std::make_shared<NakamaAccountMergeHandler>(phone->Needs(), links, providers);
  phone->time.Finish(links->LinkAccountAsync(NakamaLoginType::GoogleSignIn, {}));
  const auto meet = [&](const char* email) {
    const auto info = NakamaAuthenticatorInfo::ForEmailPassword(email, "secret");
    links->SetLastLinkInfo(std::make_shared<const NakamaAuthenticatorInfo>(info));
  };
  std::string refusal;
  const auto decideLater = [&](const std::string&,
                               const base::CancellationToken&) -> base::SharedTask<AccountMergeOption> {
    co_await base::Delay(1000);
    meet("eve@example.com");
    const auto look = co_await base::Settled(merges->PreviewConflictingAccountAsync(nullptr, {}));
    refusal = base::MessageOf(look.Failure());
    co_return AccountMergeOption::Cancel;
  };
  base::SharedTask<AccountMergeResult> next;
  merges->OnAccountMerged.Add("test", [&](AccountMergeOption) {
    if (next) return;
    meet("bob@example.com");
    next = merges->RunMergeAsync(decideLater, links->LastLinkInfo(), {});
  });
  const auto decide = [](const std::string&, const base::CancellationToken&) -> base::SharedTask<AccountMergeOption> {
    co_return AccountMergeOption::KeepCurrent;
  };
  EXPECT_TRUE(phone->time.Finish(merges->RunMergeAsync(decide, links->LastLinkInfo(), {})).Success);
  phone->time.Finish(next);
  EXPECT_NE(refusal.find("since the in-flight merge decision started"), refusal.npos) << refusal;
}

TEST(Merge, KeepingTheCurrentAccountNeverMergesTheNextPlayers) {
  const auto phone = Meeting::Make();
  phone->choice = Choice::KeepCurrentAccount;
  phone->standIn->Next(merge, Fault::Refuse(StatusCode::Unavailable), 2);
  const auto linking = phone->Link();
  phone->time.Pass(0.5);
  phone->handler->Logout();
  phone->identity->deviceId = phone->identity->formerId = "third";
  phone->Initialize();
  phone->time.WaitFor(linking);
  phone->time.Pass(120);
  EXPECT_TRUE(phone->accounts.Has(phone->first));
}

TEST(Merge, ADecisionThatTimesOutKeepsItsCallbackAliveUntilItEnds) {
  const auto phone = Meeting::Make();
  phone->settings->mergeDecisionTimeoutMs = 1000;
  const auto providers = std::make_shared<LinkedProvidersService>(phone->Needs());
  const auto links = std::make_shared<NakamaLinkingHandler>(phone->Needs(), providers);
  const auto merges = std::make_shared<NakamaAccountMergeHandler>(phone->Needs(), links, providers);
  phone->time.Finish(links->LinkAccountAsync(NakamaLoginType::GoogleSignIn, {}));
  auto dialog = std::make_shared<int>();
  const std::weak_ptr<int> isOpen = dialog;
  const auto merging = merges->RunMergeAsync(
      [dialog = std::move(dialog)](const std::string&,
                                   const base::CancellationToken&) -> base::SharedTask<AccountMergeOption> {
        co_await base::Delay(5000);
        co_return AccountMergeOption::KeepOther;
      },
      links->LastLinkInfo(), {});
  EXPECT_EQ(phone->time.Finish(merging).FailureReason, MergeFailureReason::Cancelled);
  EXPECT_FALSE(isOpen.expired());
  phone->time.Pass(5);
  EXPECT_TRUE(isOpen.expired());
  EXPECT_EQ(phone->Asked(merge), 0u);
}

TEST(Merge, ADecisionTimesOutAndNeedsAResolver) {
  const auto phone = Meeting::Make();
  phone->settings->mergeDecisionTimeoutMs = 1000;
  phone->meanwhile = [](Meeting&, AccountConflict) { return base::Delay(5000); };
  const auto slow = phone->Link();
  phone->time.Pass(0.5);
  EXPECT_EQ(phone->Finish(phone->Link()).ErrorCode, Code::MergeInProgress);
  EXPECT_FALSE(phone->wanted.IsCancelled());
  EXPECT_EQ(phone->Finish(slow).Status, Status::Aborted);
  EXPECT_TRUE(phone->wanted.IsCancelled());  // the question is closed

  struct Silent : IAccountConflictResolver {
    base::SharedTask<Choice> ResolveAsync(AccountConflict, base::CancellationToken) override { return {}; }
  };
  const auto silent =
      phone->api->LinkOrMergeAccountAsync(NakamaLoginType::GoogleSignIn, std::make_shared<Silent>(), {});
  EXPECT_EQ(phone->Finish(silent).ErrorCode, Code::Unknown);

  const std::size_t asked = phone->standIn->WasAsked().size();
  const auto unresolved = phone->api->LinkOrMergeAccountAsync(NakamaLoginType::GoogleSignIn, nullptr, {});
  EXPECT_EQ(phone->Finish(unresolved).ErrorCode, Code::ResolverRequired);
  EXPECT_EQ(phone->standIn->WasAsked().size(), asked);
  phone->time.Pass(5);  // the late decision is ignored
}
}  // namespace
