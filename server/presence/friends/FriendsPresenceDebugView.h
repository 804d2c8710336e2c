#pragma once
#include "server/presence/friends/FriendsPresenceService.h"
#include "server/presence/stream/PresenceStreamSession.h"

namespace server {

// Shows testers how the friends' presence is received. Thread-safe.
class IFriendsPresenceDebugService {
 public:
  virtual ~IFriendsPresenceDebugService() = default;
  virtual FriendsPresenceService::Counts Counted() const = 0;
  virtual bool IsStreamConnected() const = 0;
  virtual bool IsBackgrounded() const = 0;  // the player is shown offline, since the game is in the background
  virtual void RequestReconnect() = 0;      // reconnects the stream, which then sends all friends again
};

class FriendsPresenceDebugView : public IFriendsPresenceDebugService {
 public:
  using Session = std::function<std::shared_ptr<PresenceStreamSession>()>;  // null without a stream
  FriendsPresenceDebugView(std::shared_ptr<FriendsPresenceService> friends, Session session,
                           std::function<bool()> backgrounded)
      : friends_(base::Given(std::move(friends), "friends")),
        session_(base::Given(std::move(session), "session")),
        backgrounded_(base::Given(std::move(backgrounded), "backgrounded")) {}

  FriendsPresenceService::Counts Counted() const override { return friends_->Counted(); }
  bool IsStreamConnected() const override {
    const auto session = session_();
    return session && session->IsConnected();
  }
  bool IsBackgrounded() const override { return backgrounded_(); }
  void RequestReconnect() override { friends_->RequestReconnect(); }

 private:
  const std::shared_ptr<FriendsPresenceService> friends_;
  const Session session_;
  const std::function<bool()> backgrounded_;
};

}  // namespace server
