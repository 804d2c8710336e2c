#pragma once
#include <memory>
#include <string>

#include "server/accounts/IAccountClient.h"
#include "server/core/INakamaServer.h"

namespace server {

// Unlinks this device's id from one account and links it to another, for PlatformAccountSwitch. Each call uses the
// current session, takes at most five seconds and never fails.
class PlatformAccountDeviceLink {
 public:
  enum class UnlinkOutcome { Unlinked = 0, StillLinked = 1, Unknown = 2 };
  using Client = std::shared_ptr<IAccountClient>;  // null: nothing is sent

  static Client TryGetAccountClient(const INakamaServer& server);  // null if it is not ready
  static base::SharedTask<UnlinkOutcome> UnlinkAsync(Client client, std::string deviceId, std::string previousUserId);
  static base::SharedTask<bool> LinkAsync(Client client, std::string deviceId, std::string newUserId);
  static base::SharedTask<bool> RelinkAsync(Client client, std::string deviceId, std::string previousUserId);
};

}  // namespace server
