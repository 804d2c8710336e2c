#pragma once
#include <memory>

#include "server/accounts/IAccountService.h"
#include "server/auth/NakamaAuthenticationHandler.h"
#include "server/core/session/LogoutResult.h"

namespace server {

// Asks the server to delete the account of the session, and finds out whether it was deleted. Main thread.
class NakamaAccountDeleteSender : public std::enable_shared_from_this<NakamaAccountDeleteSender> {
 public:
  NakamaAccountDeleteSender(std::shared_ptr<NakamaAuthenticationHandler> handler, std::shared_ptr<INakamaServer> server)
      : handler_(std::move(handler)), server_(std::move(server)) {}

  static constexpr std::int64_t DeleteTimeout = 15000;      // ms: how long SendAsync waits for the answer
  static constexpr std::int64_t DeleteRpcDeadline = 60000;  // ms: how long the call may take in all

  // If the call fails, but may have reached the server, this calls ConfirmDeletionAsync, and repeats it for some
  // seconds while the account exists: the server may still be deleting it. Without an answer within DeleteTimeout,
  // returns DeletionUnconfirmed at once; the server may still get the request later.
  base::SharedTask<DeleteAccountAndSignOutResult> SendAsync(std::shared_ptr<IAccountService> accounts);

  // Reads the account of the session once. Returns Deleted if it no longer exists, Failed if it exists, and
  // DeletionUnconfirmed if the server does not say, or if `token` is cancelled.
  base::SharedTask<DeleteAccountAndSignOutStatus> ConfirmDeletionAsync(base::CancellationToken token = {});
  static bool MayHaveReachedTheServer(const std::exception_ptr& failure);

 private:
  base::SharedTask<DeleteAccountAndSignOutStatus> AwaitDeletionAsync();
  base::FreeTask<> WatchAbandonedAsync(base::SharedTask<DeleteAccountResult> deleting);
  const std::shared_ptr<NakamaAuthenticationHandler> handler_;
  const std::shared_ptr<INakamaServer> server_;
};

}  // namespace server
