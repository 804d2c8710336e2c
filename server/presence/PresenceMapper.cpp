/*
 * Converts presence messages into the server's own types, with the metadata copied into a map.
 */
#include "server/presence/PresenceMapper.h"

#include "server/wire/generic.pb.h"

namespace server {

PresenceStatus MapPresenceStatus(int wireStatus) {
  // InGame is the upper limit: 3 is accepted, 4 and -1 become Offline.
  const bool isKnown = wireStatus >= 0 && wireStatus <= static_cast<int>(PresenceStatus::InGame);
  return isKnown ? static_cast<PresenceStatus>(wireStatus) : PresenceStatus::Offline;
}

PlayerPresence MapPlayerPresence(const nakama::api::PlayerPresence& presence) {
  return {MapPresenceStatus(presence.status()), {presence.metadata().begin(), presence.metadata().end()}};
}

}  // namespace server
