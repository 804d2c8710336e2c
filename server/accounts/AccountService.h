#pragma once
#include <functional>
#include <memory>
#include <string>

#include "base/Errors.h"
#include "server/accounts/IAccountClient.h"
#include "server/accounts/IAccountService.h"
#include "server/core/INakamaServer.h"

namespace server {

class AccountService : public IAccountService, public std::enable_shared_from_this<AccountService> {
 public:
  using Deleted = std::function<void(const std::string& userId)>;
  explicit AccountService(std::shared_ptr<INakamaServer> server, Deleted accountDeleted = nullptr)
      : server_(base::Given(std::move(server), "server")), accountDeleted_(std::move(accountDeleted)) {}
  bool IsReady() const override;
  std::shared_ptr<IAccountClient> GetClient() const;  // throws base::InvalidOperation until it is ready
  base::SharedTask<bool> HasNoLoginAsync(base::CancellationToken token) override;
  base::SharedTask<DeleteAccountResult> DeleteCurrentAccountAsync(base::CancellationToken token) override;

 private:
  const std::shared_ptr<INakamaServer> server_;
  const Deleted accountDeleted_;
};

}  // namespace server
