#include "server/presence/GrpcPresenceClient.h"

#include "server/presence/PresenceMapper.h"
#include "server/wire/presence.pb.h"

namespace server {
namespace api = nakama::api;

namespace {
constexpr const char* service = "nakama.api.Presence";
constexpr Method<api::PresencePingReq, api::PresencePingResp> presencePing{service, "PresencePing"};

template <class Update>
void Fill(Update& update, const PlayerPresence& presence, const std::string& installationId) {
  update.set_status(static_cast<api::PresenceStatus>(MapPresenceStatus(static_cast<int>(presence.Status))));
  if (!installationId.empty()) update.set_installation_id_mutex(installationId);
  update.mutable_metadata()->insert(presence.Metadata.begin(), presence.Metadata.end());
}

template <class Players>
FriendPresences MapFriends(const Players& players) {
  FriendPresences friends;
  for (const auto& [userId, player] : players.players()) {
    if (userId.empty()) continue;
    friends[userId] = {{MapPresenceStatus(player.status()), {player.metadata().begin(), player.metadata().end()}},
                       player.last_active_unix()};
  }
  return friends;
}

PresenceStreamMessage Map(const api::PresenceStreamServerEnvelope& envelope) {
  using Kind = PresenceStreamMessage::Kind;
  if (envelope.has_snapshot()) return {Kind::Snapshot, MapFriends(envelope.snapshot())};
  if (envelope.has_delta()) return {Kind::Delta, MapFriends(envelope.delta())};
  if (envelope.has_update_ack()) return {Kind::UpdateAck};
  return {envelope.has_ping() ? Kind::Ping : Kind::Unknown};
}

// A server that refuses the stream is told from one that has merely failed.
[[noreturn]] void ThrowAsStreamFailure(const std::exception_ptr& error, const base::CancellationToken& token) {
  if (token.IsCancelled()) throw base::Cancelled(token, base::MessageOf(error), error);
  using Failure = PresenceStreamFailure;
  const auto* refusal = base::As<base::RpcError>(error);
  if (!refusal) throw PresenceStreamException(Failure::Retryable, "The presence stream is closed.", error);
  const auto status = static_cast<StatusCode>(refusal->status);
  const Failure failure = status == StatusCode::PermissionDenied ? Failure::Rejected
                          : status == StatusCode::Unimplemented  ? Failure::Unsupported
                                                                 : Failure::Retryable;
  throw PresenceStreamException(
      failure, base::Format("Presence stream closed: {} {}", base::NameOf(status), refusal->detail), error);
}
}  // namespace

base::SharedTask<std::int64_t> GrpcPresenceClient::PresencePingAsync(PresenceRef presence, std::string installationId,
                                                                     base::CancellationToken token) {
  api::PresencePingReq request;
  Fill(request, *presence, installationId);
  const auto answer = co_await CallAsync(presencePing, request, GetUserMetadata(), std::move(token)).Anywhere();
  co_return answer.next_ping_in_secs();
}

class GrpcPresenceClient::Connection : public IPresenceStreamConnection,
                                       public std::enable_shared_from_this<Connection> {
 public:
  Connection(std::shared_ptr<IDuplexCall> call, base::CancellationToken token)
      : call_(std::move(call)), token_(std::move(token)) {}

  base::SharedTask<> SendUpdateAsync(PresenceRef presence, std::string installationId) override {
    api::PresenceStreamClientEnvelope envelope;
    Fill(*envelope.mutable_update(), *presence, installationId);
    return SendAsync(Encode(envelope));
  }
  base::SharedTask<> SendPongAsync() override {
    api::PresenceStreamClientEnvelope envelope;
    envelope.mutable_pong();
    return SendAsync(Encode(envelope));
  }
  base::SharedTask<std::optional<PresenceStreamMessage>> ReadAsync() override {
    const base::SharedTask<Message> reading = call_->ReadAsync();
    co_await base::Settled(reading).Anywhere();
    if (reading.Failure()) ThrowAsStreamFailure(reading.Failure(), token_);
    const Message message = reading.Result();
    if (!message) co_return std::nullopt;
    co_return Map(Decode<api::PresenceStreamServerEnvelope>(message));
  }
  void Dispose() override { call_->Dispose(); }

 private:
  base::SharedTask<> SendAsync(Message message) {
    token_.ThrowIfCancelled();
    const base::SharedTask<> writing = call_->WriteAsync(std::move(message));
    co_await base::Settled(writing).Anywhere();
    if (writing.Failure()) ThrowAsStreamFailure(writing.Failure(), token_);
  }
  const std::shared_ptr<IDuplexCall> call_;
  const base::CancellationToken token_;
};

std::shared_ptr<IPresenceStreamConnection> GrpcPresenceClient::ConnectPresenceStream(base::CancellationToken token) {
  Metadata metadata = GetUserMetadata();
  metadata.Add("x-morvik-long-lived", "1");
  const auto call = GrpcClient()->StartDuplex({service, "PresenceStreamConnect", std::move(metadata), token});
  return std::make_shared<Connection>(call, std::move(token));
}

}  // namespace server
