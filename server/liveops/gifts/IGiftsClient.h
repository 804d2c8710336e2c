#pragma once
#include "server/core/calls/INakamaClient.h"
#include "server/liveops/gifts/IGiftsService.h"

namespace server {

// Calls the server's service "Gifts".
class IGiftsClient : public virtual INakamaClient {
 public:
  virtual base::FreeTask<std::vector<Gift>> GetPendingGiftsAsync(base::CancellationToken token = {}) = 0;
};

// For tools with which testers send gifts. Has no functions yet. Implemented by the same object.
class IGiftsDebugClient : public virtual INakamaClient {};

}  // namespace server
