#pragma once
#include <functional>
#include <memory>
#include <string>

#include "server/accounts/IAccountService.h"
#include "server/core/INakamaServer.h"

namespace server {

class AccountService : public IAccountService, public std::enable_shared_from_this<AccountService> {
 public:
  using Deleted = std::function<void(const std::string& userId)>;
  AccountService(std::shared_ptr<INakamaServer> server, Deleted onDeleted)
      : server_(std::move(server)), onDeleted_(std::move(onDeleted)) {}
  bool IsReady() const override;
  base::SharedTask<bool> HasNoLoginAsync(base::CancellationToken token) override;
  base::SharedTask<DeleteAccountResult> DeleteCurrentAccountAsync(base::CancellationToken token) override;

 private:
  const std::shared_ptr<INakamaServer> server_;
  const Deleted onDeleted_;
};

}  // namespace server
