#pragma once
#include "sdk/core/LogCategory.h"
#include "server/profiles/PlayerData.h"

namespace nakama::api {
class PlayerData;
}

// Converts the server's message into the record PlayerData. Include this header only in .cpp files that also include
// the generated headers of the messages.
namespace server {

PlayerData MapPlayerData(const nakama::api::PlayerData& player, const sdk::LogCategory& log);

}  // namespace server
