#pragma once
#include "sdk/identity/IIdentityService.h"
#include "server/core/DebugServices.h"
#include "server/core/clients/GrpcInventoryClient.h"

namespace server {

// Found in the service registry while the package runs.
class IInventoryService {
 public:
  virtual ~IInventoryService() = default;
};

// Holds the place of the player's inventory on the server, of which this game asks nothing.
class InventoryService : public IInventoryService, public IInventoryDebugService {
 public:
  InventoryService(const std::shared_ptr<IInventoryClient>& client,
                   const std::shared_ptr<IIdentityService>& identityService) {
    base::Given(client, "client");
    base::Given(identityService, "identityService");
  }
};

}  // namespace server
