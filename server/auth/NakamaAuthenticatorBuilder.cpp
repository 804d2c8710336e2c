/*
 * Maps a login type to an authenticator that is ready to use. Create passes the request to the
 * factory function of that type; the ones that can build go through Made, which reads the device
 * id at once, while those for Apple, Mock and Game Center throw. IsAvailable answers from the
 * constants of the build and takes no part in creation, so Device is reported as unavailable and
 * can still be created here.
 */
#include "server/auth/NakamaAuthenticatorBuilder.h"

#include "base/Errors.h"
#include "server/auth/DeviceNakamaAuthenticator.h"
#include "server/auth/GoogleAuthenticators.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using Builder = NakamaAuthenticatorBuilder;
using Type = NakamaLoginType;

// Takes the arguments by value, so the caller's pointers can be moved on to the constructor.
// Reading the device id here makes a missing id fail during creation: the exception leaves before
// anything is returned, and the new object is destroyed with its last pointer.
template <class One, class... Given>
static Builder::Authenticator Made(Given... given) {
  const auto one = std::make_shared<One>(std::move(given)...);
  one->TellDeviceId();
  return one;
}

bool Builder::IsAvailable(Type loginType) {
  switch (loginType) {
    case Type::GooglePlayGames:
      return IsGooglePlayGamesAvailable;
    case Type::GoogleSignIn:
      return IsGoogleSignInAvailable;
    case Type::EmailPassword:
    case Type::EmailCode:
      return true;
    case Type::Apple:
      return IsAppleAvailable;
    case Type::Mock:
      return IsMockAvailable;
    case Type::GameCenter:
      return IsGameCenterAvailable;
    case Type::Device:
      return IsDeviceAvailable;
  }
  // Reached for a number that matches no login type. With no default case, compilers can warn when
  // a new type is added but not handled here.
  return false;
}

NakamaLoginType Builder::GetPlatformLoginType() {
  NakamaLogger::Auth().Debug("GetPlatformLoginType");
  return Type::GoogleSignIn;
}

Builder::Authenticator Builder::Create(Type loginType, Settings settings, Identity identityService,
                                       LinkCache emailLinkCache) {
  NakamaLogger::Auth().Info("Creating authenticator for {}", NakamaLoginTypeNames::ToName(loginType));
  switch (loginType) {
    case Type::GooglePlayGames:
      return CreateGooglePlayGamesAuthenticator(std::move(settings), std::move(identityService));
    case Type::EmailPassword:
      return CreateEmailPasswordAuthenticator(std::move(settings), std::move(identityService),
                                              std::move(emailLinkCache));
    case Type::EmailCode:
      return CreateEmailCodeAuthenticator(std::move(settings), std::move(identityService), std::move(emailLinkCache));
    case Type::GoogleSignIn:
      return CreateGoogleSignInAuthenticator(std::move(settings), std::move(identityService));
    case Type::Device:
      return CreateDeviceAuthenticator(std::move(settings), std::move(identityService));
    // The last three factories take neither settings nor identity service, and end in an exception
    // rather than null.
    case Type::Apple:
      return CreateAppleAuthenticator();
    case Type::Mock:
      return CreateMockAuthenticator();
    case Type::GameCenter:
      return CreateGameCenterAuthenticator();
  }
  // Null means an unknown type, so callers have to handle it apart from the exceptions.
  return nullptr;
}

Builder::Authenticator Builder::CreateGooglePlayGamesAuthenticator(Settings settings, Identity identityService) {
  return Made<GooglePlayGamesNakamaAuthenticator>(std::move(settings), std::move(identityService));
}
Builder::Authenticator Builder::CreateGoogleSignInAuthenticator(Settings settings, Identity identityService) {
  return Made<GoogleSignInNakamaAuthenticator>(std::move(settings), std::move(identityService));
}
Builder::Authenticator Builder::CreateEmailPasswordAuthenticator(Settings settings, Identity identityService,
                                                                 LinkCache emailLinkCache) {
  return Made<EmailPasswordNakamaAuthenticator>(std::move(settings), std::move(identityService),
                                                std::move(emailLinkCache));
}
Builder::Authenticator Builder::CreateEmailCodeAuthenticator(Settings settings, Identity identityService,
                                                             LinkCache emailLinkCache) {
  return Made<EmailCodeNakamaAuthenticator>(std::move(settings), std::move(identityService), std::move(emailLinkCache));
}
Builder::Authenticator Builder::CreateDeviceAuthenticator(Settings settings, Identity identityService) {
  return Made<DeviceNakamaAuthenticator>(std::move(settings), std::move(identityService));
}
Builder::Authenticator Builder::CreateAppleAuthenticator() {
  throw base::InvalidOperation("Apple Auth is only available in iOS");
}
Builder::Authenticator Builder::CreateMockAuthenticator() {
  throw base::InvalidOperation("Mock Auth is only available in Editor");
}
Builder::Authenticator Builder::CreateGameCenterAuthenticator() {
  NakamaLogger::Auth().Info("Creating authenticator for {}", NakamaLoginTypeNames::ToName(Type::GameCenter));
  throw base::InvalidOperation("Game Center Auth is only available on iOS");
}

// Writes the provider whatever the result is, so the caller's old value is lost in any case.
bool NakamaGoogleProviderConfig::TryGetActiveGoogleProvider(NakamaLoginType& provider) {
  provider = Type::GoogleSignIn;
  return HasConfiguredGoogleProvider;
}

}  // namespace server
