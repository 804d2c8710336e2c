#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"

namespace server {

// The client of the server's service "Abvary", which stores tunings of the game. It has no methods for single calls:
// use CallAsync.
class IAbvaryClient : public virtual INakamaClient {};

class GrpcAbvaryClient : public IAbvaryClient, public GrpcNakamaClientBase {};

}  // namespace server
