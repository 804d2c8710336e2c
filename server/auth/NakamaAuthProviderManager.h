#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "sdk/identity/IIdentityService.h"
#include "server/auth/INakamaAuthenticator.h"
#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// The ways to sign in that this build has, and those that the game adds. An added provider replaces the built-in
// provider with the same id. If there is none, the added provider is found only by its id, not by a login type.
class NakamaAuthProviderManager {
 public:
  using Authenticators = std::vector<std::shared_ptr<INakamaAuthenticator>>;
  // Throws MissingDeviceIdException while this device has no id.
  NakamaAuthProviderManager(std::shared_ptr<const NakamaSettingsAsset> settings,
                            std::shared_ptr<sdk::IIdentityService> identityService,
                            const Authenticators& customAuthenticators = {});
  virtual ~NakamaAuthProviderManager() = default;

  // Null if there is none. A derived class may return another provider, which is then used for the platform, too.
  virtual std::shared_ptr<INakamaAuthenticator> GetAuthenticator(NakamaLoginType loginType) const;
  std::shared_ptr<INakamaAuthenticator> GetAuthenticator(const std::string& authenticatorId) const;
  // Returns the provider of the phone's platform, such as Google. It can also sign in with the id of the device.
  std::shared_ptr<INakamaAuthenticator> GetPlatformAuthenticator() const;
  bool IsSupported(NakamaLoginType loginType) const;
  static bool IsLoginTypeSupportedForPlatform(NakamaLoginType loginType);  // ignores providers that the game adds
  void InvalidateLinkedCaches() const;                                     // call it when the player has changed

 private:
  void Build(const std::shared_ptr<const NakamaSettingsAsset>& settings,
             const std::shared_ptr<sdk::IIdentityService>& identityService);
  void Merge(const std::shared_ptr<INakamaAuthenticator>& custom);

  std::map<NakamaLoginType, std::shared_ptr<INakamaAuthenticator>> authenticators_;
  std::map<std::string, std::shared_ptr<INakamaAuthenticator>> authenticatorsByStringId_;
};

// Maps login types to the providers of IIdentityService, and to groups: both logins with Google are in the group
// Google. Tells whether an account has a login of a group.
class NakamaAuthProviderMapping {
 public:
  static sdk::AuthProviderType ToAuthProviderType(NakamaLoginType loginType);
  static std::optional<AuthIdentityGroup> ToIdentityGroup(NakamaLoginType loginType);
  static bool IsGroupLinkedOnServer(AuthIdentityGroup group, const Account& account);
  static bool IsUserCancelled(const std::string& error);  // true if the player has closed the platform's sign-in
};

}  // namespace server
