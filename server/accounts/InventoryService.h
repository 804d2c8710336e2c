#pragma once
#include "sdk/identity/IIdentityService.h"
#include "server/core/DebugServices.h"
#include "server/core/clients/GrpcInventoryClient.h"

namespace server {

// Registered in the service registry while the server client runs.
class IInventoryService {
 public:
  virtual ~IInventoryService() = default;
};

// A placeholder for the player's inventory on the server, which this game does not use.
class InventoryService : public IInventoryService, public IInventoryDebugService {
 public:
  InventoryService(const std::shared_ptr<IInventoryClient>& client,
                   const std::shared_ptr<sdk::IIdentityService>& identityService) {
    base::Given(client, "client");
    base::Given(identityService, "identityService");
  }
};

}  // namespace server
