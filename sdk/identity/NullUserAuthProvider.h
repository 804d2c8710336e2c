#pragma once
#include "sdk/identity/IUserAuthProvider.h"

namespace game {

// Always fails to sign in.
class NullUserAuthProvider : public server::IUserAuthProvider {
 public:
  std::string ProviderId() const override { return "None"; }
  bool IsAuthenticated() const override { return false; }
  base::SharedTask<server::UserAuthInfoResult> AuthenticateAsync(base::CancellationToken) override {
    co_return server::UserAuthInfoResult::Failed("User authentication is not available on this platform.");
  }
  std::optional<server::UserAuthInfo> GetCachedUserAuthInfo() const override { return std::nullopt; }
  std::string GetCachedUserId() const override { return ""; }
  std::string GetCachedToken() const override { return ""; }
};

}  // namespace game
