#pragma once
#include "sdk/core/LogCategory.h"
#include "server/profiles/PlayerData.h"

namespace nakama::api {
class PlayerData;
}

// Only for .cpp files that know the messages.
namespace server {

PlayerData MapPlayerData(const nakama::api::PlayerData& player, const sdk::LogCategory& log);

}  // namespace server
