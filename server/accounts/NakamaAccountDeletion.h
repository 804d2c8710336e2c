#pragma once
#include <atomic>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "server/accounts/NakamaAccountDeleteSender.h"
#include "server/accounts/NakamaLogout.h"

namespace server {

// Deletes the player's account and signs him out of it: only the one that was named, and only when the server can be
// reached. NakamaAccountLifecycle has one. Main thread.
class NakamaAccountDeletion : public std::enable_shared_from_this<NakamaAccountDeletion> {
 public:
  struct Needs {
    std::shared_ptr<NakamaAuthenticationHandler> handler = {};
    std::shared_ptr<INakamaServer> server = {};
    std::function<std::shared_ptr<IAccountService>()> accountService = {};
    // The account of that user; none when it cannot be read.
    std::function<base::SharedTask<std::optional<Account>>(std::string, base::CancellationToken)> readAccount = {};
    std::shared_ptr<NakamaLogout> logout = {};
  };
  explicit NakamaAccountDeletion(Needs needs)
      : needs_(std::move(needs)), sender_(std::make_shared<NakamaAccountDeleteSender>(needs_.handler, needs_.server)) {}

  // The token counts until the request is sent. Whoever asks for the same while the player is signed in joins, and it
  // is given up only when nobody wants it any more.
  base::SharedTask<DeleteAccountAndSignOutResult> DeleteAccountAndSignOutAsync(std::string expectedUserId,
                                                                               base::CancellationToken token);

 private:
  using Token = base::CancellationToken;
  struct Callers {
    base::CancellationSource nobody;  // wants it any more
    std::atomic<int> left = 0;
    bool isSent = false;  // it can no longer be given up
    std::vector<base::CancellationRegistration> watches;
  };
  base::SharedTask<DeleteAccountAndSignOutResult> RunAsync(std::string userId, std::shared_ptr<Callers> callers);
  using Accounts = std::shared_ptr<IAccountService>;
  // Why the account must not be deleted now; none when it may. The last also looks whether the server answers.
  base::SharedTask<std::exception_ptr> WaitForSwitchAsync(Token token) const;  // while a block is held
  std::exception_ptr FindOtherPlayer(const std::string& userId, const char* whenSignedOut) const;
  base::SharedTask<std::exception_ptr> FindObstacleAsync(std::string userId, Accounts accounts, Token token);
  base::SharedTask<> SignOutAsync(std::string deletedUserId, bool isConfirmed);

  const Needs needs_;
  const std::shared_ptr<NakamaAccountDeleteSender> sender_;
  base::SharedTask<DeleteAccountAndSignOutResult> running_;
  std::string runningUserId_;
  std::shared_ptr<Callers> callers_;
};

}  // namespace server
