#pragma once
#include <functional>

#include "base/MainThread.h"
#include "base/Time.h"
#include "server/presence/friends/FriendsPresenceStore.h"

namespace server {

// Tells the game which friends' presence has changed. The presence service passes on the stream's messages.
// Thread-safe.
class FriendsPresenceService : public IFriendsPresenceService,
                               public std::enable_shared_from_this<FriendsPresenceService> {
 public:
  struct MessageRecord {
    std::string Description;  // "Delta (2 friends)"
    base::Date AtUtc;
  };
  // Counts since the start, for testers.
  struct Counts {
    int snapshots = 0, deltas = 0, handlerFailures = 0;
    std::optional<MessageRecord> lastMessage = {};
    std::optional<base::Date> lastChange = {};
  };
  // Create it on the main thread, on which FriendsPresenceChanged is then raised. `requestReconnect` asks the stream
  // for a new connection.
  explicit FriendsPresenceService(std::shared_ptr<FriendsPresenceStore> store,
                                  std::function<void()> requestReconnect = nullptr,
                                  std::function<base::Date()> utcNow = nullptr);  // null: the device's clock

  FriendPresences Friends() const override { return store_->Current(); }
  bool IsLive() const override { return store_->IsLive(); }
  base::SharedEvent<void(const FriendPresenceChanges&)>& FriendsPresenceChanged() override { return changed_; }

  int Generation() const { return store_->Generation(); }
  void OnSnapshot(const FriendPresences& friends, int generation);
  void OnDelta(const FriendPresences& friends, int generation);
  void OnStreamDown() { store_->MarkStale(); }
  void Reset();  // call when the player has changed or signed out
  void RequestReconnect() const;
  Counts Counted() const;

 private:
  using Lock = std::unique_lock<std::mutex>;
  void Note(std::string description);
  void Raise(FriendPresenceChanges changes, Lock lock);
  void Invoke(const FriendPresenceChanges& changes);

  const std::shared_ptr<FriendsPresenceStore> store_;
  const std::function<void()> requestReconnect_;
  const std::function<base::Date()> utcNow_;
  const bool hasMainThread_ = base::MainThread::Current() != nullptr;
  base::SharedEvent<void(const FriendPresenceChanges&)> changed_{"FriendsPresenceChanged"};
  mutable std::mutex mutex_;  // held so that changes are raised in their order
  Counts counts_;
  int untold_ = 0;  // lists of changes that are still being raised
};

}  // namespace server
