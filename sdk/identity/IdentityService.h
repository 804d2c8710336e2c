#pragma once
#include <mutex>

#include "sdk/identity/IIdentityService.h"
#include "sdk/identity/UserAuthProviderSelector.h"
#include "sdk/identity/stickyid/LegacyStickyId.h"
#include "sdk/identity/stickyid/StickyIdService.h"

namespace game {

// Who this device is, and who is signed in on it. It makes its ids when they are first asked for, and keeps them. Main
// thread; from any other, the ids that are known already, and those of the installation.
class IdentityService : public server::IIdentityService, public std::enable_shared_from_this<IdentityService> {
 public:
  using InfoTask = base::SharedTask<server::UserAuthInfoResult>;
  using Token = base::CancellationToken;
  IdentityService(UserAuthProviderSelector providers, std::shared_ptr<IdentityPlugin> plugin,
                  std::string firstStickyId = "");

  std::string GetStickyId() override;
  base::SharedTask<std::string> GetStickyIdAsync(int timeoutSeconds, Token token) override;  // ends cancelled then
  bool IsStickyIdReady() override;
  std::string GetLegacyStickyId() override;
  std::string GetNonStickyId() override;
  std::string GetMorvikId() override;
  std::string GetInstallationId() override;
  void ClearInstallationId() override;
  void ResetLocalData() override;
  void ResetStickyId() override;

  std::string GetCachedUserId() override { return Primary()->GetCachedUserId(); }
  std::string GetCachedToken() override { return Primary()->GetCachedToken(); }
  bool IsUserAuthenticated() override { return Primary()->IsAuthenticated(); }
  std::optional<server::UserAuthInfo> GetCachedUserAuthInfo() override { return Primary()->GetCachedUserAuthInfo(); }
  InfoTask GetUserAuthInfoAsync(Token token) override { return Primary()->AuthenticateAsync(std::move(token)); }
  InfoTask TryRestoreSessionAsync(Token token) override { return Primary()->TryRestoreSessionAsync(std::move(token)); }
  std::string GetUserIdOrStickyId() override;
  base::SharedTask<std::string> GetUserIdOrStickyIdAsync() override;

  // For a provider that is not there, the primary one steps in.
  InfoTask GetUserAuthInfoAsync(std::string providerId, Token token) override;
  InfoTask TryRestoreSessionAsync(std::string providerId, Token token) override;
  using IIdentityService::GetUserAuthInfoAsync;
  std::shared_ptr<server::IUserAuthProvider> GetUserAuthProvider(const std::string& providerId) override;
  using IIdentityService::GetUserAuthProvider;
  std::vector<std::string> GetAvailableProviderIds() override { return providers_.GetAvailableProviderIds(); }
  std::vector<server::AuthProviderType> GetAvailableProviderTypes() override {
    return providers_.GetAvailableProviderTypes();
  }

 private:
  std::shared_ptr<server::IUserAuthProvider> Primary() const { return providers_.GetPrimaryProvider(); }
  std::shared_ptr<server::IUserAuthProvider> FindOrPrimary(const std::string& providerId) const;
  std::string GetKept(const char* key);
  void ForgetOtherPhone(IdentityPlugin& plugin);

  const UserAuthProviderSelector providers_;
  std::mutex mutex_;
  StickyIdService stickyIds_;
  LegacyStickyId legacyIds_;
  std::string stickyId_;  // once it is kept
  bool isMissingLogged_ = false, isUnpersistedLogged_ = false;
};

}  // namespace game
