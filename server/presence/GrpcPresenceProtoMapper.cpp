/*
 * Translates presence data between the protocol's generated types and the game's own. The
 * functions keep no state. Values unknown to the protocol fall back to harmless defaults instead
 * of failing, so a newer server does not break the reading of a message.
 */
#include "server/presence/GrpcPresenceProtoMapper.h"

#include "server/wire/generic.pb.h"

namespace server {
namespace api = nakama::api;
using Mapper = GrpcPresenceProtoMapper;

// The number is carried over as it is, so both enums must give the same number to the same status.
// A new status has to be added to both.
api::PresenceStatus Mapper::MapStatus(PresenceStatus status) {
  const int number = static_cast<int>(status);
  return api::PresenceStatus_IsValid(number) ? static_cast<api::PresenceStatus>(number) : api::PRESENCE_STATUS_OFFLINE;
}
PresenceStatus Mapper::MapStatus(api::PresenceStatus status) {
  return api::PresenceStatus_IsValid(status) ? static_cast<PresenceStatus>(status) : PresenceStatus::Offline;
}

// Only an explicit conflict counts as one.
PresenceInstallationMutexStatus Mapper::MapInstallationMutexStatus(api::PresenceInstallationMutexStatus status) {
  return status == api::INSTALLATION_MUTEX_STATUS_CONFLICT ? PresenceInstallationMutexStatus::Conflict
                                                           : PresenceInstallationMutexStatus::Ok;
}

PresencePingResult Mapper::MapPingResult(const api::PresencePingResp& answer) {
  return {MapInstallationMutexStatus(answer.installation_mutex_status()), answer.next_ping_in_secs()};
}

PlayerPresence Mapper::MapPlayerPresence(const api::PlayerPresence& presence) {
  return {MapStatus(presence.status()), {presence.metadata().begin(), presence.metadata().end()}};
}

PresenceStreamMessage Mapper::MapStreamMessage(const api::PresenceStreamServerEnvelope& envelope) {
  using Kind = PresenceStreamMessageKind;
  // The first part found decides the kind. Snapshots and deltas carry friends, an acknowledgement
  // only the mutex status, and a ping nothing but its kind. An envelope with none of these becomes
  // Unknown and is not an error.
  if (envelope.has_snapshot()) return {Kind::Snapshot, MapFriends(envelope.snapshot().players())};
  if (envelope.has_delta()) return {Kind::Delta, MapFriends(envelope.delta().players())};
  if (envelope.has_update_ack()) {
    return {Kind::UpdateAck, {}, MapInstallationMutexStatus(envelope.update_ack().installation_mutex_status())};
  }
  return {envelope.has_ping() ? Kind::Ping : Kind::Unknown};
}

FriendPresences Mapper::MapFriends(const WireFriends& players) {
  FriendPresences friends;
  for (const auto& [userId, player] : players) {
    // An entry without a user id belongs to nobody and is skipped; the others are still taken.
    if (userId.empty()) continue;
    // The inner braces fill the PlayerPresence part, and the last activity follows as the friend's
    // own field.
    friends[userId] = {{MapStatus(player.status()), {player.metadata().begin(), player.metadata().end()}},
                       player.last_active_unix()};
  }
  return friends;
}

// Overwrites equal keys and leaves other entries of the target in place, so start with a new
// message if old ones must not remain.
void Mapper::CopyMetadata(const PresenceMetadata& metadata, WireMetadata& target) {
  for (const auto& [key, value] : metadata) target[key] = value;
}

}  // namespace server
