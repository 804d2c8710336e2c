#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"

namespace server {

// The way to the service "PlayerProfile": the profiles of players. Its calls are made with CallAsync.
class IPlayerProfileClient : public virtual INakamaClient {};

class GrpcPlayerProfileClient : public IPlayerProfileClient, public GrpcNakamaClientBase {};

}  // namespace server
