#include "sdk/identity/UserAuthProviderFactory.h"

#include "sdk/identity/GoogleSignInUserAuthProvider.h"
#include "sdk/identity/MockUserAuthProvider.h"
#include "sdk/identity/SimulatedGoogleSignIn.h"

namespace sdk {

bool UserAuthProviderFactory::IsAvailable(AuthProviderType type) {
  switch (type) {
    case AuthProviderType::Google:
      return IsGoogleAvailable();
    case AuthProviderType::GoogleSignIn:
      return IsGoogleSignInAvailable();
    case AuthProviderType::Apple:
      return IsAppleAvailable();
    case AuthProviderType::AppleGameCenter:
      return IsAppleGameCenterAvailable();
    case AuthProviderType::Mock:
      return IsMockAvailable();
    default:
      return false;
  }
}

UserAuthProviderFactory::Provider UserAuthProviderFactory::Create(AuthProviderType type) {
  switch (type) {
    case AuthProviderType::Google:
      return CreateGoogle();
    case AuthProviderType::GoogleSignIn:
      return CreateGoogleSignIn();
    case AuthProviderType::Apple:
      return CreateApple();
    case AuthProviderType::AppleGameCenter:
      return CreateAppleGameCenter();
    case AuthProviderType::Mock:
      return CreateMock();
    default:
      return nullptr;
  }
}

UserAuthProviderFactory::Provider UserAuthProviderFactory::CreateGoogleSignIn() {
  return std::make_shared<GoogleSignInUserAuthProvider>(std::make_shared<SimulatedGoogleSignIn>());
}
UserAuthProviderFactory::Provider UserAuthProviderFactory::CreateMock() {
  return std::make_shared<MockUserAuthProvider>();
}

}  // namespace sdk
