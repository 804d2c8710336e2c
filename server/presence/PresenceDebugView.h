/*
 * Gathers the state of presence for display. Transport, sends and acknowledgements are pushed into
 * the view, while the ping hint, the connection and the bridging are asked from callbacks at the
 * moment of the question. The pushed values lie behind an atomic or a mutex, so writers and
 * readers may be on different threads. Just the latest send is kept, without a history.
 */
#pragma once
#include <functional>
#include <mutex>
#include <optional>

#include "server/presence/stream/PresenceStreamSession.h"

namespace server {

// Shows testers how the player's presence is reported. Thread-safe.
class IPresenceDebugService {
 public:
  struct SendRecord {
    PresenceSnapshot Snapshot;
    std::optional<PresenceInstallationMutexStatus> MutexStatus = {};  // empty before the server has answered
  };
  virtual ~IPresenceDebugService() = default;
  virtual bool AutoPresenceEnabled() const = 0;
  virtual PresenceMode ConfiguredMode() const = 0;
  virtual PresenceTransport Transport() const = 0;  // in use
  virtual std::optional<SendRecord> LastSend() const = 0;
  virtual std::int64_t NextPingHintSeconds() const = 0;
  virtual bool IsStreamConnected() const = 0;
  virtual bool IsBridging() const = 0;  // the heartbeat replaces the stream
};

class PresenceDebugView : public IPresenceDebugService {
 public:
  // Callbacks into the presence service.
  struct Sources {
    // The getters call these three without a check, and an empty std::function throws when called,
    // so all of them must be set.
    std::function<std::int64_t()> nextPingHintSeconds;
    std::function<std::shared_ptr<PresenceStreamSession>()> session;  // null without a stream
    std::function<bool()> heartbeatBridging;
  };
  PresenceDebugView(bool autoPresenceEnabled, PresenceMode configuredMode, Sources sources)
      : autoPresenceEnabled_(autoPresenceEnabled), configuredMode_(configuredMode), sources_(std::move(sources)) {}

  void SetTransport(PresenceTransport transport) { transport_ = transport; }
  // Replaces the last record by one without a mutex status, so the answer to an earlier send is no
  // longer shown.
  void RecordSent(PresenceSnapshot snapshot) { Record({std::move(snapshot)}); }
  void RecordAcked(PresenceSnapshot snapshot, PresenceInstallationMutexStatus status) {
    Record({std::move(snapshot), status});
  }

  bool AutoPresenceEnabled() const override { return autoPresenceEnabled_; }
  PresenceMode ConfiguredMode() const override { return configuredMode_; }
  PresenceTransport Transport() const override { return transport_; }
  // Returns a copy made under the lock, which stays unchanged when the next record arrives. Empty
  // before the first record.
  std::optional<SendRecord> LastSend() const override {
    const std::lock_guard lock(mutex_);
    return lastSend_;
  }
  std::int64_t NextPingHintSeconds() const override { return sources_.nextPingHintSeconds(); }
  bool IsStreamConnected() const override {
    const auto session = sources_.session();
    return session && session->IsConnected();
  }
  bool IsBridging() const override { return sources_.heartbeatBridging(); }

 private:
  void Record(SendRecord record) {
    const std::lock_guard lock(mutex_);
    // Snapshot and status change together under the lock, so a reader can't see the status of one
    // send beside the snapshot of another.
    lastSend_ = std::move(record);
  }
  const bool autoPresenceEnabled_;
  const PresenceMode configuredMode_;
  const Sources sources_;
  std::atomic<PresenceTransport> transport_ = PresenceTransport::None;
  mutable std::mutex mutex_;
  std::optional<SendRecord> lastSend_;
};

}  // namespace server
