#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"

namespace server {

// The client of the service "Abvary", which stores configurations: tunings of the game, each with an id. Make its calls
// with GrpcNakamaClientBase::CallAsync.
class IAbvaryClient : public virtual INakamaClient {};

class GrpcAbvaryClient : public IAbvaryClient, public GrpcNakamaClientBase {};

}  // namespace server
