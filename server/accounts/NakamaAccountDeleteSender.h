#pragma once
#include <memory>

#include "server/accounts/IAccountService.h"
#include "server/auth/NakamaAuthenticationHandler.h"
#include "server/core/LogoutResult.h"

namespace server {

// Asks the server to delete the account of the session, and finds out what became of it. Main thread.
class NakamaAccountDeleteSender : public std::enable_shared_from_this<NakamaAccountDeleteSender> {
 public:
  NakamaAccountDeleteSender(std::shared_ptr<NakamaAuthenticationHandler> handler, std::shared_ptr<INakamaServer> server)
      : handler_(std::move(handler)), server_(std::move(server)) {}

  // Answers after 15 seconds at the latest, and one look at the account when the answer was lost. What the server still
  // owes then may come within a minute.
  base::SharedTask<DeleteAccountAndSignOutResult> SendAsync(std::shared_ptr<IAccountService> accounts);

 private:
  base::SharedTask<> WatchAbandonedAsync(base::SharedTask<> deleting);
  base::SharedTask<DeleteAccountAndSignOutStatus> ConfirmDeletionAsync();
  const std::shared_ptr<NakamaAuthenticationHandler> handler_;
  const std::shared_ptr<INakamaServer> server_;
};

}  // namespace server
