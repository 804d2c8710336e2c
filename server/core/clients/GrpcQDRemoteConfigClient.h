#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"

namespace server {

// The client of the service "QDRemoteConfig", which has settings for each player and device. This game does not call
// it. To do so, use CallAsync.
class IQDRemoteConfigClient : public virtual INakamaClient {};

class GrpcQDRemoteConfigClient : public IQDRemoteConfigClient, public GrpcNakamaClientBase {};

}  // namespace server
