#include "game/accounts/profile/AccountDeleter.h"

#include "base/Log.h"
#include "server/core/INakamaApiService.h"

namespace game {
using base::SharedTask;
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
  const SharedTask<DeleteAccountAndSignOutResult> deleting = api->DeleteAccountAndSignOutAsync(expectedUserId, token);
  co_await Settled(deleting);
  if (deleting.HasFailed()) {
    base::LogError("Accounts: account deletion failed: {}", base::MessageOf(deleting.Failure()));
    co_return AccountDeleteOutcome::Failed;
  }
  const DeleteAccountAndSignOutResult result = deleting.Result();
  const std::string reason = result.Exception ? base::MessageOf(result.Exception) : "";
  if (result.Status == Status::Deleted) co_return AccountDeleteOutcome::Deleted;
  if (result.Status == Status::DeletionUnconfirmed) {
    base::LogWarning("Accounts: account deletion unconfirmed: {}", reason);
    co_return AccountDeleteOutcome::Unconfirmed;
  }
  base::LogWarning("Accounts: account deletion failed ({}): {}",
                   result.Status == Status::Failed ? "Failed" : "Unspecified", reason);
  co_return AccountDeleteOutcome::Failed;
}

}  // namespace game
