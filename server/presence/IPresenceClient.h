#pragma once
#include <memory>
#include <optional>
#include <string>

#include "base/Errors.h"
#include "base/SharedTask.h"
#include "server/core/INakamaClient.h"
#include "server/presence/PlayerPresence.h"

namespace server {

struct PresenceStreamMessage {
  enum class Kind { Unknown = 0, Snapshot = 1, Delta = 2, UpdateAck = 3, Ping = 4 };
  Kind kind = Kind::Unknown;
  FriendPresences friends = {};  // all of them in a snapshot, those that have changed in a delta
};

// Why the stream has ended. The first two mean that the server does not want one.
enum class PresenceStreamFailure { Unsupported = 0, Rejected = 1, Retryable = 2 };
struct PresenceStreamException : base::Error {
  PresenceStreamException(PresenceStreamFailure failure, const std::string& message, std::exception_ptr cause = nullptr)
      : Error(message, std::move(cause)), Failure(failure) {}
  PresenceStreamFailure Failure;
};

// An open stream. One write and one read at a time; both may run together. They fail with the exception above, or end
// cancelled with the token that the stream was opened with.
class IPresenceStreamConnection {
 public:
  virtual ~IPresenceStreamConnection() = default;
  virtual base::SharedTask<> SendUpdateAsync(PresenceRef presence, std::string installationId) = 0;
  virtual base::SharedTask<> SendPongAsync() = 0;
  virtual base::SharedTask<std::optional<PresenceStreamMessage>> ReadAsync() = 0;  // none when the server has ended it
  virtual void Dispose() = 0;
};

// Tells the server whether the player is there, by single pings or over a stream. The id of this installation lets the
// server notice a second one on the same account. From any thread.
class IPresenceClient : public virtual INakamaClient {
 public:
  // Gives the seconds after which the server would like the next one; below 1 when it does not say.
  virtual base::SharedTask<std::int64_t> PresencePingAsync(PresenceRef presence, std::string installationId,
                                                           base::CancellationToken token = {}) = 0;
  // At once, without waiting for the server.
  virtual std::shared_ptr<IPresenceStreamConnection> ConnectPresenceStream(base::CancellationToken token) = 0;
};

}  // namespace server
