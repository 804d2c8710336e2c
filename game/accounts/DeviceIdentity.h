#pragma once
#include <string>

#include "game/accounts/identity/GoogleSignInUserAuthProvider.h"
#include "game/accounts/identity/SimulatedGoogleSignIn.h"
#include "server/core/IIdentityService.h"

namespace game {

// Who this device is to the game's server: ids that it makes once and keeps.
class DeviceIdentity : public server::IIdentityService {
 public:
  std::string GetStickyId() override;
  base::SharedTask<std::string> GetStickyIdAsync(int timeoutSeconds, base::CancellationToken token) override;
  bool IsStickyIdReady() override;
  std::string GetNonStickyId() override;
  std::string GetMorvikId() override;
  std::string GetInstallationId() override;
  void ClearInstallationId() override;
  void ResetStickyId() override;

  std::string GetCachedUserId() override { return provider_->GetCachedUserId(); }
  std::string GetCachedToken() override { return provider_->GetCachedToken(); }
  bool IsUserAuthenticated() override { return provider_->IsAuthenticated(); }
  std::optional<server::UserAuthInfo> GetCachedUserAuthInfo() override { return provider_->GetCachedUserAuthInfo(); }
  base::SharedTask<server::UserAuthInfoResult> GetUserAuthInfoAsync(base::CancellationToken token) override;
  base::SharedTask<server::UserAuthInfoResult> TryRestoreSessionAsync(base::CancellationToken token) override;
  std::shared_ptr<server::IUserAuthProvider> GetUserAuthProvider(const std::string& id) override;
  std::string GetUserIdOrStickyId() override { return GetStickyId(); }
  base::SharedTask<std::string> GetUserIdOrStickyIdAsync() override;

 private:
  const std::shared_ptr<server::IUserAuthProvider> provider_ =
      std::make_shared<GoogleSignInUserAuthProvider>(std::make_shared<SimulatedGoogleSignIn>());
};

}  // namespace game
