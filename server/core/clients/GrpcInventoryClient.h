#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"

namespace server {

// The client of the service "Inventory": what the player owns and will receive. Make its calls with
// GrpcNakamaClientBase::CallAsync.
class IInventoryClient : public virtual INakamaClient {};

class GrpcInventoryClient : public IInventoryClient, public GrpcNakamaClientBase {};

}  // namespace server
