#pragma once
#include "sdk/identity/IUserAuthProvider.h"

namespace game {

// The ways to sign in that this platform has.
class UserAuthProviderFactory {
 public:
  static bool IsAvailable(server::AuthProviderType type);
  static std::shared_ptr<server::IUserAuthProvider> Create(server::AuthProviderType type);  // none when not available
};

}  // namespace game
