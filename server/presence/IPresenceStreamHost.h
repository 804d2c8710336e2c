#pragma once
#include <memory>
#include <string>

#include "base/SharedTask.h"
#include "server/presence/PlayerPresence.h"

namespace server {

// What the stream needs from the presence service. Thread-safe.
class IPresenceStreamHost {
 public:
  virtual ~IPresenceStreamHost() = default;
  virtual bool IsReady() const = 0;  // whether calls can be made
  virtual PresenceSnapshot CurrentSnapshot() const = 0;
  virtual std::string InstallationId() const = 0;
  virtual double Now() const = 0;  // seconds; never goes back
  virtual base::FreeTask<> DelayAsync(double seconds, base::CancellationToken token) const = 0;

  // Called after a failed or lost connection, before the stream tries again. Not called for a planned reconnect.
  virtual base::FreeTask<> OnStreamDownAsync(base::CancellationToken token) = 0;
  virtual void OnStreamUp() = 0;  // called at the first message of each connection
  // The number of the present list of friends, which grows when another player signs in. Read it when a connection
  // begins, and pass it with each message of this connection. Messages with an earlier number are ignored.
  virtual int FriendsGeneration() const = 0;
  virtual void OnFriendsSnapshot(const FriendPresences& friends, int generation) = 0;
  virtual void OnFriendsDelta(const FriendPresences& friends, int generation) = 0;
  virtual void OnUpdateSent(const PresenceSnapshot& snapshot) = 0;
  virtual void OnUpdateAcked(const PresenceSnapshot& snapshot,  // null if no update was waiting for an answer
                             PresenceInstallationMutexStatus status) = 0;

  // Throws Cancelled if the host is gone.
  static std::shared_ptr<IPresenceStreamHost> Existing(const std::weak_ptr<IPresenceStreamHost>& host) {
    if (auto existing = host.lock()) return existing;
    throw base::Cancelled();
  }
};

}  // namespace server
