#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"

namespace server {

// The way to the service "Inventory": what the player owns and what is on its way to him. Its calls are made with
// CallAsync.
class IInventoryClient : public virtual INakamaClient {};

class GrpcInventoryClient : public IInventoryClient, public GrpcNakamaClientBase {};

}  // namespace server
