#pragma once
#include "server/core/clients/QdParams.h"

namespace nakama::api {
class PlayerContext;
class QDParams;
}  // namespace nakama::api

// The two formats in which calls send data about player and device. Only for .cpp files that know the messages.
namespace server {

nakama::api::PlayerContext MapPlayerContext(const QdParams& params);
nakama::api::QDParams MapQdParams(const QdParams& params);

}  // namespace server
