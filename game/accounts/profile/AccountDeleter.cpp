/*
 * Deletes the account on the server and arranges that the progress on this device goes with it.
 * EraseAsync stores a note, sends the request through DeleteAsync, and removes the note once the
 * ending is known. If the program stops in between, the note survives in the preferences, and
 * FinishAsync takes it up after a sign-in. Both treat an unconfirmed deletion like a confirmed
 * one.
 */
#include "game/accounts/profile/AccountDeleter.h"

#include <optional>

#include "base/Log.h"
#include "base/Record.h"
#include "engine/platform/Preferences.h"
#include "game/accounts/cloud/CloudSaveSync.h"
#include "game/accounts/cloud/GameReboot.h"
#include "game/accounts/cloud/NakamaGate.h"
#include "game/accounts/profile/AccountMergePrompt.h"
#include "game/save/PendingLocalReset.h"
#include "sdk/analytics/AnalyticsUserIdHelper.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/ITrustedTimeService.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/facade/MorvikTevla.h"
#include "server/core/INakamaApiService.h"

namespace game {
using base::SharedTask;
using engine::Preferences;
using server::DeleteAccountAndSignOutResult;
using server::INakamaApiService;
using Status = server::DeleteAccountAndSignOutStatus;

bool AccountDeleter::CanDelete() { return INakamaApiService::OfSignedInPlayer() != nullptr; }
std::string AccountDeleter::RequestedUserId() {
  const auto api = INakamaApiService::OfSignedInPlayer();
  return api ? api->UserIdTheGameKnows() : "";
}

SharedTask<AccountDeleteOutcome> AccountDeleter::DeleteAsync(std::string expectedUserId,
                                                             base::CancellationToken token) {
  const auto api = INakamaApiService::OfSignedInPlayer();
  // The id is empty if RequestedUserId found no signed-in player. Both cases end here, before a
  // request is sent.
  if (expectedUserId.empty() || !api) co_return AccountDeleteOutcome::NotAvailable;
  const SharedTask<DeleteAccountAndSignOutResult> deleting =
      sdk::InvokeAsync([=] { return api->DeleteAccountAndSignOutAsync(expectedUserId, token); });
  co_await Settled(deleting);
  if (deleting.HasFailed()) {
    base::LogError("Accounts: account deletion failed: {}", base::Describe(deleting.Failure()));
    co_return AccountDeleteOutcome::Failed;
  }
  const DeleteAccountAndSignOutResult result = deleting.Result();
  // An unconfirmed deletion counts too, since the account may no longer exist. After any other
  // status the player keeps the gaming id.
  const bool mayBeGone = result.Status == Status::Deleted || result.Status == Status::DeletionUnconfirmed;
  if (mayBeGone) sdk::MorvikTevla::SetGamingId("");  // there is no gaming id before the next sign-in
  const std::string reason = base::Describe(result.Exception);
  if (result.Status == Status::Deleted) co_return AccountDeleteOutcome::Deleted;
  if (result.Status == Status::DeletionUnconfirmed) {
    base::LogWarning("Accounts: account deletion unconfirmed: {}", reason);
    co_return AccountDeleteOutcome::Unconfirmed;
  }
  base::LogWarning("Accounts: account deletion failed ({}): {}", base::NameOf(result.Status), reason);
  co_return AccountDeleteOutcome::Failed;
}

// ---- deleting the account together with the progress on this device ----

namespace {
const std::string noteKey = "VTL_AccountDeletion", noteTimeKey = "VTL_AccountDeletionAt";
constexpr std::int64_t noteSeconds = 24 * 3600;  // after that, the player no longer expects the deletion
// True while EraseAsync or FinishAsync is at work, so that FinishAsync leaves a note alone that is
// already being handled. It lives only in memory: after a restart it is false, and a leftover note
// can be taken up.
bool isErasing = false;

// Returns the Unix seconds of a server, since the device's clock may be wrong by years. Empty before a server has
// answered.
std::optional<std::int64_t> TrustedNow() {
  const auto time = sdk::MorvikTevlaServices::TryGet<sdk::ITrustedTimeService>();
  return time && time->Trusted() ? std::optional(time->Timestamp()) : std::nullopt;
}
// Returns false if the age is unknown.
bool IsTooOld() {
  std::int64_t noted = 0;
  base::FromJsonValue(Preferences::GetText(noteTimeKey), noted);
  const std::optional<std::int64_t> now = TrustedNow();
  // A stored time of 0 means that no trusted time was known when the note was written, so such a
  // note does not expire. A note from second 1000000 is still valid at 1086400, when exactly 86400
  // seconds have passed, and too old at 1086401.
  return noted > 0 && now && *now - noted > noteSeconds;
}

void Forget() {
  Preferences::Delete(noteKey);
  Preferences::Delete(noteTimeKey);
  Preferences::Save();
}
// The note is removed last. If the program ends during the earlier steps, the note is still there
// and FinishAsync can repeat them.
void EraseWithNextStart() {
  CloudSaveSync::OnAccountDeleted();
  PendingLocalReset::RequestWipe();
  sdk::AnalyticsUserIdHelper::Forget();  // analytics, too, must take the next player for another one
  Forget();
}
bool IsGone(const SharedTask<AccountDeleteOutcome>& deleting) {
  return deleting.HasSucceeded() &&
         (deleting.Result() == AccountDeleteOutcome::Deleted || deleting.Result() == AccountDeleteOutcome::Unconfirmed);
}
}  // namespace

SharedTask<bool> AccountDeleter::EraseAsync(std::string expectedUserId) {
  isErasing = true;
  // The note must be saved before the request goes out. Otherwise a program end after the server's
  // deletion would leave the progress here with no trace of the player's wish.
  Preferences::Set(noteKey, expectedUserId);
  Preferences::Set(noteTimeKey, std::to_string(TrustedNow().value_or(0)));
  Preferences::Save();
  const SharedTask<AccountDeleteOutcome> deleting = DeleteAsync(expectedUserId);
  co_await Settled(deleting);
  // A deletion that failed also drops the note, so it is not repeated later without the player
  // asking again.
  IsGone(deleting) ? EraseWithNextStart() : Forget();
  isErasing = false;
  co_return IsGone(deleting);
}

void AccountDeleter::ForgetWish() {
  if (!Preferences::Has(noteKey)) return;
  base::LogInfo("Accounts: the interrupted account deletion is cancelled, since the player links or leaves an account");
  Forget();
}

// Unlike EraseAsync, this keeps the note when the deletion fails, so that a later sign-in can try
// again.
SharedTask<> AccountDeleter::FinishAsync() {
  const std::string userId = Preferences::GetText(noteKey);
  if (isErasing || userId.empty()) co_return;
  // Set before the wait, which can be long: a second sign-in meanwhile calls this again and must
  // return at once.
  isErasing = true;
  co_await AccountMergePrompt::AwaitHome();
  if (IsTooOld()) {
    base::LogWarning("Accounts: the deletion of {} was interrupted more than a day ago, and is cancelled", userId);
    isErasing = false;
    co_return Forget();
  }
  const auto isAnother = [&userId] {  // the device has led to a new account, since the deleted one is gone
    const auto api = INakamaApiService::OfSignedInPlayer();
    // With a note for "A" and a player signed in as "B", the account has changed. The note is read
    // again because ForgetWish may have removed it during a wait; the change is then the player's
    // own choice and must not erase the progress.
    return api && api->UserId() != userId && Preferences::GetText(noteKey) == userId;
  };
  // If the device already has another account, no request is needed. Otherwise the check runs
  // again after the request, as the account may change while it is under way.
  bool isGone = isAnother();
  if (!isGone) {
    const SharedTask<AccountDeleteOutcome> deleting = DeleteAsync(userId);
    co_await Settled(deleting);
    isGone = IsGone(deleting) || isAnother();
  }
  isErasing = false;
  if (!isGone) co_return;  // the next sign-in tries again
  base::LogInfo("Accounts: an interrupted account deletion is now complete");
  EraseWithNextStart();
  GameReboot::Run(RestartReason::AccountDeleted);
  // The service is looked up again after the reboot instead of being kept from before. The sign-in
  // for the device starts only if nobody is signed in and the gate allows it, and its end is not
  // awaited.
  const auto api = sdk::MorvikTevlaServices::TryGet<INakamaApiService>();
  if (api && !api->IsUserAuthenticated() && NakamaGate::ShouldRun()) {
    sdk::Forget(api->StartAuthentificationForDevice());
  }
}

}  // namespace game
