#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"

namespace server {

// The way to the service "QDRemoteConfig": tuning of the game by player and device. Its calls are made with CallAsync.
class IQDRemoteConfigClient : public virtual INakamaClient {};

class GrpcQDRemoteConfigClient : public IQDRemoteConfigClient, public GrpcNakamaClientBase {};

}  // namespace server
