#include "sdk/identity/UserAuthProviderFactory.h"

#include "sdk/identity/GoogleSignInUserAuthProvider.h"
#include "sdk/identity/MockUserAuthProvider.h"
#include "sdk/identity/SimulatedGoogleSignIn.h"

namespace game {
using server::AuthProviderType;

bool UserAuthProviderFactory::IsAvailable(AuthProviderType type) {
  return type == AuthProviderType::GoogleSignIn || type == AuthProviderType::Mock;
}

std::shared_ptr<server::IUserAuthProvider> UserAuthProviderFactory::Create(AuthProviderType type) {
  if (type == AuthProviderType::Mock) return std::make_shared<MockUserAuthProvider>();
  if (type != AuthProviderType::GoogleSignIn) return nullptr;
  return std::make_shared<GoogleSignInUserAuthProvider>(std::make_shared<SimulatedGoogleSignIn>());
}

}  // namespace game
