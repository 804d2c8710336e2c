#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"

namespace server {

// The way to the service "Abvary": tuning of the game by configuration. Its calls are made with CallAsync.
class IAbvaryClient : public virtual INakamaClient {};

class GrpcAbvaryClient : public IAbvaryClient, public GrpcNakamaClientBase {};

}  // namespace server
