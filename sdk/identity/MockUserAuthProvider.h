#pragma once
#include "sdk/identity/IUserAuthProvider.h"

namespace sdk {

// Invents accounts for development, a new one after each ClearCache. Main thread only.
class MockUserAuthProvider : public IUserAuthProvider, public std::enable_shared_from_this<MockUserAuthProvider> {
 public:
  explicit MockUserAuthProvider(bool simulateFailure = false, int authDelayMs = 100)
      : simulateFailure_(simulateFailure), authDelayMs_(authDelayMs) {}

  std::string ProviderId() const override { return "Mock"; }
  bool IsAuthenticated() const override { return cached_.has_value(); }
  base::SharedTask<UserAuthInfoResult> AuthenticateAsync(base::CancellationToken token = {}) override;
  std::optional<UserAuthInfo> GetCachedUserAuthInfo() const override { return cached_; }
  std::string GetCachedUserId() const override { return cached_ ? cached_->UserId : ""; }
  std::string GetCachedToken() const override { return cached_ ? cached_->Token : ""; }
  void ClearCache() override;

 private:
  const bool simulateFailure_;
  const int authDelayMs_;
  std::optional<UserAuthInfo> cached_;
  bool isAuthenticating_ = false;
};

}  // namespace sdk
