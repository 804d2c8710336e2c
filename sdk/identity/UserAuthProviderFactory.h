#pragma once
#include "sdk/identity/IUserAuthProvider.h"

namespace sdk {

// Creates the ways to sign in that this platform supports. Null for others.
class UserAuthProviderFactory {
 public:
  using Provider = std::shared_ptr<IUserAuthProvider>;
  static bool IsAvailable(AuthProviderType type);
  static Provider Create(AuthProviderType type);

  static bool IsGoogleSignInAvailable() { return true; }
  static bool IsMockAvailable() { return true; }
  static bool IsGoogleAvailable() { return false; }
  static bool IsAppleAvailable() { return false; }
  static bool IsAppleGameCenterAvailable() { return false; }

  static Provider CreateGoogleSignIn();
  static Provider CreateMock();
  static Provider CreateGoogle() { return nullptr; }
  static Provider CreateApple() { return nullptr; }
  static Provider CreateAppleGameCenter() { return nullptr; }
};

}  // namespace sdk
