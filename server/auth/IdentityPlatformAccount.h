#pragma once
#include <memory>
#include <string>

#include "sdk/identity/IIdentityService.h"

namespace server {

// Who is signed in with one of the platform's logins, as the device remembers it. Main thread.
class IdentityPlatformAccount {
 public:
  static constexpr std::int64_t PollInterval = 250;  // milliseconds

  // Empty for nobody. Looks again until somebody is there or that many milliseconds have passed; it never asks him.
  static base::SharedTask<std::string> ReadAsync(std::shared_ptr<IIdentityService> identityService,
                                                 std::string providerId, std::int64_t budget,
                                                 base::CancellationToken token = {});
  // The same, for those whose platform signs him in again by itself after a start.
  static base::SharedTask<std::string> ReadOrRestoreAsync(std::shared_ptr<IIdentityService> identityService,
                                                          std::string providerId, std::int64_t budget,
                                                          base::CancellationToken token = {}) {
    return ReadAsync(std::move(identityService), std::move(providerId), budget, std::move(token));
  }
};

}  // namespace server
