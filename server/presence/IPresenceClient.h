#pragma once
#include <cstdint>
#include <string>

#include "base/SharedTask.h"
#include "server/core/calls/INakamaClient.h"
#include "server/presence/PlayerPresence.h"

namespace server {

struct PresencePingResult {
  PresenceInstallationMutexStatus InstallationMutexStatus = PresenceInstallationMutexStatus::Ok;
  std::int64_t NextPingInSeconds = 0;  // when the server would like the next one; below 1 when it does not say
};

// Tells the server by single calls whether the player is there. The id of this installation lets the server notice a
// second one on the same account. From any thread.
class IPresenceClient : public virtual INakamaClient {
 public:
  virtual base::SharedTask<PresencePingResult> PresencePingAsync(PresenceSnapshot presence,
                                                                 std::string installationIdMutex,
                                                                 base::CancellationToken token = {}) = 0;
};

}  // namespace server
