#pragma once
#include <memory>
#include <optional>
#include <string>

#include "base/Errors.h"
#include "base/SharedTask.h"
#include "server/presence/PlayerPresence.h"

namespace server {

enum class PresenceStreamMessageKind { Unknown = 0, Snapshot = 1, Delta = 2, UpdateAck = 3, Ping = 4 };

struct PresenceStreamMessage {
  PresenceStreamMessageKind Kind = PresenceStreamMessageKind::Unknown;
  FriendPresences Friends = {};  // all of them in a snapshot, those that have changed in a delta
  PresenceInstallationMutexStatus InstallationMutexStatus = PresenceInstallationMutexStatus::Ok;  // of an UpdateAck
};

// Why the stream has ended. The first two mean that the server does not want one.
enum class PresenceStreamFailure { Unsupported = 0, Rejected = 1, Retryable = 2 };
struct PresenceStreamException : base::Error {
  PresenceStreamException(PresenceStreamFailure failure, const std::string& message, std::exception_ptr cause = nullptr)
      : Error(message, std::move(cause)), Failure(failure) {}
  PresenceStreamFailure Failure;
};

// An open stream. One write and one read at a time; both may run together. They fail with the exception above, or end
// cancelled with their token; a read that was cancelled has ended the stream.
class IPresenceStreamConnection {
 public:
  virtual ~IPresenceStreamConnection() = default;
  virtual base::SharedTask<> SendUpdateAsync(PresenceSnapshot presence, std::string installationIdMutex,
                                             base::CancellationToken token) = 0;
  virtual base::SharedTask<> SendPongAsync(base::CancellationToken token) = 0;
  virtual base::SharedTask<std::optional<PresenceStreamMessage>> ReadAsync(
      base::CancellationToken token) = 0;          // none when the server has ended it
  virtual base::SharedTask<> CompleteAsync() = 0;  // nothing more will be written; never fails
  virtual void Dispose() = 0;
};

// What a presence client may also be. From any thread.
class IPresenceStreamClient {
 public:
  virtual ~IPresenceStreamClient() = default;
  // At once, without waiting for the server. The stream ends with the token.
  virtual std::shared_ptr<IPresenceStreamConnection> ConnectPresenceStream(base::CancellationToken token) = 0;
};

}  // namespace server
