#pragma once
#include <memory>

#include "sdk/identity/IIdentityService.h"
#include "server/auth/EmailAuthenticators.h"
#include "server/core/session/NakamaLoginType.h"

namespace server {

// Creates the client's own ways to sign in, and tells which ones this build has: those of a phone with Google Sign-In.
class NakamaAuthenticatorBuilder {
 public:
  using Settings = std::shared_ptr<const NakamaSettingsAsset>;
  using Identity = std::shared_ptr<sdk::IIdentityService>;
  using LinkCache = std::shared_ptr<EmailLinkCache>;
  using Authenticator = std::shared_ptr<INakamaAuthenticator>;

  static constexpr bool IsGooglePlayGamesAvailable = true, IsGoogleSignInAvailable = true;
  static constexpr bool IsAppleAvailable = false, IsMockAvailable = false, IsGameCenterAvailable = false,
                        IsDeviceAvailable = false;
  static bool IsAvailable(NakamaLoginType loginType);
  static NakamaLoginType GetPlatformLoginType();  // GoogleSignIn; analytics use this name for device sign-ins, too

  // Throws base::InvalidOperation for Apple, GameCenter and Mock, and MissingDeviceIdException while this device has no
  // id. Null for values that are not a login type.
  static Authenticator Create(NakamaLoginType loginType, Settings settings, Identity identityService,
                              LinkCache emailLinkCache = nullptr);
  static Authenticator CreateGooglePlayGamesAuthenticator(Settings settings, Identity identityService);
  static Authenticator CreateGoogleSignInAuthenticator(Settings settings, Identity identityService);
  static Authenticator CreateEmailPasswordAuthenticator(Settings settings, Identity identityService,
                                                        LinkCache emailLinkCache = nullptr);
  static Authenticator CreateEmailCodeAuthenticator(Settings settings, Identity identityService,
                                                    LinkCache emailLinkCache = nullptr);
  static Authenticator CreateDeviceAuthenticator(Settings settings, Identity identityService);
  static Authenticator CreateAppleAuthenticator();
  static Authenticator CreateMockAuthenticator();
  static Authenticator CreateGameCenterAuthenticator();
};

class NakamaGoogleProviderConfig {
 public:
  static constexpr bool HasConfiguredGoogleProvider = true;
  static bool TryGetActiveGoogleProvider(NakamaLoginType& provider);
};

}  // namespace server
