#include "server/presence/PlayerPresence.h"

namespace server {
ENUM_NAMES(PresenceStatus, Offline, Online, InLobby, InGame)
RECORD_FIELDS(PlayerPresence, Status, Metadata)
}  // namespace server
