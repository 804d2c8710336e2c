#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "sdk/identity/IIdentityService.h"
#include "server/auth/INakamaAuthenticator.h"
#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// The ways to sign in that this build has, and those that the game adds: one with the id of a built-in one replaces it,
// any other is found by its id only.
class NakamaAuthProviderManager {
 public:
  using Authenticators = std::vector<std::shared_ptr<INakamaAuthenticator>>;
  // Throws MissingDeviceIdException while this device has no id.
  NakamaAuthProviderManager(std::shared_ptr<const NakamaSettingsAsset> settings,
                            std::shared_ptr<IIdentityService> identityService,
                            const Authenticators& customAuthenticators = {});
  virtual ~NakamaAuthProviderManager() = default;

  // None when there is none. Whoever derives may choose another one, which then serves the platform, too.
  virtual std::shared_ptr<INakamaAuthenticator> GetAuthenticator(NakamaLoginType loginType) const;
  std::shared_ptr<INakamaAuthenticator> GetAuthenticator(const std::string& authenticatorId) const;
  std::shared_ptr<INakamaAuthenticator> GetPlatformAuthenticator() const;  // signs the device in, too
  bool IsSupported(NakamaLoginType loginType) const;
  static bool IsLoginTypeSupportedForPlatform(NakamaLoginType loginType);  // without those of the game
  void InvalidateLinkedCaches() const;                                     // the player has changed

 private:
  void Build(const std::shared_ptr<const NakamaSettingsAsset>& settings,
             const std::shared_ptr<IIdentityService>& identityService);
  void Merge(const std::shared_ptr<INakamaAuthenticator>& custom);

  std::map<NakamaLoginType, std::shared_ptr<INakamaAuthenticator>> authenticators_;
  std::map<std::string, std::shared_ptr<INakamaAuthenticator>> authenticatorsByStringId_;
};

// What a login type is called on the platform, which group of identities it leads to, and whether the account has one.
class NakamaAuthProviderMapping {
 public:
  static AuthProviderType ToAuthProviderType(NakamaLoginType loginType);
  static std::optional<AuthIdentityGroup> ToIdentityGroup(NakamaLoginType loginType);
  static bool IsGroupLinkedOnServer(AuthIdentityGroup group, const Account& account);
  static bool IsUserCancelled(const std::string& error);  // whether the player has closed the platform's sign-in
};

}  // namespace server
