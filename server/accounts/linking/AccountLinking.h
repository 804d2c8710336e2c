#pragma once
#include <memory>
#include <string>

#include "server/accounts/linking/GoogleProviderMigrationService.h"
#include "server/accounts/linking/NakamaLinkOrMergeCoordinator.h"

namespace server {

// Creates and owns everything that links logins and merges accounts. Owned by the API service, which passes the game's
// calls to it. Main thread.
class AccountLinking : public std::enable_shared_from_this<AccountLinking> {
 public:
  explicit AccountLinking(const AccountNeeds& needs);
  void Start();  // follows sign-ins from now on

  NakamaLinkingHandler& Links() { return *linkingHandler_; }
  NakamaLinkOrMergeCoordinator& LinkOrMerge() { return *coordinator_; }
  GoogleProviderMigrationService& GoogleMigration() { return *googleMigration_; }
  const std::shared_ptr<PlatformAccountSwitchAccountCallGuard>& AccountCalls() const { return accountCalls_; }
  void OnSessionEnded();  // call it when the player has signed out

 private:
  void HandleAuthenticationCompletedForGoogleMigration(std::string userId, bool recovered);
  void HandleAuthenticationCompletedForPlatformAccounts(std::string userId, bool recovered);
  void HandlePlatformAccountSwitchedAtBoot(NakamaLoginType loginType);
  base::FreeTask<> RecordSwitchedProviderAsync(NakamaLoginType loginType);
  base::SharedTask<> TryAutoMigrateGoogleProviderAsync(std::string expectedUserId, base::CancellationToken token);
  void ResetSessionScopedState();
  void CancelAutoGoogleMigration();

  const std::shared_ptr<NakamaAuthenticationHandler> handler_;
  const std::shared_ptr<const NakamaSettingsAsset> settings_;
  const std::shared_ptr<PlatformAccountSwitchAccountCallGuard> accountCalls_;
  const std::shared_ptr<LinkedProvidersService> linkedProviders_;
  const std::shared_ptr<NakamaLinkingHandler> linkingHandler_;
  const std::shared_ptr<NakamaAccountMergeHandler> mergeHandler_;
  const std::shared_ptr<GoogleProviderMigrationService> googleMigration_;
  const std::shared_ptr<NakamaLinkOrMergeCoordinator> coordinator_;
  std::string lastAuthenticatedUserId_;
  std::string autoGoogleMigrationAttemptedUserId_;  // the user whose Google login needs no more checks
  base::CancellationSource autoGoogleMigration_;
};

}  // namespace server
