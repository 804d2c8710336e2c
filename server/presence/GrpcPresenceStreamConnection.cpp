/*
 * Runs a presence stream over a duplex call: outgoing envelopes are serialized and written,
 * incoming ones are read, parsed and mapped. Both sends go through WriteAsync. Failures of reads
 * and writes pass through ThrowMapped, which tells cancellation, refusal and a lost connection
 * apart, so that the caller can decide whether to connect again.
 */
#include "server/presence/GrpcPresenceStreamConnection.h"

#include "base/Text.h"
#include "server/presence/GrpcPresenceProtoMapper.h"

namespace server {
namespace api = nakama::api;
using Token = base::CancellationToken;

// Maps the failure of a read or write to the stream's exceptions. Other failures are rethrown unchanged.
[[noreturn]] static void ThrowMapped(const std::exception_ptr& error, const Token& token) {
  const auto* refusal = base::As<base::RpcError>(error);
  // These three kinds of error mean that the call is over. Anything else is unexpected and must
  // not be disguised as a closed stream.
  const bool hasEnded = refusal || base::As<base::InvalidOperation>(error) || base::As<base::Cancelled>(error);
  if (!hasEnded) std::rethrow_exception(error);
  // This comes before the look at the status, because a cancelled call can also fail with an RPC
  // error, which would otherwise look like a lost connection.
  if (token.IsCancelled()) throw base::Cancelled(token, base::MessageOf(error), error);
  using Failure = PresenceStreamFailure;
  if (refusal) {
    const auto status = static_cast<StatusCode>(refusal->status);
    // PermissionDenied gives Rejected and Unimplemented gives Unsupported. Any other status, such
    // as Unavailable, is Retryable.
    const Failure failure = status == StatusCode::PermissionDenied ? Failure::Rejected
                            : status == StatusCode::Unimplemented  ? Failure::Unsupported
                                                                   : Failure::Retryable;
    throw PresenceStreamException(
        failure, base::Format("Presence stream closed: {} {}", base::NameOf(status), refusal->detail), error);
  }
  throw PresenceStreamException(Failure::Retryable, "The presence stream is closed.", error);
}

static Message Encode(const api::PresenceStreamClientEnvelope& envelope) {
  return std::make_shared<const std::string>(envelope.SerializeAsString());
}

base::SharedTask<> GrpcPresenceStreamConnection::SendUpdateAsync(PresenceSnapshot presence,
                                                                 std::string installationIdMutex, Token token) {
  // This method is no coroutine, so a throw would reach the caller directly. The failed task
  // reports the error where the caller awaits it.
  if (!presence) return base::FailedTask(std::make_exception_ptr(base::ArgumentNullError("presence")));
  api::PresenceStreamClientEnvelope envelope;
  GrpcPresenceProtoMapper::Fill(*envelope.mutable_update(), *presence, installationIdMutex);
  return WriteAsync(Encode(envelope), std::move(token));
}

base::SharedTask<> GrpcPresenceStreamConnection::SendPongAsync(Token token) {
  api::PresenceStreamClientEnvelope envelope;
  // Merely asking for the mutable part marks it as present. Without this line the envelope would
  // be empty and not a pong.
  envelope.mutable_pong();
  return WriteAsync(Encode(envelope), std::move(token));
}

base::FreeTask<> GrpcPresenceStreamConnection::WriteAsync(Message message, Token token) {
  // The token counts only up to here. It is not passed to the write, but if the write fails after
  // a cancellation, the failure is reported as Cancelled.
  token.ThrowIfCancelled();
  const auto writing = co_await base::Settled(call_->WriteAsync(std::move(message)));
  if (writing.Failure()) ThrowMapped(writing.Failure(), token);
}

base::FreeTask<std::optional<PresenceStreamMessage>> GrpcPresenceStreamConnection::ReadAsync(Token token) {
  // The read takes no token, so cancelling disposes of the whole call. The callback holds the call
  // and not this object.
  const auto ending = token.OnCancelled([call = call_] { call->Dispose(); });
  const auto reading = co_await base::Settled(call_->ReadAsync());
  if (reading.Failure()) ThrowMapped(reading.Failure(), token);
  const Message message = reading.Result();
  // A null message is the regular end of the stream. An empty but existing message is still
  // parsed.
  if (!message) co_return std::nullopt;
  api::PresenceStreamServerEnvelope envelope;
  if (!envelope.ParseFromString(*message)) {
    throw PresenceStreamException(PresenceStreamFailure::Retryable, "The presence server sent an unreadable message.");
  }
  co_return GrpcPresenceProtoMapper::MapStreamMessage(envelope);
}

// Settled captures a failure in its result, which is dropped here, so closing a broken stream does
// not throw.
base::FreeTask<> GrpcPresenceStreamConnection::CompleteAsync() { co_await base::Settled(call_->CompleteAsync()); }

}  // namespace server
