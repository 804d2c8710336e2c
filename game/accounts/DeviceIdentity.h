#pragma once
#include <string>

#include "server/core/IIdentityService.h"

namespace game {

// Who this device is to the game's server: ids that it makes once and keeps. Nobody is signed in on a platform here.
class DeviceIdentity : public server::IIdentityService {
 public:
  std::string GetStickyId() override;
  base::SharedTask<std::string> GetStickyIdAsync(int timeoutSeconds, base::CancellationToken token) override;
  bool IsStickyIdReady() override;
  std::string GetNonStickyId() override;
  std::string GetMorvikId() override;
  std::string GetInstallationId() override;
  void ClearInstallationId() override;
  void ResetStickyId() override;

  std::string GetCachedUserId() override { return ""; }
  std::string GetCachedToken() override { return ""; }
  bool IsUserAuthenticated() override { return false; }
  std::optional<server::UserAuthInfo> GetCachedUserAuthInfo() override { return {}; }
  base::SharedTask<server::UserAuthInfoResult> GetUserAuthInfoAsync(base::CancellationToken token) override;
  std::string GetUserIdOrStickyId() override { return GetStickyId(); }
  base::SharedTask<std::string> GetUserIdOrStickyIdAsync() override;
};

}  // namespace game
