#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"

namespace server {

// The client of the service "Inventory": the player's items, and purchases and gifts that were not delivered yet. Make
// its calls with CallAsync.
class IInventoryClient : public virtual INakamaClient {};

class GrpcInventoryClient : public IInventoryClient, public GrpcNakamaClientBase {};

}  // namespace server
