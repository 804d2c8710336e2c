#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "sdk/identity/IIdentityService.h"
#include "server/auth/INakamaAuthenticator.h"

namespace server {

// The ways to sign in that this build has, and those that the game adds: one with the id of a built-in one replaces it.
class NakamaAuthProviderManager {
 public:
  using Authenticators = std::vector<std::shared_ptr<INakamaAuthenticator>>;
  explicit NakamaAuthProviderManager(const std::shared_ptr<IIdentityService>& identityService,
                                     const Authenticators& customAuthenticators = {});

  std::shared_ptr<INakamaAuthenticator> GetAuthenticator(NakamaLoginType loginType) const;  // none when there is none
  // For those of the game whose id is no login type.
  std::shared_ptr<INakamaAuthenticator> GetAuthenticator(const std::string& authenticatorId) const;
  bool IsSupported(NakamaLoginType loginType) const { return GetAuthenticator(loginType) != nullptr; }
  void InvalidateLinkedCaches() const;  // the player has changed
  // Which one belongs to this platform; analytics name device sign-ins by it, too.
  static constexpr NakamaLoginType PlatformLoginType = NakamaLoginType::GoogleSignIn;

 private:
  std::map<std::string, std::shared_ptr<INakamaAuthenticator>> authenticators_;  // by id
};

// Which group of identities a login type leads to, and whether the account has one of it.
class NakamaAuthProviderMapping {
 public:
  static AuthProviderType ToAuthProviderType(NakamaLoginType loginType);
  static std::optional<AuthIdentityGroup> ToIdentityGroup(NakamaLoginType loginType);
  static bool IsGroupLinkedOnServer(AuthIdentityGroup group, const Account& account);
};

}  // namespace server
