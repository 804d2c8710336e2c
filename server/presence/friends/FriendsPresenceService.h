#pragma once
#include <functional>

#include "base/MainThread.h"
#include "base/Time.h"
#include "server/presence/friends/FriendsPresenceStore.h"

namespace server {

// Tells the game what has changed in the store, for which the presence service brings it the messages. From any thread.
class FriendsPresenceService : public IFriendsPresenceService,
                               public std::enable_shared_from_this<FriendsPresenceService> {
 public:
  struct MessageRecord {
    std::string Description;  // "Delta (2 friends)"
    base::Date AtUtc;
  };
  // What has happened since the start, for testers.
  struct Counts {
    int snapshots = 0, deltas = 0, handlerFailures = 0;
    std::optional<MessageRecord> lastMessage = {};
    std::optional<base::Date> lastChange = {};
  };
  // Made on the thread on which the game is to hear of changes. The second asks the stream for a new connection.
  explicit FriendsPresenceService(std::shared_ptr<FriendsPresenceStore> store,
                                  std::function<void()> requestReconnect = nullptr,
                                  std::function<base::Date()> utcNow = nullptr);  // none: the device's clock

  FriendPresences Friends() const override { return store_->Current(); }
  bool IsLive() const override { return store_->IsLive(); }
  base::SharedEvent<void(const FriendPresenceChanges&)>& FriendsPresenceChanged() override { return changed_; }

  int Generation() const { return store_->Generation(); }
  void OnSnapshot(const FriendPresences& friends, int generation);
  void OnDelta(const FriendPresences& friends, int generation);
  void OnStreamDown() { store_->MarkStale(); }
  void Reset();  // another player, or nobody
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
  mutable std::mutex mutex_;  // changes are told in the order in which they were made
  Counts counts_;
  int untold_ = 0;  // lists of changes of which not all subscribers have heard
};

}  // namespace server
