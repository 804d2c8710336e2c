#pragma once
#include "server/core/calls/INakamaClient.h"
#include "server/liveops/gifts/IGiftsService.h"

namespace server {

// Calls the server's service "Gifts".
class IGiftsClient : public virtual INakamaClient {
 public:
  virtual base::SharedTask<std::vector<Gift>> GetPendingGiftsAsync(base::CancellationToken token = {}) = 0;
};

// Marks the client that IGiftsDebugService passes to the testers' tools. It has no calls of its own.
class IGiftsDebugClient : public virtual INakamaClient {};

}  // namespace server
