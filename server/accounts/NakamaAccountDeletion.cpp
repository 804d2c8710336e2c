/*
 * Takes a player's wish to delete the account through all checks, the request and the sign-out,
 * and lets callers with the same wish share one run. RunAsync repeats its checks after waiting,
 * since the signed-in user may change or a platform switch may begin during a co_await. Callers
 * can cancel until the request is sent; after that the run goes on to its end.
 */
#include "server/accounts/NakamaAccountDeletion.h"

#include "base/Errors.h"
#include "server/accounts/legacy/StickyIdDeviceMigrator.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using Status = DeleteAccountAndSignOutStatus;
using Result = DeleteAccountAndSignOutResult;

static std::exception_ptr Because(std::string text) {
  return std::make_exception_ptr(base::InvalidOperation(std::move(text)));
}

base::SharedTask<Result> NakamaAccountDeletion::DeleteAccountAndSignOutAsync(std::string expectedUserId, Token token) {
  // With another user signed in, the running deletion may be waiting for this caller: do not join it.
  const bool isRunning = running_ && !running_.HasEnded() && runningUserId_ == expectedUserId &&
                         needs_.handler->UserId() == expectedUserId;
  // A run that all its callers left before sending is about to end as cancelled, so a new caller
  // starts a fresh one. Once the request is sent, joining is right even then, since the deletion
  // can no longer be called off.
  const bool isJoining = isRunning && (callers_->isSent || !callers_->nobody.IsCancelled());
  // A new object, not a reset of the old one: an earlier run may still hold its own Callers.
  if (!isJoining) callers_ = std::make_shared<Callers>();
  ++callers_->left;
  // Only the last caller to leave cancels the run: with two callers, the first cancellation takes
  // `left` from 2 to 1 and changes nothing, the second reaches 0. The count is raised before the
  // watch is set, so that each callback finds its caller counted. The raw pointer avoids a cycle,
  // because the Callers own the watches.
  callers_->watches.push_back(token.OnCancelled([callers = callers_.get()] {
    if (--callers->left == 0) base::CancellationSource(callers->nobody).Cancel();
  }));
  if (isJoining) return running_;
  // Must come before the next line, which moves the id away.
  runningUserId_ = expectedUserId;
  return running_ = RunAsync(std::move(expectedUserId), callers_);
}

base::SharedTask<Result> NakamaAccountDeletion::RunAsync(std::string userId, std::shared_ptr<Callers> callers) {
  const Token token = callers->nobody.Token();
  if (userId.empty()) {
    co_return {Status::Failed, std::make_exception_ptr(base::ArgumentError(
                                   "No account to delete was named: nothing was deleted.", "expectedUserId"))};
  }
  const Accounts accounts = needs_.accountService();
  std::exception_ptr refusal = co_await FindObstacleAsync(userId, accounts, token);
  if (refusal) co_return {Status::Failed, refusal};
  // Without a block, since reading the account may need a new sign-in.
  const Status state = co_await sender_->ConfirmDeletionAsync(token);

  // Held from here through the sending and the sign-out, so that no recovery signs in by device id
  // meanwhile.
  const auto block = needs_.handler->BlockRecoveryDeviceAuthFallback();
  if (state == Status::Deleted) {  // by an earlier request whose answer was lost, or on another device
    co_await SignOutAsync(userId);
    co_return {.Status = Status::Deleted};
  }
  // The gate is asked a second time, since a switch may have begun while the account was read.
  refusal = co_await WaitForSwitchAsync(token);
  if (!refusal && state == Status::DeletionUnconfirmed) {
    const char* unread =
        "The account could not be read (offline, or the session could not be recovered): it was not deleted.";
    // A changed account is the more exact reason, so it is looked for first; the general text
    // serves if the right user is still signed in.
    refusal = FindOtherPlayer(userId, unread);
    if (!refusal) refusal = Because(unread);
  }
  if (refusal) co_return {Status::Failed, refusal};
  co_await needs_.handler->DrainDeviceIdSendsAsync(NakamaLogout::PreLogoutTimeout);
  // The last point at which the callers can stop the deletion. The drain does not get the token,
  // so a cancellation during it shows only here.
  if (token.IsCancelled()) co_return {Status::Failed, std::make_exception_ptr(base::Cancelled(token))};
  refusal = FindOtherPlayer(userId, "The signed-in account changed before the delete: nothing was deleted.");
  if (refusal) co_return {Status::Failed, refusal};

  // Set before the sending, with no co_await since the last check of the user. From now on, new
  // callers for this user join, and the token is not handed to the sender.
  callers->isSent = true;
  const Result result = co_await sender_->SendAsync(accounts);
  // Unless the deletion is certain, the player stays signed in. After Deleted, a new result is
  // returned, without the error the sender may have attached.
  if (result.Status != Status::Deleted) co_return result;
  co_await SignOutAsync(userId);
  co_return {.Status = Status::Deleted};
}

// Returns null if the deletion may go on. The token is checked before the gate's answer, so that a
// cancelled wait is reported as cancelled and not as a switch in progress.
base::SharedTask<std::exception_ptr> NakamaAccountDeletion::WaitForSwitchAsync(Token token) const {
  const bool isAdmitted =
      co_await needs_.handler->SwitchGate()->AdmitAsync(PlatformAccountSwitchWaiter::Deletion, token);
  if (token.IsCancelled()) co_return std::make_exception_ptr(base::Cancelled(token));
  if (isAdmitted) co_return nullptr;
  co_return Because("A platform account switch or its announce is in progress: nothing was deleted.");
}

// Returns null only if `userId` itself is signed in. The text for the signed-out case comes from
// the caller, as it depends on how far the deletion has got.
std::exception_ptr NakamaAccountDeletion::FindOtherPlayer(const std::string& userId, const char* whenSignedOut) const {
  if (!needs_.handler->IsAuthenticated()) return Because(whenSignedOut);
  const std::string signedIn = needs_.handler->UserId();
  return signedIn == userId ? nullptr : std::make_exception_ptr(SignedInAccountMismatchException(userId, signedIn));
}

base::SharedTask<std::exception_ptr> NakamaAccountDeletion::FindObstacleAsync(std::string userId, Accounts accounts,
                                                                              Token token) const {
  // Ends with this method, so that the read which follows in RunAsync is free to sign in again.
  const auto block = needs_.handler->BlockRecoveryDeviceAuthFallback();
  const std::exception_ptr refusal = co_await WaitForSwitchAsync(token);
  if (refusal) co_return refusal;
  // The service is checked only when somebody is signed in; otherwise the check below gives the
  // real reason, that nobody is.
  if (needs_.handler->IsAuthenticated() && !(accounts && accounts->IsReady())) {
    co_return Because("IAccountService is not ready: the account was not deleted.");
  }
  co_return FindOtherPlayer(userId, "Nobody is signed in: no account was deleted.");
}

base::SharedTask<> NakamaAccountDeletion::SignOutAsync(std::string deletedUserId) {
  // Both notes concern the deleted account, so they are made even if another player is signed in
  // by now and the logout is skipped.
  StickyIdDeviceMigrator::ClearPendingUnlinkForDeletedAccount(deletedUserId);
  needs_.logout->NoteAccountDeleted(deletedUserId, true);
  const auto& handler = *needs_.handler;
  if (handler.IsAuthenticated() && handler.UserId() != deletedUserId) {
    NakamaLogger::Auth().WarnTag("AccountLifecycle",
                                 "Another account was signed in during the deletion: it stays signed in.");
    co_return;
  }
  // Settled keeps a failed logout from throwing. The account is gone by then, so the failure is
  // only logged and the caller still gets Deleted.
  const auto leaving = co_await base::Settled(needs_.logout->StartLogout({.resetDeviceIdentity = true}));
  if (!leaving.Failure()) co_return;
  NakamaLogger::Auth().Exception(leaving.Failure(),
                                 "Sign-out after the account deletion threw; the deletion outcome stands");
}

}  // namespace server
