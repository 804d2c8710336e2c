#pragma once
#include <memory>
#include <string>

#include "sdk/identity/IIdentityService.h"

namespace server {

// Asks the identity service which account of a platform, such as Google, is signed in. Main thread only.
class IdentityPlatformAccount {
 public:
  static constexpr std::int64_t PollInterval = 250;  // milliseconds

  // Returns the platform's user id, or an empty text if nobody is signed in. Checks again for up to `budget`
  // milliseconds. Never asks the player.
  static base::SharedTask<std::string> ReadAsync(std::shared_ptr<sdk::IIdentityService> identityService,
                                                 std::string providerId, std::int64_t budget,
                                                 base::CancellationToken token = {});
  // The same as ReadAsync. Use it for platforms that restore their login some time after the start of the game, with
  // enough `budget` for that.
  static base::SharedTask<std::string> ReadOrRestoreAsync(std::shared_ptr<sdk::IIdentityService> identityService,
                                                          std::string providerId, std::int64_t budget,
                                                          base::CancellationToken token = {}) {
    return ReadAsync(std::move(identityService), std::move(providerId), budget, std::move(token));
  }
};

}  // namespace server
