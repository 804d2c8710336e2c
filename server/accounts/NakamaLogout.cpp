/*
 * Runs the sign-out. StartLogout joins a running one or starts RunAsync, which waits for a
 * predecessor, lets LeaveAsync end the session and then tells the OnLogout subscribers. LeaveAsync
 * prepares and unlinks the device before it calls the handler's Logout. Calls and the running
 * coroutine share wishes_ and isPastIdentityStep_: a wish to reset the identity can be added until
 * that step, because it is read only there.
 */
#include "server/accounts/NakamaLogout.h"

#include "base/Errors.h"
#include "base/FlowLocal.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/accounts/IAccountClient.h"
#include "server/accounts/UnsyncedChangesBeforeLogout.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "server/auth/PreferredIdStore.h"
#include "server/core/calls/ReadyClient.h"
#include "server/core/calls/TimeLimit.h"
#include "server/core/session/FormerAccounts.h"
#include "server/core/session/NakamaDeviceId.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {

static constexpr double patience = NakamaLogout::PreLogoutTimeout / 1000.0;
// True for code that OnLogout calls. The sign-out waits for its subscribers, so they must not wait for the sign-out.
static const base::FlowLocal<bool> isBeingTold;

static base::SharedTask<bool> NothingLost() { co_return false; }

base::SharedTask<bool> NakamaLogout::StartLogout(Wishes wishes, Token token) {
  if (wishes.suppressAutoAuth) NakamaAutoAuthSuppress::SetSuppressed(true);
  // A subscriber of OnLogout asks again after the session is gone. Handing it running_ would let
  // both wait for each other, so it gets a finished task, and only the identity reset is still
  // carried out.
  if (isBeingTold.Get() && !needs_.handler->IsAuthenticated()) {
    if (wishes.resetDeviceIdentity) needs_.handler->Logout(true);
    return NothingLost();
  }
  // Inside OnLogout this is false, so a sign-out that a subscriber starts for a newly signed-in
  // player gets no predecessor to wait for.
  const bool isRunning = running_ && !running_.HasEnded() && !isBeingTold.Get();
  const bool isNextPlayerHere = isPastIdentityStep_ && needs_.handler->IsAuthenticated();
  // Before the identity step, calls from outside OnLogout join. After it, a call joins only if
  // nobody is signed in and it wants no identity reset; otherwise a new run follows the current
  // one.
  if (isRunning && !isNextPlayerHere && !(isPastIdentityStep_ && wishes.resetDeviceIdentity)) {
    // Signs out again: a sign-in that has begun since would undo this sign-out.
    if (isPastIdentityStep_) needs_.handler->Logout();
    wishes_.suppressAutoAuth |= wishes.suppressAutoAuth;
    wishes_.resetDeviceIdentity |= wishes.resetDeviceIdentity;
    return running_;
  }
  // A sign-out still running here is past its identity step, so the new wishes cannot change its
  // reset. The flag is cleared now, not when the new run begins, so that calls made while that run
  // waits for its predecessor join it.
  wishes_ = wishes;
  isPastIdentityStep_ = false;
  return running_ = RunAsync(isRunning ? running_ : base::SharedTask<bool>(), std::move(token));
}

base::SharedTask<bool> NakamaLogout::RunAsync(base::SharedTask<bool> predecessor, Token token) {
  co_await base::Yield();  // callbacks from here on find this sign-out running
  // Settled, so a predecessor that failed does not stop this sign-out.
  if (predecessor) co_await base::Settled(predecessor);
  const bool isAnythingLost = co_await LeaveAsync(std::move(token));
  base::SharedTask<> telling;
  {
    // The flag covers only the start of the subscribers; the wait for them comes after the block,
    // outside its scope.
    const auto inside = isBeingTold.Set(true);
    telling = sdk::InvokeAllAsync(OnLogout);
  }
  co_await telling;
  co_return isAnythingLost;
}

base::SharedTask<bool> NakamaLogout::LeaveAsync(Token token) {
  const auto block = needs_.handler->BlockRecoveryDeviceAuthFallback();
  // Waits without the caller's token and ignores the answer: the sign-out goes on either way.
  co_await needs_.handler->SwitchGate()->AdmitAsync(PlatformAccountSwitchWaiter::Logout);
  SuppressAutoAuth();
  std::string leaving;
  bool isAnythingLost = false, isUnlinked = false;
  const auto isNextPlayerHere = [&] {
    return needs_.handler->IsAuthenticated() && needs_.handler->UserId() != leaving;
  };
  // `continue` in a do-while goes to the condition, not to the top. Example: A leaves and B signs
  // in during the unlinking. The condition is true, so the second round prepares B's sign-out,
  // skips the unlinking and ends if B is still the player.
  do {  // repeated for a player who has signed in during the sign-out, and leaves with it
    leaving = needs_.handler->UserId();
    // A confirmed deletion skips both the upload and the unlinking. One that is only possible
    // skips the upload but still unlinks.
    const DeletedAccountState deleted = deletedAccount_.Consume(leaving);
    co_await PrepareAsync(deleted == DeletedAccountState::NotDeleted, token);
    if (isNextPlayerHere()) continue;
    // Asked after the upload had its chance, so it counts only what is left. A loss in an earlier
    // round is kept.
    isAnythingLost |= UnsyncedChangesBeforeLogout::HasUnsyncedChanges();
    co_await needs_.handler->DrainDeviceIdSendsAsync(PreLogoutTimeout);
    // Only once: for a player who came later, the device may be the only way back.
    if (std::exchange(isUnlinked, true)) continue;
    if (deleted != DeletedAccountState::Confirmed) co_await UnlinkDeviceAsync();
  } while (isNextPlayerHere());
  // No co_await stands between the last check of the loop and Logout, so no other player can slip
  // in on the main thread. The flag is set first, so that a call made during Logout already finds
  // the step passed.
  isPastIdentityStep_ = true;
  needs_.handler->Logout(wishes_.resetDeviceIdentity);
  deletedAccount_ = {};  // a player who signs in again has an account that exists
  SuppressAutoAuth();
  co_return isAnythingLost;
}

// Called at the beginning and at the end of a sign-out, since a sign-in in between ends the suppression.
void NakamaLogout::SuppressAutoAuth() const {
  if (wishes_.suppressAutoAuth) NakamaAutoAuthSuppress::SetSuppressed(true);
}

// ---- before the sign-out ----

base::SharedTask<> NakamaLogout::PrepareAsync(bool uploads, Token token) {
  if (token.IsCancelled()) co_return;
  std::vector<base::AnySharedTask> tasks{TellSubscribersAsync(token)};
  if (uploads) tasks.push_back(UnsyncedChangesBeforeLogout::UploadAsync(PreLogoutTimeout, token));
  const base::SharedTask<> preparing = base::AllOf(std::move(tasks));
  // A second limit besides the token in TellSubscribersAsync: a subscriber that ignores its token
  // would otherwise hold up the sign-out.
  co_await base::EndsWithin(preparing, PreLogoutTimeout);
  if (preparing.HasEnded()) co_return;  // subscribers that obey their token end at the same moment
  NakamaLogger::Auth().Info(
      "OnPreLogout or the unsynced upload still running after {}s; abandoning it and proceeding with logout", patience);
}

base::SharedTask<> NakamaLogout::TellSubscribersAsync(Token token) {
  const base::CancellationSource limit({token});
  limit.CancelAfter(PreLogoutTimeout);
  const auto telling = co_await base::Settled(sdk::InvokeAllAsync(OnPreLogout, limit.Token()));
  const sdk::LogCategory& log = NakamaLogger::Auth();
  // The limit's token is cancelled by the caller or by the timer, so the caller's own token tells
  // which it was.
  if (telling.WasCancelled() && token.IsCancelled()) {
    log.Info("OnPreLogout cancelled; proceeding with logout");
  } else if (telling.WasCancelled()) {
    log.Info("OnPreLogout timed out after {}s; proceeding with logout", patience);
  } else if (telling.HasFailed()) {
    log.Exception(telling.Failure(), "OnPreLogout subscriber failed; proceeding with logout");
  }
}

base::SharedTask<UnlinkDeviceResult> NakamaLogout::ForceUnlinkDeviceAsync(Token token) {
  co_return co_await ForceUnlinkDeviceAsync(NakamaDeviceId::Get(*needs_.settings, *needs_.identityService), token);
}
base::FreeTask<UnlinkDeviceResult> NakamaLogout::ForceUnlinkDeviceAsync(std::string deviceId, Token token) {
  co_return co_await GetReadyClient<IAccountClient>(*needs_.server)->UnlinkDeviceAsync(deviceId, true, token);
}

base::SharedTask<> NakamaLogout::UnlinkDeviceAsync() {
  const auto unlink = [this](Token limit) { return ForceUnlinkDeviceAsync(std::move(limit)); };
  // Uses no token of the caller, so a cancelled sign-out still tries to unlink. Failures are only
  // logged, and an id the server does not find needs no warning.
  const auto unlinking = co_await base::Settled(WithinTimeAsync<UnlinkDeviceResult>(PreLogoutTimeout, unlink, {}));
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const std::exception_ptr error = unlinking.Failure();
  if (IsCancellation(error) || base::As<base::TimeoutError>(error)) {
    log.Info("ForceUnlinkDeviceAsync cancelled or timed out during logout; proceeding ({})", base::TypeNameOf(error));
  } else if (error) {
    log.Exception(error, "ForceUnlinkDeviceAsync failed during logout, proceeding with logout");
  } else if (const UnlinkDeviceStatus status = unlinking.Result().Status;
             status != UnlinkDeviceStatus::Success && status != UnlinkDeviceStatus::FailureIdNotFound) {
    log.Warn("ForceUnlinkDeviceAsync returned {} during logout; proceeding with local session clear",
             base::NameOf(status));
  }
}

// ---- a deleted account ----

void NakamaLogout::NoteAccountDeleted(const std::string& userId, bool isConfirmed) {
  if (userId.empty()) return;
  deletedAccount_.Note(userId, isConfirmed);
  // Only a confirmed deletion is entered in FormerAccounts, while the marker and the new preferred
  // id also follow from a possible one.
  if (isConfirmed) FormerAccounts::SetDeleted(userId);
  PreferredIdStore::Rotate("the account deletion");
}

}  // namespace server
