#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"

namespace server {

// The client of the service "QDRemoteConfig": tuning of the game by player and device. Make its calls with
// GrpcNakamaClientBase::CallAsync.
class IQDRemoteConfigClient : public virtual INakamaClient {};

class GrpcQDRemoteConfigClient : public IQDRemoteConfigClient, public GrpcNakamaClientBase {};

}  // namespace server
