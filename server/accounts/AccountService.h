#pragma once
#include <functional>
#include <memory>
#include <string>

#include "base/Errors.h"
#include "server/accounts/IAccountClient.h"
#include "server/accounts/IAccountService.h"

namespace server {

class AccountService : public IAccountService, public std::enable_shared_from_this<AccountService> {
 public:
  using CurrentUserId = std::function<std::string()>;
  // Called for each account that this service has deleted.
  using Deleted = std::function<void(const std::string& userId)>;
  explicit AccountService(std::shared_ptr<IAccountClient> client, CurrentUserId currentUserId = nullptr,
                          Deleted accountDeleted = nullptr)
      : client_(base::Given(std::move(client), "client")),
        currentUserId_(std::move(currentUserId)),
        accountDeleted_(std::move(accountDeleted)) {}
  bool IsReady() const override;
  std::shared_ptr<IAccountClient> GetClient() const;  // throws base::InvalidOperation unless IsReady
  base::SharedTask<bool> HasNoLoginAsync(base::CancellationToken token) override;
  base::SharedTask<std::optional<std::string>> LoginAsync(std::string known, base::CancellationToken token) override;
  base::SharedTask<DeleteAccountResult> DeleteCurrentAccountAsync(base::CancellationToken token) override;

 private:
  const std::shared_ptr<IAccountClient> client_;
  const CurrentUserId currentUserId_;
  const Deleted accountDeleted_;
};

}  // namespace server
