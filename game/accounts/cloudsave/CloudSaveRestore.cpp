#include "game/accounts/cloudsave/CloudSaveRestore.h"

#include "base/Errors.h"
#include "base/Log.h"
#include "base/Time.h"
#include "game/accounts/cloudsave/AccountSessionActions.h"
#include "game/accounts/cloudsave/CloudSaveCopy.h"
#include "game/accounts/cloudsave/CloudSaveSync.h"
#include "game/accounts/cloudsave/CloudSaveUpload.h"
#include "game/accounts/cloudsave/GameReboot.h"
#include "game/accounts/cloudsave/ProgressArrival.h"
#include "game/accounts/linkanddelete/AccountMergePrompt.h"
#include "game/accounts/profilescreen/PlayerProfileAccountSection.h"
#include "game/common/Game.h"
#include "game/save/SaveData.h"
#include "game/save/erasing/PendingLocalReset.h"
#include "game/save/players/CurrentPlayer.h"
#include "game/save/players/DevicePlayers.h"
#include "game/save/sections/ProgressData.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/identity/IIdentityService.h"
#include "server/accounts/IAccountService.h"
#include "server/storage/IStorageService.h"

namespace game {
using Reached = CloudSaveRestore::Reached;
using Services = sdk::MorvikTevlaServices;
using Storage = std::shared_ptr<server::IStorageService>;
using Way = CloudSaveCopy::Way;
using enum CloudSaveRestore::Stage;

namespace {
constexpr std::int64_t SyncTimeoutSeconds = 20;

std::set<std::string> AllSections() {
  const std::vector<std::string> all = SaveData::Names();
  return {all.begin(), all.end()};
}

void KeepForRestart() {
  try {
    PendingLocalReset::RequestApplyCurrent();
  } catch (...) {
    LogException("[CloudSave]");  // the sections themselves are stored in any case
  }
}

// Returns the player's login, or nothing if the server does not answer now.
SharedTask<std::optional<std::string>> LoginAsync(std::string account) {
  const DevicePlayer here = CurrentPlayer::Get();
  if (here.account == account && !here.login.empty()) co_return here.login;
  if (here.choice.account == account && !here.choice.login.empty()) co_return here.choice.login;
  const auto accounts = Services::TryGet<server::IAccountService>();
  if (!accounts) co_return "";
  co_return co_await accounts->LoginAsync(here.login);
}

// Returns true if the phone has a stored session for this login, so that its player has signed in here before. Shows
// nothing to the player.
SharedTask<bool> IsLoginOfPhoneAsync(std::string login) {
  const auto identity = Services::TryGet<sdk::IIdentityService>();
  if (login.empty() || !identity) co_return false;
  const auto restoring = co_await Settled(identity->TryRestoreSessionAsync());
  const bool isThere = restoring.HasSucceeded() && restoring.Result().UserAuthInfo;
  co_return isThere&& server::IAccountService::LoginOf(restoring.Result().UserAuthInfo->UserId) == login;
}

// The account belongs to another person, and stays as it is. The player goes on here with a new account. Returns false
// if the player is still signed in; the next start tries again.
SharedTask<bool> LeaveAsync(Reached reached) {
  reached(LeftOpen, {});
  if (!co_await AccountSessionActions::LeaveStrangersAccountAsync()) co_return false;
  sdk::Forget(AccountSessionActions::StartGuestSession());
  co_return true;
}

// Returns what the question shows of the account's progress.
AccountMergePopupData WhatComes(const CloudSaveCopy& cloud, const ProgressArrival& arrival) {
  AccountMergePopupData shown;
  if (const ProgressData* progress = cloud.Progress()) {
    shown.IncomingLevel = progress->MaxLevel + 1;
    if (progress->LastUpdateTime() > 0) shown.IncomingLastPlayed = Date::FromUnixSeconds(progress->LastUpdateTime());
  } else if (!arrival.hasProgress) {  // a guest who waits here then takes over the account, see NextPlayer
    const std::optional<DevicePlayer> guest = DevicePlayers::WaitingGuest();
    shown.IncomingLevel = 1 + (guest ? DevicePlayers::HighestLevel(*guest) : 0);
  }
  return shown;
}

// Stores the player's answer, which the next step carries out. `mayTakeAlong`: see ProgressArrival::MayTakeAlong.
void StoreAnswer(bool keeps, bool mayTakeAlong, const std::string& account, const ProgressArrival& arrival) {
  using enum ProgressPlan;
  if (!keeps) {
    const bool isNew = mayTakeAlong && !arrival.hasProgress;
    CurrentPlayer::Choose(isNew ? Merge : Replace, account, arrival.login);
  } else if (mayTakeAlong) {
    CurrentPlayer::Choose(TakeAlong, account, arrival.login, arrival.progressId);
  } else {
    CurrentPlayer::Choose(Keep, account, "", arrival.progressId);
  }
}

// Asks the player which progress counts. Needed if the account has become another one without the player's doing: it
// was merged on another phone, or another person has linked it. Also needed if the player has signed out, and then
// signs in with a login that is new here: see ProgressArrival::MayTakeAlong.
SharedTask<> AskAsync(CloudSaveWork work, CloudSaveCopy cloud, ProgressArrival arrival, Reached reached) {
  LogInfo("[CloudSave] The account is another one now, {}, asking the player which progress to keep", work.account);
  CurrentPlayer::NoteSaved(false);
  AccountMergePopupData levels = WhatComes(cloud, arrival);
  co_await AccountMergePrompt::AwaitHome(work.token);
  levels.CurrentLevel = AccountMergePrompt::CurrentLevel();
  const DevicePlayer here = CurrentPlayer::Get();
  // Another person may have signed in on this phone, so its last login proves nothing.
  const bool isOwnAccount = !here.IsDoubtful() && here.HasUsed(work.account, arrival.login);
  levels.DeletesCurrent = arrival.DeletesCurrent(arrival.Here());
  const bool mayTakeAlong = arrival.MayTakeAlong(arrival.Here());
  levels.DeletesIncoming = isOwnAccount || mayTakeAlong;
  const server::AccountConflictChoice choice = co_await AccountMergePrompt::ShowPopupAsync(levels, work.token);
  work.token.ThrowIfCancelled();
  const bool keeps = choice == server::AccountConflictChoice::KeepCurrentAccount;
  if (choice == server::AccountConflictChoice::SwitchToIncomingAccount || (keeps && levels.DeletesIncoming)) {
    StoreAnswer(keeps, mayTakeAlong, work.account, arrival);
    CloudSaveSync::Tick(true);  // does the next step at once
    co_return;
  }
  reached(LeftOpen, {});
  if (mayTakeAlong) co_return co_await AccountSessionActions::LeaveBorrowersAccountAsync();
  if (keeps && co_await LeaveAsync(reached)) PlayerProfileAccountSection::TellOfSignOut();
}

// Requests that the account's player takes over the device at the next start. The local progress stays on the device
// until its owner signs in again.
void ChangePlayer(const CloudSaveWork& work, const CloudSaveCopy& cloud, const ProgressArrival& arrival,
                  const Reached& reached) {
  const DevicePlayer next = arrival.NextPlayer();
  const bool isSameProgress = next.account.empty() || arrival.IsProgressOf(next);
  CurrentPlayer::ForgetChoice();
  const DevicePlayer here = CurrentPlayer::Get();
  if (here.MayBeGuests() && !here.IsNot(arrival.account, next.login)) CurrentPlayer::BecomeGuest();
  // This device may have another progress of the same person. The first step after the restart decides which one
  // counts.
  if (!isSameProgress) {
    reached(Apart, {});
    return DevicePlayers::RequestChange(next);
  }
  PendingLocalReset::RequestPlayer(next, cloud.ForAnotherPlayer(work));
  // The next start merges the account's progress into the data that `next` has on this device. That data may be missing
  // in the cloud, so all sections are uploaded.
  reached(InStep, AllSections());
}

void NoteInStep(const ProgressArrival& arrival, CurrentPlayer::Before before) {
  CurrentPlayer::NoteInStep(arrival.account, arrival.login, arrival.progressId, before);
}

// The local progress replaces the account's. The player's other devices ask which one counts.
SharedTask<> KeepAsync(CloudSaveWork work, CloudSaveCopy cloud, ProgressArrival arrival, Reached reached) {
  const std::string newId = CurrentPlayer::Get().choice.newId;
  // Lets the wallet note the cloud's balances, which it replaces. If an earlier upload has arrived without an answer,
  // the balances are added up instead: another device may have earned coins since.
  if (arrival.progressId != newId) cloud.Restore(work, Way::Keep);
  arrival.progressId = newId;
  const auto unsent = co_await CloudSaveUpload::RunAsync(work, AllSections(), arrival.progressId);
  work.token.ThrowIfCancelled();
  if (!unsent.empty()) {  // the next step tries again
    co_return LogWarning("[CloudSave] The progress of this device could not be uploaded to the account, will retry: {}",
                         Describe(unsent.front().why));
  }
  NoteInStep(arrival, CurrentPlayer::Before::OtherProgress);
  reached(InStep, {});
  CloudSaveSync::Restored.Raise();
}

// Returns true if the account has nothing that the local save lacks. The uploads can then begin at once, even during a
// run: if this phone breaks, everything since its last upload is lost.
bool IsInStepWithoutRestart(const CloudSaveWork& work, const CloudSaveCopy& cloud, const ProgressArrival& arrival) {
  return arrival.Decide() == ProgressPlan::Merge && !cloud.HasNews(work);
}

}  // namespace

SharedTask<bool> CloudSaveRestore::SynchronizeAsync(Storage storage) {
  const CancellationSource limit;
  limit.CancelAfter(SyncTimeoutSeconds * 1000);
  const auto syncing = co_await Settled(storage->EnsureSyncedAsync(limit.Token()));
  const bool isTooSlow = syncing.WasCancelled() && limit.IsCancelled();
  if (syncing.HasFailed() || isTooSlow) {
    LogWarning("[CloudSave] Sync still failing, will retry: {}",
               isTooSlow ? Format("not complete after {} seconds", SyncTimeoutSeconds) : Describe(syncing.Failure()));
  }
  co_return syncing.HasSucceeded();
}

SharedTask<> CloudSaveRestore::RunAsync(CloudSaveWork work, Reached reached) {
  const DevicePlayer here = CurrentPlayer::Get();
  const bool isUnexpected = here.IsGuest() || (!here.account.empty() && here.account != work.account);
  // Synchronizes again: the player may be asked about this account, and its data from the sign-in may be old.
  if (isUnexpected && CurrentPlayer::Chosen(work.account, "") != ProgressPlan::Replace &&
      !co_await SynchronizeAsync(work.storage))
    co_return;
  const std::optional<CloudSaveCopy> cloud = co_await CloudSaveCopy::ReadAsync(work);
  const std::optional<std::string> login = co_await LoginAsync(work.account);
  if (!cloud || !login) co_return;
  const bool isLoginOfPhone = isUnexpected && co_await IsLoginOfPhoneAsync(*login);
  const auto arrives = [&] {
    return ProgressArrival{.account = work.account,
                           .login = *login,
                           .progressId = cloud->ProgressId(),
                           .hasProgress = cloud->HasProgress(),
                           .isOther = cloud->HasOtherProgress(),
                           .isLoginOfPhone = isLoginOfPhone};
  };
  SaveData::FlushSoon(true);
  if (!IsInStepWithoutRestart(work, *cloud, arrives())) {
    while (GameReboot::WouldInterrupt()) co_await Delay(100, work.token);
  }
  work.token.ThrowIfCancelled();

  // From here on there is no wait, so that the game saves nothing during these steps.
  SaveData::FlushSoon(true);  // a level may have been won in the meantime
  const ProgressArrival arrival = arrives();
  const ProgressPlan plan = arrival.Decide();
  // Somebody has linked the account on another device, such as the player's old phone, which now belongs to a friend.
  if (plan == ProgressPlan::Leave) {
    LogInfo("[CloudSave] Another device has linked the account {}, this player goes on with a new one", work.account);
    co_await LeaveAsync(reached);
    co_return;
  }
  if (plan == ProgressPlan::Ask) co_return co_await AskAsync(work, *cloud, arrival, reached);
  if (plan == ProgressPlan::ChangePlayer) {
    ChangePlayer(work, *cloud, arrival, reached);
    CloudSaveSync::Restored.Raise();
    co_return GameReboot::Run(RestartReason::ProgressRestored);
  }
  if (plan == ProgressPlan::TakeAlong) CurrentPlayer::TakeAlong();
  if (plan == ProgressPlan::Keep || plan == ProgressPlan::TakeAlong)
    co_return co_await KeepAsync(work, *cloud, arrival, reached);
  const bool replaces = plan == ProgressPlan::Replace;
  const CloudSaveCopy::Outcome restored = cloud->Restore(work, replaces ? Way::Replace : Way::Merge);
  if (restored.isChanged) KeepForRestart();
  using Before = CurrentPlayer::Before;
  NoteInStep(
      arrival,
      arrival.hasProgress
          ? Before::Same
          : Before::NoProgress);  // even if the uploads fail: the cloud's copy must not replace what is won from now on
  reached(InStep, restored.uploads);
  CloudSaveSync::Restored.Raise();
  // The running game must not go on with its old values. The uploads follow after the restart.
  if (restored.isChanged) GameReboot::Run(RestartReason::ProgressRestored);
}

}  // namespace game
