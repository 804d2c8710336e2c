#include "sdk/identity/IUserAuthProvider.h"

namespace sdk {
ENUM_NAMES(AuthProviderType, None, Google, GoogleSignIn, Apple, AppleGameCenter, Mock)
ENUM_NAMES(GoogleSignInTokenMode, IdToken, AuthCode)

base::SharedTask<UserAuthInfoResult> IUserAuthProvider::TryRestoreSessionAsync(base::CancellationToken) {
  const auto info = IsAuthenticated() ? GetCachedUserAuthInfo() : std::nullopt;
  co_return info ? UserAuthInfoResult::Succeeded(*info) : UserAuthInfoResult::Failed("No session to restore.");
}

}  // namespace sdk
