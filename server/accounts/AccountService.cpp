#include "server/accounts/AccountService.h"

#include "server/accounts/IAccountClient.h"
#include "server/accounts/legacy/StickyIdDeviceMigrator.h"
#include "server/core/NakamaLogger.h"

namespace server {

bool AccountService::IsReady() const {
  const auto client = server_->TryGetClient<IAccountClient>();
  return client && client->IsReady();
}

base::SharedTask<> AccountService::DeleteCurrentAccountAsync(base::CancellationToken token) {
  const std::string userId = server_->UserId();
  co_await server_->GetClient<IAccountClient>()->DeleteAccountAsync(token);
  onDeleted_(userId);
  if (StickyIdDeviceMigrator::ClearPendingUnlinkForDeletedAccount(userId)) {
    NakamaLogger::Auth().Info(
        "Account deleted: the pending legacy sticky-id unlink scoped to it was dropped (the account no longer "
        "exists).");
  }
}

}  // namespace server
