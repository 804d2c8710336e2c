// Only the named account is deleted, and the player is told the real result.
#include <gtest/gtest.h>

#include "base/SharedTask.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/accounts/NakamaApiService.h"
#include "server/accounts/legacy/StickyIdDeviceMigrator.h"
#include "server/core/session/FormerAccounts.h"
#include "server/core/session/IUnsyncedChangesSource.h"
#include "tests/server/support/TestDevice.h"

using namespace server;

namespace {
constexpr auto getAccount = "nakama.api.AccountService/GetAccount";
constexpr auto deleteAccount = "nakama.api.AccountService/DeleteAccount";
using enum DeleteAccountAndSignOutStatus;

struct Deletion : testing::Test, TestDevice {
  Deletion() { SignIn(); }
  // Also used after a deletion, when it leaves the id of the new account in user.
  void SignIn() {
    Initialize();
    user = handler->UserId();
  }
  DeleteAccountAndSignOutResult Delete(const std::string& userId) {
    return time.Finish(api->DeleteAccountAndSignOutAsync(userId, {}));
  }
  // Members are initialized before the constructor's body runs, so the service already exists when
  // the player signs in and has to notice the session by itself.
  const std::shared_ptr<NakamaApiService> api = std::make_shared<NakamaApiService>(Needs());
  std::string user;
};

TEST_F(Deletion, TheResultSaysWhetherTheAccountWasDeleted) {
  struct Case {
    const char* what;
    // Faults for successive calls, where {} lets a call through. The first read comes before the
    // deletion; if the deletion's outcome is unclear, a further read decides. {{}, away} therefore
    // lets the deletion be sent and then hides whether it worked.
    std::vector<Fault> reads, deletes;
    DeleteAccountAndSignOutStatus status;
    bool isKept;  // on the server
    std::size_t sent;
  };
  const Fault away = Fault::Refuse(StatusCode::Unavailable);
  const Fault noSession = Fault::Refuse(StatusCode::Unauthenticated);
  // The status follows what could be learned, not what happened. After a broken connection the
  // account is looked up: found means Failed, missing means Deleted, and no usable answer means
  // DeletionUnconfirmed, even though the account is gone in those rows. If the very first read
  // fails, nothing is sent.
  const Case cases[] = {
      {"all is well", {}, {}, Deleted, false, 1},
      {"the server cannot be reached", {away}, {}, Failed, true, 0},
      {"the server does not allow it", {}, {Fault::Refuse(StatusCode::FailedPrecondition)}, Failed, true, 1},
      {"the connection breaks before", {}, {away}, Failed, true, 1},
      {"the connection breaks after", {}, {Fault::Cut()}, Deleted, false, 1},
      {"the connection breaks, and the server needs some more seconds", {}, {Fault::Late(5)}, Deleted, false, 1},
      {"it arrives twice", {}, {Fault::Twice()}, Deleted, false, 1},
      {"its session has ended, and nobody says why", {{}, noSession}, {Fault::Cut()}, DeletionUnconfirmed, false, 1},
      {"nobody can tell afterwards", {{}, away}, {Fault::Cut()}, DeletionUnconfirmed, false, 1},
      {"no answer", {}, {Fault::Slow(100)}, DeletionUnconfirmed, false, 1},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.what);
    for (const Fault& fault : one.reads) standIn->Next(getAccount, fault);
    for (const Fault& fault : one.deletes) standIn->Next(deleteAccount, fault);
    // The count runs on through all cases of this test, so only the difference belongs to this
    // one.
    const std::size_t before = Asked(deleteAccount);
    const double begun = base::Uptime();
    const DeleteAccountAndSignOutResult result = Delete(user);
    // Holds for the last case too: its answer is held back for 100, so the deletion has to give up
    // waiting long before it comes.
    EXPECT_LT(base::Uptime() - begun, 30);
    EXPECT_EQ(result.Status, one.status);
    EXPECT_EQ(result.Exception == nullptr, one.status == Deleted);
    EXPECT_EQ(accounts.Has(user), one.isKept);
    // Unless the deletion is certain, the player stays signed in, which is what makes another
    // attempt possible.
    EXPECT_EQ(api->UserId(), one.status == Deleted ? "" : user);
    EXPECT_EQ(Asked(deleteAccount) - before, one.sent);
    standIn->CalmDown();
    // In these cases the account no longer exists, so the second attempt must accept a missing
    // account as Deleted. The faults are cleared before it, or one left over could spoil it.
    if (one.status == DeletionUnconfirmed) EXPECT_EQ(Delete(user).Status, Deleted) << "the player tries again";
    // Lets an answer that is still held back, such as the one delayed by 100, run out before the
    // next case.
    time.Pass(100);
    // A kept account is still signed in, and the next case uses it again.
    if (one.isKept) continue;
    const std::string gone = user;
    SignIn();  // play continues with a new account
    EXPECT_NE(user, gone);
    EXPECT_FALSE(accounts.Has(gone));
    // A deleted account must not be recorded as replaced by the new one, although both were used
    // on the same device.
    EXPECT_EQ(FormerAccounts::SuccessorOf(gone), "");
  }
}

// The answer is due after 3 and the deletion is still waiting after 1. The steps that follow must
// not make it give up: the result has to be Deleted, not DeletionUnconfirmed.
TEST_F(Deletion, AnAnswerThatArrivedWhileTheMainThreadRestedIsAccepted) {
  standIn->Next(deleteAccount, Fault::Slow(3));
  const auto deleting = api->DeleteAccountAndSignOutAsync(user, {});
  time.Pass(1);
  for (int i = 0; i < 20; ++i) base::StepTasks(1);  // the main thread rests
  EXPECT_EQ(time.Finish(deleting).Status, Deleted);
}

TEST_F(Deletion, ASecondRequestGetsTheResultOfTheFirst) {
  standIn->Next(deleteAccount, Fault::Slow(2));
  const auto first = api->DeleteAccountAndSignOutAsync(user, {});
  // The first request is now under way but unanswered, so the second has to join it. A count of 1
  // at the end shows that it sent nothing itself.
  time.Pass(1);
  const auto second = api->DeleteAccountAndSignOutAsync(user, {});
  EXPECT_EQ(time.Finish(first).Status, Deleted);
  EXPECT_EQ(time.Finish(second).Status, Deleted);
  EXPECT_EQ(Asked(deleteAccount), 1u);
}

// The handler runs inside the deletion that it asks for again. If it joined that deletion, each
// would wait for the other. By then the session has ended, so it gets an answer of its own, and
// gets it before Delete returns.
TEST_F(Deletion, ARequestInALogoutHandlerDoesNotBlockTheDeletion) {
  DeleteAccountAndSignOutResult again;
  api->OnLogout().Add("test",
                      [&]() -> base::SharedTask<> { again = co_await api->DeleteAccountAndSignOutAsync(user, {}); });
  EXPECT_EQ(Delete(user).Status, Deleted);
  EXPECT_EQ(base::MessageOf(again.Exception), "Nobody is signed in: no account was deleted.");
}

TEST_F(Deletion, IsCancelledOnlyWhenAllCallersCancel) {
  // The round in which both cancel must come first, since it leaves the account in place for the
  // round that deletes it.
  for (const bool doBothCancel : {true, false}) {
    // The slow first read keeps the deletion from being sent, so the cancellations after 1 still
    // come in time.
    standIn->Next(getAccount, Fault::Slow(2));
    const base::CancellationSource one, other;
    const auto first = api->DeleteAccountAndSignOutAsync(user, one.Token());
    const auto second = api->DeleteAccountAndSignOutAsync(user, other.Token());
    time.Pass(1);
    one.Cancel();
    if (doBothCancel) other.Cancel();
    // The second caller's result is examined. If only the first caller cancels, the shared
    // deletion goes on for the second.
    const DeleteAccountAndSignOutResult result = time.Finish(second);
    EXPECT_EQ(result.Status, doBothCancel ? Failed : Deleted);
    EXPECT_EQ(accounts.Has(user), doBothCancel);
    if (!doBothCancel) continue;
    ASSERT_TRUE(base::As<base::Cancelled>(result.Exception));
    EXPECT_EQ(base::As<base::Cancelled>(result.Exception)->token, other.Token())
        << "each caller must get the cancellation of its own token";
  }
}

// The first request had no other caller, so its cancellation ends the shared work. The second must
// start afresh instead of joining what is being cancelled, and the count of 1 shows that only the
// second sent a deletion.
TEST_F(Deletion, ARequestAfterACancelledOneIsNotCancelled) {
  standIn->Next(getAccount, Fault::Slow(2));
  const base::CancellationSource hasty;
  const auto first = api->DeleteAccountAndSignOutAsync(user, hasty.Token());
  time.Pass(1);
  hasty.Cancel();
  const auto second = api->DeleteAccountAndSignOutAsync(user, {});
  EXPECT_EQ(time.Finish(first).Status, Failed);
  EXPECT_EQ(time.Finish(second).Status, Deleted);
  EXPECT_EQ(Asked(deleteAccount), 1u);
}

TEST_F(Deletion, AnAccountThatWasNotDeletedUploadsAtItsNextSignOut) {
  struct Unsynced : IUnsyncedChangesSource {
    bool HasUnsyncedChanges() override { return false; }
    base::FreeTask<> UploadBeforeLogoutAsync(base::CancellationToken) override {
      ++uploads;
      co_return;
    }
    int uploads = 0;
  };
  const auto unsynced = std::make_shared<Unsynced>();
  sdk::MorvikTevlaServices::Add<IUnsyncedChangesSource>(unsynced);
  // Gives the guest account a Google login, the way back into the same account after the logout
  // below.
  time.Finish(server->GetClient<IAccountClient>()->LinkGoogleAsync("anna"));
  // The deletion is refused, the read before it succeeds and the read after it hangs. The outcome
  // is thus still open when the player signs out.
  standIn->Next(deleteAccount, Fault::Refuse(StatusCode::Unavailable));
  standIn->Next(getAccount, {});
  standIn->Next(getAccount, Fault::Slow(100));  // the account may still exist
  const auto deleting = api->DeleteAccountAndSignOutAsync(user, {});
  time.Pass(1);
  const auto leaving = api->TryLogoutAsync({.AllowOrphaningGuestAccount = true}, {});
  EXPECT_TRUE(time.Finish(leaving).IsLoggedOut());
  EXPECT_EQ(time.Finish(deleting).Status, DeletionUnconfirmed);
  standIn->CalmDown();

  const auto google = handler->GetAuthenticator(NakamaLoginType::GoogleSignIn);
  const auto back = google->AuthenticateAsync(server->GetClient<INakamaApiClient>(), {.Token = "anna"});
  time.Finish(handler->ProcessAuthenticationResult(time.Finish(back), false));
  // Without this the rest would prove nothing, because only the account whose deletion was in
  // doubt may show a leftover of it.
  ASSERT_EQ(handler->UserId(), user);
  // Drops uploads counted during the first logout, so that the 1 below comes from the second
  // alone.
  unsynced->uploads = 0;
  EXPECT_TRUE(time.Finish(api->TryLogoutAsync({}, {})).IsLoggedOut());
  EXPECT_EQ(unsynced->uploads, 1);
  // The registry is static, so later tests would otherwise find this test's service in it.
  sdk::MorvikTevlaServices::Clear();
}

TEST_F(Deletion, UsesTheRegisteredAccountServiceAndReportsItsErrors) {
  using Deleting = base::SharedTask<DeleteAccountResult>;
  struct Doubtful : IAccountService {
    bool IsReady() const override { return isReady; }
    bool isReady = true;
    Deleting DeleteCurrentAccountAsync(base::CancellationToken) override { return answer(); }
    std::function<Deleting()> answer;
  };
  struct Case {
    std::function<Deleting()> answer;
    const char* message;
  };
  // Three ways to fail: a task whose result reports no success, a throw from the call itself (that
  // lambda is no coroutine, so no task comes into being), and an empty task.
  const Case cases[] = {
      {[]() -> Deleting { co_return {}; }, "The server did not confirm the deletion: the account was not deleted."},
      // In these cases nothing was sent, so the result need not be checked.
      {[]() -> Deleting { throw base::Cancelled({}, "broken"); }, "broken"},
      {[] { return Deleting(); }, "DeleteCurrentAccountAsync returned no task."},
  };
  const auto doubtful = std::make_shared<Doubtful>();
  // api was built before this, so it has to look the service up when a deletion is requested.
  sdk::MorvikTevlaServices::Add<IAccountService>(doubtful);
  for (const Case& one : cases) {
    doubtful->answer = one.answer;
    standIn->Next(getAccount, {});
    // Makes a needless check visible: a second read would fail and turn the status into
    // DeletionUnconfirmed instead of Failed.
    standIn->Next(getAccount, Fault::Refuse(StatusCode::Unavailable));
    const DeleteAccountAndSignOutResult result = Delete(user);
    EXPECT_EQ(result.Status, Failed);
    EXPECT_EQ(base::MessageOf(result.Exception), one.message);
    EXPECT_EQ(api->UserId(), user);
    // Removes the second read's fault, which was not used up and would otherwise hit the first
    // read of the next case.
    standIn->CalmDown();
  }
  doubtful->isReady = false;
  EXPECT_EQ(base::MessageOf(Delete(user).Exception), "IAccountService is not ready: the account was not deleted.");
  sdk::MorvikTevlaServices::Clear();
}

TEST_F(Deletion, SucceedsEvenIfTheCallbackForDeletedAccountsThrows) {
  const auto service = std::make_shared<AccountService>(
      server->GetClient<IAccountClient>(), [this] { return user; },
      [](const std::string& userId) { throw std::runtime_error("no " + userId); });
  // The note names the account about to be deleted. It must be gone afterwards even though the
  // callback throws.
  StickyIdDeviceMigrator::NotePendingUnlink("former", user);
  EXPECT_TRUE(time.Finish(service->DeleteCurrentAccountAsync({})).Success);
  EXPECT_TRUE(log.Has("no " + user));
  EXPECT_EQ(StickyIdDeviceMigrator::PendingUnlink(), "");
}

TEST_F(Deletion, IsRefusedQuicklyDuringAPlatformAccountSwitch) {
  standIn->Next(getAccount, Fault::Slow(2));
  const auto deleting = api->DeleteAccountAndSignOutAsync(user, {});
  time.Pass(1);
  // Stays in scope to the end, so a request with the device's id counts as open all the while,
  // even during the last deletion, which must succeed regardless.
  const auto sending = handler->TryBeginDeviceIdSend(*handler->TryGetAnnouncedAccount());
  const auto gate = handler->SwitchGate();
  time.Finish(gate->EnterAsync({}));
  ASSERT_TRUE(gate->TryEnterDeviceId());
  const auto announced = gate->BeginAnnounce("ben");
  // The gate is left but the announce stays open until announced() is called. The deletion, still
  // in its slow first read, meets that announce and must give up instead of waiting.
  gate->Exit();
  const double begun = base::Uptime();
  const DeleteAccountAndSignOutResult result = time.Finish(deleting);
  EXPECT_EQ(base::MessageOf(result.Exception),
            "A platform account switch or its announce is in progress: nothing was deleted.");
  EXPECT_LT(base::Uptime() - begun, 8) << "the deletion must not wait for other requests of this device";
  EXPECT_EQ(Asked(deleteAccount), 0u);
  announced();
  EXPECT_EQ(Delete(user).Status, Deleted);
}

TEST_F(Deletion, DeletesOnlyTheNamedAccount) {
  EXPECT_TRUE(base::As<base::ArgumentError>(Delete("").Exception));
  const DeleteAccountAndSignOutResult other = Delete("ben");
  ASSERT_TRUE(base::As<SignedInAccountMismatchException>(other.Exception));
  // The error carries the id of the account that is really signed in, not the one that was asked
  // for.
  EXPECT_EQ(base::As<SignedInAccountMismatchException>(other.Exception)->SignedInUserId, user);

  standIn->Next(getAccount, Fault::Slow(2));  // the player signs out in between
  const auto deleting = api->DeleteAccountAndSignOutAsync(user, {});
  time.Pass(1);
  // The id matched when the request was made, so only a second look at the session after the read
  // can notice that the player has left.
  handler->Logout();
  EXPECT_EQ(time.Finish(deleting).Status, Failed);
  EXPECT_EQ(Delete(user).Status, Failed);
  EXPECT_TRUE(accounts.Has(user));
  // Covers all four requests of this test: the empty id, the wrong id, the one overtaken by the
  // logout and the one made while signed out.
  EXPECT_EQ(Asked(deleteAccount), 0u);
}
}  // namespace
