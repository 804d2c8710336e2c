/*
 * Names the presence enums, lists the fields of PlayerPresence and builds snapshots.
 */
#include "server/presence/PlayerPresence.h"

namespace server {
ENUM_NAMES(PresenceStatus, Offline, Online, InLobby, InGame)
ENUM_NAMES(PresenceInstallationMutexStatus, Ok, Conflict)
RECORD_FIELDS(PlayerPresence, Status, Metadata)

PresenceSnapshot MakePresenceSnapshot(PresenceStatus status, PresenceMetadata metadata) {
  // The shared object is const, so its holders can read it without a lock; a change needs a new
  // snapshot.
  return std::make_shared<const PlayerPresence>(PlayerPresence{status, std::move(metadata)});
}

}  // namespace server
