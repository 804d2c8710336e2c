/*
 * Plays the server's side of player presence. The constructor registers a ping call and a stream
 * call, and both write what a player reports into one log by user id, which tests read back. An
 * opened stream gets its callbacks, joins the set of open streams and receives a snapshot of the
 * friends; later messages go to a copy of that set. One mutex guards the log, the friends and the
 * set, and it is released before anything is sent.
 */
#include "tests/server/support/StandInPresence.h"

#include "base/Record.h"
#include "server/presence/GrpcPresenceProtoMapper.h"
#include "server/wire/presence.pb.h"

namespace api = nakama::api;

static std::string NameOf(api::PresenceStatus status) {
  return base::NameOf(server::GrpcPresenceProtoMapper::MapStatus(status));
}

static api::PresenceInstallationMutexStatus MutexStatus(bool hasConflict) {
  return hasConflict ? api::INSTALLATION_MUTEX_STATUS_CONFLICT : api::INSTALLATION_MUTEX_STATUS_OK;
}

StandInPresence::StandInPresence(std::shared_ptr<StandInServer> server) {
  // The handlers keep a plain `this`, so this object must still exist whenever the server runs
  // them.
  server->On<api::PresencePingReq, api::PresencePingResp>(
      "nakama.api.Presence/PresencePing", [this](const auto& request, auto& caller) {
        Note(caller.userId, NameOf(request.status()));
        api::PresencePingResp answer;
        answer.set_next_ping_in_secs(nextPingSeconds);
        answer.set_installation_mutex_status(MutexStatus(hasConflict));
        return answer;
      });
  server->OnStream<api::PresenceStreamClientEnvelope>("nakama.api.Presence/PresenceStreamConnect",
                                                      [this](const Stream& stream) { Open(stream); });
}

void StandInPresence::Open(const Stream& stream) {
  if (opening) opening();
  // The callbacks are stored in the stream itself. A shared pointer in them would make the stream
  // own itself, and it would never be freed.
  const std::weak_ptr<StandInStream> weak = stream;
  stream->received = [this, weak](const std::string& bytes) {
    api::PresenceStreamClientEnvelope envelope;
    const auto from = weak.lock();
    if (!from || !envelope.ParseFromString(bytes)) return;
    // An envelope without an update counts as the answer to a ping from Ask.
    if (!envelope.has_update()) return Note(from->userId, "pong");
    Note(from->userId, NameOf(envelope.update().status()));
    api::PresenceStreamServerEnvelope answer;
    answer.mutable_update_ack()->set_installation_mutex_status(MutexStatus(hasConflict));
    if (!isSilent) from->Send(answer.SerializeAsString());
  };
  stream->closed = [this, weak] {
    if (const auto gone = weak.lock()) {
      Note(gone->userId, "gone");
      // Note locks the same mutex, which is not recursive, so this lock must come after it.
      const std::lock_guard lock(mutex_);
      streams_.erase(gone);
    }
  };
  api::PresenceStreamServerEnvelope snapshot;
  {
    // One lock covers both steps. A friend changed at the same moment is either in the snapshot
    // already, or SetFriend finds this stream in the set.
    const std::lock_guard lock(mutex_);
    streams_.insert(stream);
    auto& players = *snapshot.mutable_snapshot()->mutable_players();
    for (const auto& [userId, status] : friends_) {
      players[userId].set_status(static_cast<api::PresenceStatus>(status));
    }
  }
  if (!isSilent) stream->Send(snapshot.SerializeAsString());
}

void StandInPresence::Note(const std::string& userId, const std::string& what) {
  const std::lock_guard lock(mutex_);
  seen_[userId].push_back(what);
}
std::vector<std::string> StandInPresence::Seen(const std::string& userId) const {
  const std::lock_guard lock(mutex_);
  const auto found = seen_.find(userId);
  return found == seen_.end() ? std::vector<std::string>() : found->second;
}
std::vector<StandInPresence::Stream> StandInPresence::Streams() const {
  // The copy lets callers send to streams and end them without holding the mutex, which the closed
  // callback needs.
  const std::lock_guard lock(mutex_);
  return {streams_.begin(), streams_.end()};
}
std::size_t StandInPresence::OpenStreams() const { return Streams().size(); }

void StandInPresence::SetFriend(const std::string& userId, int status) {
  {
    const std::lock_guard lock(mutex_);
    friends_[userId] = status;
  }
  // Holds only the changed friend, and isSilent does not keep it back.
  api::PresenceStreamServerEnvelope delta;
  (*delta.mutable_delta()->mutable_players())[userId].set_status(static_cast<api::PresenceStatus>(status));
  for (const Stream& stream : Streams()) stream->Send(delta.SerializeAsString());
}
void StandInPresence::Ask() {
  api::PresenceStreamServerEnvelope ping;
  ping.mutable_ping();
  for (const Stream& stream : Streams()) stream->Send(ping.SerializeAsString());
}
void StandInPresence::CutStreams(server::RpcStatus status) {
  for (const Stream& stream : Streams()) stream->End(status);
}
