#pragma once
#include "server/presence/IPresenceClient.h"
#include "server/presence/IPresenceStreamClient.h"
#include "server/wire/presence.pb.h"

namespace nakama::api {
class PlayerPresence;
}

namespace server {

// Converts messages of the presence service. Include this header only in .cpp files, since it includes the protocol's
// generated headers.
class GrpcPresenceProtoMapper {
 public:
  using WireFriends = google::protobuf::Map<std::string, nakama::api::PresenceStreamPlayer>;
  using WireMetadata = google::protobuf::Map<std::string, std::string>;

  // An unknown status becomes offline.
  static nakama::api::PresenceStatus MapStatus(PresenceStatus status);
  static PresenceStatus MapStatus(nakama::api::PresenceStatus status);
  // An unknown value becomes Ok.
  static PresenceInstallationMutexStatus MapInstallationMutexStatus(
      nakama::api::PresenceInstallationMutexStatus status);

  static PresencePingResult MapPingResult(const nakama::api::PresencePingResp& answer);
  static PlayerPresence MapPlayerPresence(const nakama::api::PlayerPresence& presence);
  static PresenceStreamMessage MapStreamMessage(const nakama::api::PresenceStreamServerEnvelope& envelope);
  static FriendPresences MapFriends(const WireFriends& players);
  static void CopyMetadata(const PresenceMetadata& metadata, WireMetadata& target);

  // Sets the fields that updates and pings have in common.
  template <class Message>
  static void Fill(Message& message, const PlayerPresence& presence, const std::string& installationIdMutex) {
    message.set_status(MapStatus(presence.Status));
    if (!installationIdMutex.empty()) message.set_installation_id_mutex(installationIdMutex);
    CopyMetadata(presence.Metadata, *message.mutable_metadata());
  }
};

}  // namespace server
