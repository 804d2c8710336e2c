#pragma once
#include "sdk/core/OstraLifecycleService.h"
#include "server/presence/stream/PresenceStreamSession.h"

namespace server {

// Shows the player offline while the game is in the background, and when it ends. Main thread only, except where
// stated.
class PresenceBackgroundReporter : public std::enable_shared_from_this<PresenceBackgroundReporter> {
 public:
  // Callbacks into the presence service.
  using IsAuthenticated = std::function<bool()>;
  using Stream = std::function<std::shared_ptr<PresenceStreamSession>()>;  // null without a stream
  using SendUnary = std::function<base::AnySharedTask()>;                  // sends the snapshot that is current then

  PresenceBackgroundReporter(std::shared_ptr<sdk::OstraLifecycleService> lifecycle, IsAuthenticated isAuthenticated,
                             Stream stream, SendUnary sendUnary);
  ~PresenceBackgroundReporter() { Dispose(); }
  PresenceBackgroundReporter(const PresenceBackgroundReporter&) = delete;
  PresenceBackgroundReporter& operator=(const PresenceBackgroundReporter&) = delete;
  void Start();
  void Dispose();  // unsubscribes from the phone's events

  static const PresenceSnapshot& OfflineSnapshot();
  bool IsBackgrounded() const { return backgrounded_; }  // thread-safe
  void OnLogin() { backgrounded_ = lifecycle_->PauseState(); }
  void OnPause(bool paused) { paused ? Enter() : Leave(); }
  void Enter();
  void Leave();
  base::AnySharedTask Farewell() const { return farewell_; }  // the latest report that the player is offline, or null

 private:
  std::shared_ptr<PresenceStreamSession> ConnectedStream() const;
  const std::shared_ptr<sdk::OstraLifecycleService> lifecycle_;
  const IsAuthenticated isAuthenticated_;
  const Stream stream_;
  const SendUnary sendUnary_;
  std::atomic<bool> backgrounded_ = false;
  bool isDisposed_ = false;
  base::AnySharedTask farewell_;
  base::Subscription pause_, quit_;
};

}  // namespace server
