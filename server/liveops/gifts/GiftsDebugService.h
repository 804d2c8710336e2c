#pragma once
#include "server/liveops/gifts/IGiftsClient.h"

namespace server {

// For tools with which testers send gifts. Has no functions yet. Registered in the service registry while the module
// runs.
class IGiftsDebugService {
 public:
  virtual ~IGiftsDebugService() = default;
};
class GiftsDebugService : public IGiftsDebugService {
 public:
  explicit GiftsDebugService(std::shared_ptr<IGiftsDebugClient> debugClient)
      : debugClient(base::Given(std::move(debugClient), "debugClient")) {}
  const std::shared_ptr<IGiftsDebugClient> debugClient;
};

}  // namespace server
