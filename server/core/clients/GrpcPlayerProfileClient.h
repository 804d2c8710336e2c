#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"

namespace server {

// The client of the service "PlayerProfile": the profiles of players. Make its calls with
// GrpcNakamaClientBase::CallAsync.
class IPlayerProfileClient : public virtual INakamaClient {};

class GrpcPlayerProfileClient : public IPlayerProfileClient, public GrpcNakamaClientBase {};

}  // namespace server
