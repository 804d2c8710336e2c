#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"

namespace server {

// The client of the service "Abvary": tuning of the game by configuration. Make its calls with CallAsync.
class IAbvaryClient : public virtual INakamaClient {};

class GrpcAbvaryClient : public IAbvaryClient, public GrpcNakamaClientBase {};

}  // namespace server
