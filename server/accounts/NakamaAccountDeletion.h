#pragma once
#include <atomic>
#include <functional>
#include <string>
#include <vector>

#include "server/accounts/NakamaAccountDeleteSender.h"
#include "server/accounts/NakamaLogout.h"

namespace server {

// Deletes the player's account and signs the player out. Deletes only the named account, and only if the server can be
// reached. If it is not certain that the account was deleted, the player stays signed in and can try again: the next
// call also returns Deleted if the account is gone already. Owned by NakamaAccountLifecycle. Main thread.
class NakamaAccountDeletion : public std::enable_shared_from_this<NakamaAccountDeletion> {
 public:
  struct Needs {
    std::shared_ptr<NakamaAuthenticationHandler> handler = {};
    std::shared_ptr<INakamaServer> server = {};
    std::function<std::shared_ptr<IAccountService>()> accountService = {};
    std::shared_ptr<NakamaLogout> logout = {};
  };
  explicit NakamaAccountDeletion(Needs needs)
      : needs_(std::move(needs)), sender_(std::make_shared<NakamaAccountDeleteSender>(needs_.handler, needs_.server)) {}

  // Several calls for the same user join one deletion while the user is signed in. It is given up only if all their
  // tokens are cancelled before the request is sent.
  base::SharedTask<DeleteAccountAndSignOutResult> DeleteAccountAndSignOutAsync(std::string expectedUserId,
                                                                               base::CancellationToken token);

 private:
  using Token = base::CancellationToken;
  struct Callers {
    base::CancellationSource nobody;  // cancelled when all callers have given up
    std::atomic<int> left = 0;
    bool isSent = false;  // the deletion can no longer be given up
    std::vector<base::CancellationRegistration> watches;
  };
  base::SharedTask<DeleteAccountAndSignOutResult> RunAsync(std::string userId, std::shared_ptr<Callers> callers);
  using Accounts = std::shared_ptr<IAccountService>;
  // These return the reason why the account must not be deleted now, or null. WaitForSwitchAsync waits until a running
  // switch to another platform account has ended, see PlatformAccountSwitchIdleGate::AdmitAsync. Before you call
  // WaitForSwitchAsync, call BlockRecoveryDeviceAuthFallback, and keep the returned object while you rely on the
  // signed-in player.
  base::SharedTask<std::exception_ptr> WaitForSwitchAsync(Token token) const;
  std::exception_ptr FindOtherPlayer(const std::string& userId, const char* whenSignedOut) const;
  base::SharedTask<std::exception_ptr> FindObstacleAsync(std::string userId, Accounts accounts, Token token) const;
  base::SharedTask<> SignOutAsync(std::string deletedUserId);

  const Needs needs_;
  const std::shared_ptr<NakamaAccountDeleteSender> sender_;
  base::SharedTask<DeleteAccountAndSignOutResult> running_;
  std::string runningUserId_;
  std::shared_ptr<Callers> callers_;
};

}  // namespace server
