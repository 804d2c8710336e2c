#pragma once
#include "sdk/identity/IUserAuthProvider.h"

namespace sdk {

// Always fails to sign in.
class NullUserAuthProvider : public IUserAuthProvider {
 public:
  std::string ProviderId() const override { return "None"; }
  bool IsAuthenticated() const override { return false; }
  base::SharedTask<UserAuthInfoResult> AuthenticateAsync(base::CancellationToken) override {
    co_return UserAuthInfoResult::Failed("User authentication is not available on this platform.");
  }
  std::optional<UserAuthInfo> GetCachedUserAuthInfo() const override { return std::nullopt; }
  std::string GetCachedUserId() const override { return ""; }
  std::string GetCachedToken() const override { return ""; }
};

}  // namespace sdk
