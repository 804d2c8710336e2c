#pragma once
#include <memory>
#include <string>

#include "base/Cancellation.h"
#include "game/save/merging/CloudWallet.h"

namespace server {
class IStorageService;
}

namespace game {

// The account that a task of the cloud save works for. `token` is cancelled when the player signs out or gets another
// account.
struct CloudSaveWork {
  std::shared_ptr<server::IStorageService> storage;
  std::string account;
  base::CancellationToken token;

  CloudWallet::Side WalletSide() const;
};

}  // namespace game
