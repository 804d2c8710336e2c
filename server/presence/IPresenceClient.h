#pragma once
#include <cstdint>
#include <string>

#include "base/SharedTask.h"
#include "server/core/calls/INakamaClient.h"
#include "server/presence/PlayerPresence.h"

namespace server {

struct PresencePingResult {
  PresenceInstallationMutexStatus InstallationMutexStatus = PresenceInstallationMutexStatus::Ok;
  std::int64_t NextPingInSeconds = 0;  // when the server wants the next ping; below 1 if it does not say
};

// Tells the server in single calls whether the player is there. The installation id lets the server notice a second
// installation on the same account. Thread-safe.
class IPresenceClient : public virtual INakamaClient {
 public:
  virtual base::FreeTask<PresencePingResult> PresencePingAsync(PresenceSnapshot presence,
                                                               std::string installationIdMutex,
                                                               base::CancellationToken token = {}) = 0;
};

}  // namespace server
