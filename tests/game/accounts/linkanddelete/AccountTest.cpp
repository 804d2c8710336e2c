#include <gtest/gtest.h>

#include <limits>
#include <thread>

#include "base/Log.h"
#include "game/accounts/CloudObjects.h"
#include "game/accounts/linkanddelete/AccountDeleter.h"
#include "game/accounts/linkanddelete/AccountLinker.h"
#include "game/accounts/linkanddelete/AccountMergePrompt.h"
#include "game/accounts/linkanddelete/AccountSignOut.h"
#include "game/accounts/linkanddelete/GameAccountConflictResolver.h"
#include "game/accounts/linkanddelete/GameEmailCodeVerifier.h"
#include "game/save/sections/ProgressData.h"
#include "sdk/analytics/MorvikAnalyticsManager.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/TestClient.h"

namespace game {
namespace {
using base::CancellationSource;
using base::CancellationToken;
using base::SharedTask;
using server::AccountConflictChoice;
using server::DeleteAccountAndSignOutResult;
using server::LinkOrMergeErrorCode;
using server::LinkOrMergeResult;
using server::LogoutResult;
using server::LogoutStatus;
using server::NakamaLoginType;
using DeleteStatus = server::DeleteAccountAndSignOutStatus;
using Outcome = AccountLinkOutcome;

struct FakeLinkApi : IAccountLinkApi {
  bool isAuthenticated = true, isSupported = true, isLinked = false, isSilent = false, fails = false;
  double seconds = 0;
  LinkOrMergeResult result = LinkOrMergeResult::Linked();
  int links = 0;

  bool IsUserAuthenticated() const override { return isAuthenticated; }
  bool IsLoginTypeSupported(NakamaLoginType) const override { return isSupported; }
  SharedTask<bool> IsLinkedAsync(NakamaLoginType, CancellationToken token) override {
    if (isSilent) co_await base::Delay(-1, token);
    co_return isLinked;
  }
  Linking LinkOrMergeAsync(NakamaLoginType, Conflicts, CancellationToken token) override {
    ++links;
    if (seconds > 0) co_await base::Delay(static_cast<std::int64_t>(seconds * 1000), token);
    if (fails) throw base::InvalidOperation("broken");
    co_return result;
  }
  Linking LinkOrMergeEmailPasswordAsync(std::string, std::string, Conflicts, CancellationToken token) override {
    return LinkOrMergeAsync(NakamaLoginType::EmailPassword, nullptr, token);
  }
  Linking LinkOrMergeEmailCodeAsync(std::string, Conflicts, CancellationToken token) override {
    return LinkOrMergeAsync(NakamaLoginType::EmailCode, nullptr, token);
  }
};

struct AccountTest : testing::Test {
  Outcome Link(std::optional<double> limit = {}, CancellationToken token = {}) {
    const auto linker = std::make_shared<AccountLinker>(api, nullptr, limit);
    return time.Finish(linker->LinkAsync(NakamaLoginType::GoogleSignIn, token));
  }
  FakeTime time;
  const std::shared_ptr<FakeLinkApi> api = std::make_shared<FakeLinkApi>();
};

TEST_F(AccountTest, LinkingReturnsTheOutcomeOfTheServerClient) {
  const auto failed = [](LinkOrMergeErrorCode code) { return LinkOrMergeResult::Failed(code, "why"); };
  const std::pair<LinkOrMergeResult, Outcome> cases[] = {
      {LinkOrMergeResult::Linked(), Outcome::Linked},
      {LinkOrMergeResult::Merged(AccountConflictChoice::KeepCurrentAccount), Outcome::Merged},
      {LinkOrMergeResult::Merged(AccountConflictChoice::SwitchToIncomingAccount), Outcome::SwitchedAccount},
      {LinkOrMergeResult::Aborted(), Outcome::Aborted},
      {failed(LinkOrMergeErrorCode::None), Outcome::Failed},
      {failed(LinkOrMergeErrorCode::ResolverRequired), Outcome::ResolverMissing},
      {failed(LinkOrMergeErrorCode::PostMergeAuthFailed), Outcome::MergedWithError},
      {failed(LinkOrMergeErrorCode::MergeInProgress), Outcome::InProgress},
      {failed(LinkOrMergeErrorCode::ConflictChanged), Outcome::Retry},
      {failed(LinkOrMergeErrorCode::PlatformAccountSwitchInProgress), Outcome::Failed},
  };
  for (const auto& [result, outcome] : cases) {
    api->result = result;
    EXPECT_EQ(Link(), outcome);
  }
  api->fails = true;
  EXPECT_EQ(Link(), Outcome::Failed);
}

TEST_F(AccountTest, NoLinkIsSentIfItCannotSucceed) {
  api->isLinked = true;
  EXPECT_EQ(Link(), Outcome::AlreadyLinked);
  api->isSupported = false;
  EXPECT_EQ(Link(), Outcome::NotSupported);
  api->isAuthenticated = false;
  EXPECT_EQ(Link(), Outcome::NotAuthenticated);
  EXPECT_EQ(api->links, 0);
  const auto linker = std::make_shared<AccountLinker>(api, nullptr);
  EXPECT_THROW((void)linker->LinkAsync(NakamaLoginType::EmailCode), base::ArgumentError);
  EXPECT_FALSE(linker->IsLinking());
}

TEST_F(AccountTest, LinkingContinuesWhenTheLinkCheckDoesNotAnswer) {
  api->isSilent = true;
  EXPECT_EQ(Link(), Outcome::Linked);
}

TEST_F(AccountTest, OnlyOneLinkRunsAtATimeAndItTimesOut) {
  api->seconds = 5;
  const auto linker = std::make_shared<AccountLinker>(api, nullptr, 3);
  const auto first = linker->LinkAsync(NakamaLoginType::GoogleSignIn);
  EXPECT_EQ(time.Finish(linker->LinkAsync(NakamaLoginType::Apple)), Outcome::InProgress);
  EXPECT_EQ(time.Finish(first), Outcome::TimedOut);
  const CancellationSource stop;
  const auto second = linker->LinkAsync(NakamaLoginType::GoogleSignIn, stop.Token());
  stop.Cancel();
  EXPECT_EQ(time.Finish(second), Outcome::Cancelled);
}

TEST_F(AccountTest, ALinkFromAnotherThreadIsSentOnTheMainThread) {
  const auto linker = std::make_shared<AccountLinker>(api, nullptr);
  SharedTask<Outcome> linking;
  std::thread([&] { linking = linker->LinkAsync(NakamaLoginType::GoogleSignIn); }).join();
  EXPECT_EQ(api->links, 0);
  EXPECT_EQ(time.Finish(linking), Outcome::Linked);
}

TEST_F(AccountTest, ALinkContinuesAfterItsLinkerIsReleased) {
  api->seconds = 5;
  auto linker = std::make_shared<AccountLinker>(api, nullptr);
  const std::weak_ptr<AccountLinker> left = linker;
  const auto linking = linker->LinkAsync(NakamaLoginType::GoogleSignIn);
  linker.reset();
  EXPECT_FALSE(left.expired());
  EXPECT_EQ(time.Finish(linking), Outcome::Linked);
  EXPECT_TRUE(left.expired());
}

// ---- signing out and deleting ----

struct LeavingPlayer : TestPlayer {
  LeavingPlayer() : TestPlayer(nullptr) {}
  std::function<LogoutResult()> leave;
  std::function<DeleteAccountAndSignOutResult()> erase;

  bool IsUserAuthenticated() const override { return true; }
  std::string UserId() const override { return "7"; }
  // `leave` and `erase` throw at the call, like a service that does not support the operation.
  SharedTask<LogoutResult> TryLogoutAsync(server::LogoutOptions, CancellationToken) override { return Answer(leave()); }
  SharedTask<DeleteAccountAndSignOutResult> DeleteAccountAndSignOutAsync(std::string, CancellationToken) override {
    return Answer(erase());
  }
  template <class T>
  static SharedTask<T> Answer(T result) {
    co_return result;
  }
};

struct LeavingTest : AccountTest {
  ~LeavingTest() override { sdk::MorvikTevlaServices::Clear(); }
  const std::shared_ptr<LeavingPlayer> player = std::make_shared<LeavingPlayer>();
  const base::LogCapture log;
};

TEST_F(LeavingTest, SigningOutReturnsAndLogsTheResultOfTheServerClient) {
  EXPECT_EQ(time.Finish(AccountSignOut::SignOutAsync()), AccountSignOutOutcome::NotAvailable);
  sdk::MorvikTevlaServices::Add<server::INakamaApiService>(player);
  const struct {
    std::function<LogoutResult()> leave;
    AccountSignOutOutcome outcome;
    const char* line;
  } cases[] = {
      {[] { return LogoutResult{LogoutStatus::LoggedOut, true}; }, AccountSignOutOutcome::SignedOut,
       "Accounts: sign-out discarded unsynced SDK data"},
      {[] { return LogoutResult{LogoutStatus::RefusedCannotVerify}; }, AccountSignOutOutcome::Failed,
       "Accounts: sign-out refused (RefusedCannotVerify)"},
      {[]() -> LogoutResult { throw base::NotSupported("cannot"); }, AccountSignOutOutcome::Failed, "cannot"},
  };
  for (const auto& [leave, outcome, line] : cases) {
    player->leave = leave;
    sdk::MorvikAnalyticsManager::SetGamingId("7");
    EXPECT_EQ(time.Finish(AccountSignOut::SignOutAsync()), outcome) << line;
    const bool isTold = outcome == AccountSignOutOutcome::Failed;  // the next player's events must not have this id
    EXPECT_EQ(sdk::MorvikAnalyticsManager::Parameters().GetGamingId(), isTold ? "7" : "") << line;
    EXPECT_TRUE(log.Has(line)) << line;
  }
  player->leave = []() -> LogoutResult { throw base::Cancelled(); };
  const auto leaving = AccountSignOut::SignOutAsync();
  time.WaitFor(Settled(leaving));
  EXPECT_TRUE(leaving.WasCancelled());
}

TEST_F(LeavingTest, DeletingReturnsAndLogsTheResultOfTheServerClient) {
  EXPECT_EQ(time.Finish(AccountDeleter::DeleteAsync("7")), AccountDeleteOutcome::NotAvailable);
  sdk::MorvikTevlaServices::Add<server::INakamaApiService>(player);
  EXPECT_EQ(time.Finish(AccountDeleter::DeleteAsync("")), AccountDeleteOutcome::NotAvailable);
  const auto why = std::make_exception_ptr(base::InvalidOperation("no answer"));
  const struct {
    std::function<DeleteAccountAndSignOutResult()> erase;
    AccountDeleteOutcome outcome;
    const char* line;
  } cases[] = {
      {[] { return DeleteAccountAndSignOutResult{DeleteStatus::Deleted}; }, AccountDeleteOutcome::Deleted, ""},
      {[why] { return DeleteAccountAndSignOutResult{DeleteStatus::DeletionUnconfirmed, why}; },
       AccountDeleteOutcome::Unconfirmed, "Accounts: account deletion unconfirmed: no answer"},
      {[why] { return DeleteAccountAndSignOutResult{DeleteStatus::Failed, why}; }, AccountDeleteOutcome::Failed,
       "Accounts: account deletion failed (Failed): no answer"},
      {[]() -> DeleteAccountAndSignOutResult { throw base::NotSupported("cannot"); }, AccountDeleteOutcome::Failed,
       "cannot"},
  };
  for (const auto& [erase, outcome, line] : cases) {
    player->erase = erase;
    sdk::MorvikAnalyticsManager::SetGamingId("7");
    EXPECT_EQ(time.Finish(AccountDeleter::DeleteAsync("7")), outcome) << line;
    const bool isSignedIn = outcome != AccountDeleteOutcome::Deleted;
    EXPECT_EQ(sdk::MorvikAnalyticsManager::Parameters().GetGamingId(), isSignedIn ? "7" : "") << line;
    EXPECT_TRUE(log.Has(line)) << line;
  }
}

// ---- two accounts ----

struct FakePrompt : IAccountMergePrompt {
  SharedTask<AccountConflictChoice> ChooseAsync(server::AccountConflict, CancellationToken token) override {
    if (waits) co_await base::Delay(-1, token);
    if (cancels) throw base::Cancelled();
    if (fails) throw base::InvalidOperation("broken");
    co_return AccountConflictChoice::SwitchToIncomingAccount;
  }
  bool waits = false, cancels = false, fails = false;
};

TEST_F(AccountTest, AMergeIsAbortedWithoutAnAnswerOfThePlayer) {
  const base::LogCapture log;
  AccountsBootstrap::ResetStatics();
  GameAccountConflictResolver resolver;
  EXPECT_EQ(time.Finish(resolver.ResolveAsync({}, {})), AccountConflictChoice::Abort);
  EXPECT_TRUE(log.Has("no merge popup is registered"));

  const auto prompt = std::make_shared<FakePrompt>();
  AccountsBootstrap::RegisterMergePrompt(prompt);
  EXPECT_EQ(time.Finish(resolver.ResolveAsync({}, {})), AccountConflictChoice::SwitchToIncomingAccount);
  prompt->fails = true;
  EXPECT_EQ(time.Finish(resolver.ResolveAsync({}, {})), AccountConflictChoice::Abort);
  prompt->cancels = true;
  EXPECT_EQ(time.Finish(resolver.ResolveAsync({}, {})), AccountConflictChoice::Abort)
      << "a cancelled prompt must abort the merge";
  prompt->waits = true;
  const CancellationSource stop;
  const auto waiting = resolver.ResolveAsync({}, stop.Token());
  stop.Cancel();
  time.WaitFor(Settled(waiting));
  EXPECT_TRUE(waiting.WasCancelled());
  AccountsBootstrap::ResetStatics();
}

TEST_F(AccountTest, ReadsLevelAndDateOfTheOtherAccountsSave) {
  const struct {
    const char *progress, *wallet;
    int legacyLevel;
    bool hasData;
    int level;
    std::int64_t played;
  } cases[] = {
      {"", "", 0, false, 0, 0},
      {R"({"MaxLevel":0})", "", 0, false, 0, 700},
      {R"({"MaxLevel":41})", "", 0, true, 42, 700},
      {R"({"MaxLevel":41})", "{}", 50, true, 51, 700},
      {"", "{}", 0, true, 0, 800},
      {"", "{}", std::numeric_limits<int>::max(), true, ProgressData::LastLevel + 1, 800},
  };
  for (const auto& [progress, wallet, legacyLevel, hasData, level, played] : cases) {
    SCOPED_TRACE(std::string(progress) + wallet);
    const auto cloudProgress = std::make_shared<ProgressCloudObject>();
    cloudProgress->Json = progress;
    cloudProgress->UpdatedAt = 700;
    const auto cloudWallet = std::make_shared<WalletCloudObject>();
    cloudWallet->Json = wallet;
    cloudWallet->UpdatedAt = 800;
    const auto legacy = std::make_shared<VortelCloudProgress>();
    legacy->MaxLevel = legacyLevel;
    const IncomingSave save = IncomingSave::Parse(
        {{cloudProgress->Type(), cloudProgress}, {cloudWallet->Type(), cloudWallet}, {legacy->Type(), legacy}});
    EXPECT_TRUE(save.Known);
    EXPECT_EQ(save.HasData, hasData);
    EXPECT_EQ(save.Level, level);
    EXPECT_EQ(save.LastPlayed ? save.LastPlayed->UnixSeconds() : 0, played);
  }
}

TEST_F(AccountTest, AMergeQuestionFromAnotherThreadIsHandledOnTheMainThread) {
  AccountMergePrompt::Register();
  SharedTask<AccountConflictChoice> choosing;
  std::thread([&] { choosing = AccountMergePrompt().ChooseAsync({}, {}); }).join();
  EXPECT_FALSE(choosing.HasEnded());
  EXPECT_EQ(time.Finish(choosing), AccountConflictChoice::Abort);
  AccountsBootstrap::ResetStatics();
}

// An empty account is merged without asking the player.
TEST_F(AccountTest, ADamagedSaveOfTheOtherAccountDoesNotCountAsEmpty) {
  const auto progress = std::make_shared<ProgressCloudObject>();
  for (const char* json : {"nonsense", R"({"MaxLevel":4)", R"({"MaxLevel":"30"})"}) {
    progress->Json = json;
    EXPECT_FALSE(IncomingSave::Parse({{progress->Type(), progress}}).Known) << json;
  }
}

// ---- codes by e-mail ----

struct FakeCodePrompt : IEmailCodePrompt {
  explicit FakeCodePrompt(std::string answer) : code(std::move(answer)) {}
  SharedTask<std::string> RequestCodeAsync(std::string, CancellationToken) override {
    if (code == "broken") throw base::InvalidOperation(code);
    co_return code;
  }
  const std::string code;
};

struct ThrowingPrompt : IEmailCodePrompt, IAccountMergePrompt {
  SharedTask<std::string> RequestCodeAsync(std::string, CancellationToken) override { throw std::runtime_error("no"); }
  SharedTask<AccountConflictChoice> ChooseAsync(server::AccountConflict, CancellationToken) override {
    throw std::runtime_error("no");
  }
};

TEST_F(AccountTest, APromptThatThrowsAtTheCallCountsAsNoAnswer) {
  const auto prompt = std::make_shared<ThrowingPrompt>();
  EXPECT_EQ(time.Finish(GameEmailCodeVerifier(prompt).GetVerificationCodeAsync("mia@example.com", {})), "");
  EXPECT_EQ(time.Finish(GameAccountConflictResolver(prompt).ResolveAsync({}, {})), AccountConflictChoice::Abort);
}

TEST_F(AccountTest, SpacesAreRemovedFromATypedCode) {
  const std::pair<const char*, const char*> cases[] = {
      {" 1234 ", "1234"}, {"\u30001234\u00a0", "1234"}, {"   ", ""}, {"\u3000", ""}, {"", ""}, {"broken", ""}};
  for (const auto& [typed, code] : cases) {
    GameEmailCodeVerifier verifier(std::make_shared<FakeCodePrompt>(typed));
    EXPECT_EQ(time.Finish(verifier.GetVerificationCodeAsync("mia@example.com", {})), code);
  }
}

TEST_F(AccountTest, ANewCodePromptReplacesOneThatWasNeverUsed) {
  using sdk::MorvikTevlaServices;
  const auto make = [] { return std::make_shared<GameEmailCodeVerifier>(std::make_shared<FakeCodePrompt>("1")); };
  MorvikTevlaServices::Add<server::IEmailCodeVerifier>(make, sdk::ServiceLifeCycle::Singleton);
  for (const char* code : {"2", "3"}) {
    AccountsBootstrap::RegisterEmailCodePrompt(std::make_shared<FakeCodePrompt>(code));
    const auto verifier = MorvikTevlaServices::Get<server::IEmailCodeVerifier>();
    EXPECT_EQ(time.Finish(verifier->GetVerificationCodeAsync("mia@example.com", {})), code);
  }
  MorvikTevlaServices::Clear();
}

}  // namespace
}  // namespace game
