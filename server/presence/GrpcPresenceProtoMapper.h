#pragma once
#include "server/presence/IPresenceClient.h"
#include "server/presence/IPresenceStreamClient.h"
#include "server/wire/presence.pb.h"

namespace nakama::api {
class PlayerPresence;
}

namespace server {

// Between the messages of the presence service and our records. Only for .cpp files that know the messages.
class GrpcPresenceProtoMapper {
 public:
  using WireFriends = google::protobuf::Map<std::string, nakama::api::PresenceStreamPlayer>;
  using WireMetadata = google::protobuf::Map<std::string, std::string>;

  // Whatever is not known is offline.
  static nakama::api::PresenceStatus MapStatus(PresenceStatus status);
  static PresenceStatus MapStatus(nakama::api::PresenceStatus status);
  static PresenceInstallationMutexStatus MapInstallationMutexStatus(
      nakama::api::PresenceInstallationMutexStatus status);

  static PresencePingResult MapPingResult(const nakama::api::PresencePingResp& answer);
  static PlayerPresence MapPlayerPresence(const nakama::api::PlayerPresence& presence);
  static PresenceStreamMessage MapStreamMessage(const nakama::api::PresenceStreamServerEnvelope& envelope);
  static FriendPresences MapFriends(const WireFriends& players);
  static void CopyMetadata(const PresenceMetadata& metadata, WireMetadata& target);

  // Whatever of an update and a ping is the same.
  template <class Message>
  static void Fill(Message& message, const PlayerPresence& presence, const std::string& installationIdMutex) {
    message.set_status(MapStatus(presence.Status));
    if (!installationIdMutex.empty()) message.set_installation_id_mutex(installationIdMutex);
    CopyMetadata(presence.Metadata, *message.mutable_metadata());
  }
};

}  // namespace server
