#include "game/accounts/linkanddelete/AccountDeleter.h"

#include "base/Log.h"
#include "engine/platform/Preferences.h"
#include "game/accounts/cloudsave/CloudSaveSync.h"
#include "game/accounts/cloudsave/NakamaGate.h"
#include "game/save/erasing/PendingLocalReset.h"
#include "sdk/analytics/AnalyticsUserIdHelper.h"
#include "sdk/core/AsyncExtensions.h"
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
  if (expectedUserId.empty() || !api) co_return AccountDeleteOutcome::NotAvailable;
  const auto deleting =
      co_await Settled(sdk::InvokeAsync([=] { return api->DeleteAccountAndSignOutAsync(expectedUserId, token); }));
  if (deleting.HasFailed()) {
    base::LogError("Accounts: account deletion failed: {}", base::Describe(deleting.Failure()));
    co_return AccountDeleteOutcome::Failed;
  }
  const DeleteAccountAndSignOutResult result = deleting.Result();
  if (result.Status == Status::Deleted) {
    sdk::MorvikTevla::SetGamingId("");  // there is no gaming id before the next sign-in
    co_return AccountDeleteOutcome::Deleted;
  }
  const std::string reason = base::Describe(result.Exception);
  if (result.Status == Status::DeletionUnconfirmed) {
    base::LogWarning("Accounts: account deletion unconfirmed: {}", reason);
    co_return AccountDeleteOutcome::Unconfirmed;
  }
  base::LogWarning("Accounts: account deletion failed ({}): {}", base::NameOf(result.Status), reason);
  co_return AccountDeleteOutcome::Failed;
}

// ---- deleting the account together with the progress on this device ----

static const std::string requestKey = "VTL_AccountDeletion";  // the id of the account that the player wants to delete

SharedTask<bool> AccountDeleter::EraseAsync(std::string expectedUserId) {
  Preferences::Set(requestKey, expectedUserId);
  Preferences::Save();
  const bool isStillMeant = co_await IsUnfinishedAsync();  // also true if the device has a new account meanwhile
  const auto deleting = co_await Settled(DeleteAsync(isStillMeant ? RequestedUserId() : expectedUserId));
  if (!deleting.HasSucceeded() || deleting.Result() != AccountDeleteOutcome::Deleted) co_return false;
  CloudSaveSync::OnAccountDeleted();
  sdk::AnalyticsUserIdHelper::Forget();  // analytics, too, must take the next player for another one
  Preferences::Delete(requestKey);
  PendingLocalReset::RequestWipe();  // saves both changes at once: a kill must not leave the request to the next player
  co_return true;
}

bool AccountDeleter::IsRequested() { return Preferences::Has(requestKey); }

SharedTask<bool> AccountDeleter::IsUnfinishedAsync() {
  if (!IsRequested()) co_return false;
  if (RequestedUserId() == Preferences::GetText(requestKey)) co_return true;
  // The server may have deleted the account without the game's knowledge. Then the device has a new account, without a
  // login. An account with a login is another one of the player's, which must stay.
  co_return co_await NakamaGate::IsSurelyUnlinkedAsync();
}

void AccountDeleter::ForgetRequest() {
  if (!IsRequested()) return;
  base::LogInfo("Accounts: the request to delete the account {} is dropped", Preferences::GetText(requestKey));
  Preferences::Delete(requestKey);
  Preferences::Save();
}

}  // namespace game
