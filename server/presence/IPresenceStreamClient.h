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
  FriendPresences Friends = {};  // a snapshot contains all friends, a delta those that have changed
  PresenceInstallationMutexStatus InstallationMutexStatus = PresenceInstallationMutexStatus::Ok;  // of an UpdateAck
};

// Why the stream has ended. Unsupported and Rejected mean that the server does not want a stream.
enum class PresenceStreamFailure { Unsupported = 0, Rejected = 1, Retryable = 2 };
struct PresenceStreamException : base::Error {
  PresenceStreamException(PresenceStreamFailure failure, const std::string& message, std::exception_ptr cause = nullptr)
      : Error(message, std::move(cause)), Failure(failure) {}
  PresenceStreamFailure Failure;
};

// An open stream. Allows one write and one read at a time; both may run together. They fail with
// PresenceStreamException, or end cancelled with their token. Cancelling a read ends the stream. A write ignores
// its token once it has begun.
class IPresenceStreamConnection {
 public:
  virtual ~IPresenceStreamConnection() = default;
  virtual base::SharedTask<> SendUpdateAsync(PresenceSnapshot presence, std::string installationIdMutex,
                                             base::CancellationToken token) = 0;
  virtual base::SharedTask<> SendPongAsync(base::CancellationToken token) = 0;
  virtual base::FreeTask<std::optional<PresenceStreamMessage>> ReadAsync(
      base::CancellationToken token) = 0;        // empty if the server has ended the stream
  virtual base::FreeTask<> CompleteAsync() = 0;  // ends the writing side; never fails
  virtual void Dispose() = 0;
};

// For presence clients that support streams. Thread-safe.
class IPresenceStreamClient {
 public:
  virtual ~IPresenceStreamClient() = default;
  // Does not wait for the server. Cancelling the token ends the stream.
  virtual std::shared_ptr<IPresenceStreamConnection> ConnectPresenceStream(base::CancellationToken token) = 0;
};

}  // namespace server
