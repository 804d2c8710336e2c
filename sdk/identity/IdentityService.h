#pragma once
#include <mutex>

#include "sdk/identity/IIdentityService.h"
#include "sdk/identity/UserAuthProviderSelector.h"
#include "sdk/identity/stickyid/StickyIdWrapper.h"

namespace sdk {
class IKeychainService;

// Creates the ids of this device at their first use and stores them, and knows who is signed in. Main thread only,
// except the installation id and ids that are already known, which are thread-safe.
class IdentityService : public IIdentityService, public std::enable_shared_from_this<IdentityService> {
 public:
  using InfoTask = base::SharedTask<UserAuthInfoResult>;
  using Token = base::CancellationToken;
  using Keychain = std::shared_ptr<IKeychainService>;
  using Provider = std::shared_ptr<IUserAuthProvider>;

  static constexpr const char* InstallationKey = "identity.installationid";  // the preference with this id

  explicit IdentityService(const Keychain& keychainService);
  IdentityService(std::shared_ptr<UserAuthProviderSelector> selector, const Keychain& keychainService);
  IdentityService(std::shared_ptr<UserAuthProviderSelector> selector, const Keychain& keychainService,
                  std::shared_ptr<StickyIdWrapper> stickyIdWrapper);
  // Use a single provider. GetUserAuthProvider then returns null for every id.
  IdentityService(Provider userAuthProvider, const Keychain& keychainService);
  IdentityService(Provider userAuthProvider, const Keychain& keychainService,
                  std::shared_ptr<StickyIdWrapper> stickyIdWrapper);

  std::string GetStickyId() override;
  // Ends cancelled after the timeout.
  base::SharedTask<std::string> GetStickyIdAsync(int timeoutSeconds, Token token) override;
  bool IsStickyIdReady() override;
  std::string GetLegacyStickyId() override;
  std::string GetNonStickyId() override;
  std::string GetMorvikId() override;
  std::string GetInstallationId() override;
  void ClearInstallationId() override;
  void ResetLocalData() override;
  void ResetStickyId() override;

  std::string GetCachedUserId() override { return userAuthProvider_->GetCachedUserId(); }
  std::string GetCachedToken() override { return userAuthProvider_->GetCachedToken(); }
  bool IsUserAuthenticated() override { return userAuthProvider_->IsAuthenticated(); }
  std::optional<UserAuthInfo> GetCachedUserAuthInfo() override { return userAuthProvider_->GetCachedUserAuthInfo(); }
  InfoTask GetUserAuthInfoAsync(Token token) override { return userAuthProvider_->AuthenticateAsync(std::move(token)); }
  InfoTask TryRestoreSessionAsync(Token token) override {
    return userAuthProvider_->TryRestoreSessionAsync(std::move(token));
  }
  std::string GetUserIdOrStickyId() override;
  base::SharedTask<std::string> GetUserIdOrStickyIdAsync() override;

  // If there is no provider with this id, GetUserAuthInfoAsync and TryRestoreSessionAsync use the primary provider.
  InfoTask GetUserAuthInfoAsync(std::string providerId, Token token) override;
  InfoTask TryRestoreSessionAsync(std::string providerId, Token token) override;
  using IIdentityService::GetUserAuthInfoAsync;
  std::shared_ptr<IUserAuthProvider> GetUserAuthProvider(const std::string& providerId) override;
  using IIdentityService::GetUserAuthProvider;
  std::vector<std::string> GetAvailableProviderIds() override;
  std::vector<AuthProviderType> GetAvailableProviderTypes() override;

 private:
  Provider FindOrPrimary(const std::string& providerId);
  std::string GetKept(const char* key, std::string& id);
  void Forget(const char* key, std::string& id);
  bool IsStickyIdKnown();

  std::recursive_mutex mutex_;  // recursive: a log subscriber may ask for an id
  const std::shared_ptr<StickyIdWrapper> stickyIdWrapper_;
  const std::shared_ptr<UserAuthProviderSelector> selector_;  // null for a single provider
  const Provider userAuthProvider_;
  std::string stickyId_, legacyStickyId_;     // set only after the phone has stored the id
  std::string nonStickyId_, installationId_;  // cached until they are reset, even if the preferences change
  bool isMissingLogged_ = false, isUnpersistedLogged_ = false;
};

}  // namespace sdk
