#include "sdk/identity/MockUserAuthProvider.h"

#include "base/Time.h"
#include "sdk/core/Uuid.h"
#include "sdk/identity/IdentityLogger.h"
#include "sdk/identity/stickyid/LocalIdentityPlugin.h"

namespace sdk {
using Result = UserAuthInfoResult;

static LogCategory& Log() { return IdentityLogger::Auth(); }

base::SharedTask<Result> MockUserAuthProvider::AuthenticateAsync(base::CancellationToken token) {
  Log().Info("[MockUserAuthProvider] Starting authentication...");
  if (cached_) {
    Log().Info("[MockUserAuthProvider] Returning cached user auth info.");
    co_return Result::Succeeded(*cached_);
  }
  if (isAuthenticating_) co_return Result::Failed("Authentication already in progress.");
  if (authDelayMs_ > 0) {
    isAuthenticating_ = true;
    const auto pause = co_await base::Settled(base::Delay(authDelayMs_, token));
    isAuthenticating_ = false;
    if (pause.WasCancelled()) throw base::Cancelled(token);
  }
  if (token.IsCancelled()) co_return Result::Failed("Authentication was cancelled.");
  if (simulateFailure_) {
    Log().Info("[MockUserAuthProvider] Authentication failed (simulated).");
    co_return Result::Failed("Simulated authentication failure.");
  }
  cached_ = {"MOCK-USER-" + NewUuid(),
             base::Format("mock_token_{0}_{1}", LocalIdentityPlugin().GetDeviceUniqueIdentifier(),
                          base::Date::UtcNow().Ticks())};
  Log().Info("[MockUserAuthProvider] Authentication successful. User ID: {}", cached_->UserId);
  co_return Result::Succeeded(*cached_);
}

void MockUserAuthProvider::ClearCache() {
  cached_.reset();
  isAuthenticating_ = false;
  Log().Info("[MockUserAuthProvider] Cache cleared.");
}

}  // namespace sdk
