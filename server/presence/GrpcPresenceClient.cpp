/*
 * Makes the presence calls over gRPC. A ping is a single request with one answer, while a stream
 * is a duplex call wrapped in a connection object. Both send the user's metadata, and the mapper
 * translates between the game's types and the protocol's.
 */
#include "server/presence/GrpcPresenceClient.h"

#include "server/presence/GrpcPresenceProtoMapper.h"
#include "server/presence/GrpcPresenceStreamConnection.h"

namespace server {
namespace api = nakama::api;

static constexpr const char* service = "nakama.api.Presence";
static constexpr Method<api::PresencePingReq, api::PresencePingResp> presencePing{service, "PresencePing"};

base::FreeTask<PresencePingResult> GrpcPresenceClient::PresencePingAsync(PresenceSnapshot presence,
                                                                         std::string installationIdMutex,
                                                                         base::CancellationToken token) {
  // The request is a local of the coroutine, so it stays alive until the awaited call has ended.
  api::PresencePingReq request;
  GrpcPresenceProtoMapper::Fill(request, *base::Given(presence, "presence"), installationIdMutex);
  co_return GrpcPresenceProtoMapper::MapPingResult(
      co_await CallAsync(presencePing, request, GetUserMetadata(), std::move(token)));
}

std::shared_ptr<IPresenceStreamConnection> GrpcPresenceClient::ConnectPresenceStream(base::CancellationToken token) {
  Metadata metadata = GetUserMetadata();
  // Only the stream's own copy of the metadata gets this entry; pings go out without it.
  metadata.Add("x-morvik-long-lived", "1");
  // The token goes into the call itself, so it governs the whole stream and not just its opening.
  return std::make_shared<GrpcPresenceStreamConnection>(
      GrpcClient()->StartDuplex({service, "PresenceStreamConnect", std::move(metadata), std::move(token)}));
}

}  // namespace server
