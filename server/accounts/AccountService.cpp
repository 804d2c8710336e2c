#include "server/accounts/AccountService.h"

#include "server/accounts/AccountLoginMethods.h"
#include "server/accounts/IAccountClient.h"
#include "server/accounts/legacy/StickyIdDeviceMigrator.h"
#include "server/core/NakamaLogger.h"
#include "server/core/ReadyClient.h"

namespace server {

bool AccountService::IsReady() const {
  const auto client = server_->TryGetClient<IAccountClient>();
  return client && client->IsReady();
}

base::SharedTask<bool> AccountService::HasNoLoginAsync(base::CancellationToken token) {
  if (!IsReady()) co_return false;
  const auto reading = server_->GetClient<IAccountClient>()->GetAccountAsync(token);
  co_await base::Settled(reading);
  co_return reading.HasSucceeded() && AccountLoginMethods::ProviderCount(reading.Result()) == 0;
}

base::SharedTask<DeleteAccountResult> AccountService::DeleteCurrentAccountAsync(base::CancellationToken token) {
  const std::string userId = server_->UserId();
  co_await GetReadyClient<IAccountClient>(*server_)->DeleteAccountAsync(token);
  onDeleted_(userId);
  if (StickyIdDeviceMigrator::ClearPendingUnlinkForDeletedAccount(userId)) {
    NakamaLogger::Auth().Info(
        "Account deleted: the pending legacy sticky-id unlink scoped to it was dropped (the account no longer "
        "exists).");
  }
  co_return {.Success = true};
}

}  // namespace server
