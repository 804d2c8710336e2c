#pragma once
#include "server/presence/PlayerPresence.h"

namespace nakama::api {
class PlayerPresence;
}

// Only for .cpp files that know the messages.
namespace server {

PresenceStatus MapPresenceStatus(int wireStatus);  // whatever is not known is offline
PlayerPresence MapPlayerPresence(const nakama::api::PlayerPresence& presence);

}  // namespace server
