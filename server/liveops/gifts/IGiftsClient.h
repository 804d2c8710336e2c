#pragma once
#include "server/core/calls/INakamaClient.h"
#include "server/liveops/gifts/IGiftsService.h"

namespace server {

// The calls of the server's service "Gifts".
class IGiftsClient : public virtual INakamaClient {
 public:
  virtual base::SharedTask<std::vector<Gift>> GetPendingGiftsAsync(base::CancellationToken token = {}) = 0;
};

// For tools of testers, which send gifts. The same object.
class IGiftsDebugClient : public virtual INakamaClient {};

}  // namespace server
