#pragma once
#include <memory>
#include <string>
#include <vector>

#include "sdk/identity/IUserAuthProvider.h"

namespace sdk {

// The ids of this device, and the account that is signed in on its platform. IdentityPackage adds the service to the
// registry before the server client starts. Main thread only. Unknown texts are empty. Signing out replaces the
// installation id, and the sticky id only if the caller asks for it.
class IIdentityService {
 public:
  virtual ~IIdentityService() = default;

  virtual std::string GetStickyId() = 0;  // survives a reinstallation; empty while its storage cannot be read
  virtual base::SharedTask<std::string> GetStickyIdAsync(int timeoutSeconds, base::CancellationToken token = {}) = 0;
  virtual bool IsStickyIdReady() = 0;
  virtual std::string GetLegacyStickyId() { return GetStickyId(); }
  virtual std::string GetNonStickyId() = 0;     // changes with a reinstallation
  virtual std::string GetMorvikId() = 0;        // this installation's id in the analytics
  virtual std::string GetInstallationId() = 0;  // never empty; thread-safe
  virtual void ClearInstallationId() = 0;
  virtual void ResetLocalData() {}
  virtual void ResetStickyId() {}

  virtual std::string GetCachedUserId() = 0;
  virtual std::string GetCachedToken() = 0;
  virtual bool IsUserAuthenticated() = 0;
  virtual std::optional<UserAuthInfo> GetCachedUserAuthInfo() = 0;
  virtual base::SharedTask<UserAuthInfoResult> GetUserAuthInfoAsync(base::CancellationToken token = {}) = 0;
  virtual base::SharedTask<UserAuthInfoResult> TryRestoreSessionAsync(base::CancellationToken token = {}) {
    return GetUserAuthInfoAsync(std::move(token));
  }
  virtual std::string GetUserIdOrStickyId() = 0;
  virtual base::SharedTask<std::string> GetUserIdOrStickyIdAsync() = 0;

  // The same for one provider, by its id: "GoogleSignIn".
  virtual base::SharedTask<UserAuthInfoResult> GetUserAuthInfoAsync(std::string, base::CancellationToken token = {}) {
    return GetUserAuthInfoAsync(std::move(token));
  }
  virtual base::SharedTask<UserAuthInfoResult> TryRestoreSessionAsync(std::string, base::CancellationToken token = {}) {
    return TryRestoreSessionAsync(std::move(token));
  }
  virtual std::shared_ptr<IUserAuthProvider> GetUserAuthProvider(const std::string&) { return nullptr; }
  virtual std::vector<std::string> GetAvailableProviderIds() { return {}; }
  virtual base::SharedTask<UserAuthInfoResult> GetUserAuthInfoAsync(AuthProviderType type,
                                                                    base::CancellationToken token = {}) {
    return GetUserAuthInfoAsync(base::NameOf(type), std::move(token));
  }
  virtual std::shared_ptr<IUserAuthProvider> GetUserAuthProvider(AuthProviderType type) {
    return GetUserAuthProvider(base::NameOf(type));
  }
  virtual std::vector<AuthProviderType> GetAvailableProviderTypes() { return {}; }
};

}  // namespace sdk
