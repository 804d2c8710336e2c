#pragma once
#include "server/core/clients/QdParams.h"

namespace nakama::api {
class PlayerContext;
class QDParams;
}  // namespace nakama::api

// The two formats in which calls send data about player and device. Include this header only in .cpp files, together
// with the protocol's generated headers.
namespace server {

nakama::api::PlayerContext MapPlayerContext(const QdParams& params);
nakama::api::QDParams MapQdParams(const QdParams& params);

}  // namespace server
