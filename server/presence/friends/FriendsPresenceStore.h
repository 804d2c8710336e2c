#pragma once
#include <mutex>

#include "server/presence/friends/IFriendsPresenceService.h"

namespace server {

// The friends' presence, and what each message changes in it. `generation` is the value of Generation() when the
// message's connection began. If Clear was called since, the message is ignored, and the result is empty. Thread-safe.
class FriendsPresenceStore {
 public:
  // ApplySnapshot gets all friends, ApplyDelta only those that have changed.
  std::optional<FriendPresenceChanges> ApplySnapshot(const FriendPresences& friends, int generation);
  std::optional<FriendPresenceChanges> ApplyDelta(const FriendPresences& friends, int generation);
  FriendPresenceChanges Clear();

  FriendPresences Current() const;
  bool IsLive() const;
  void MarkStale();  // not live until the next snapshot
  int Generation() const;
  bool IsStale(int generation) const { return generation != Generation(); }

 private:
  FriendPresenceChanges Publish(FriendPresences next);
  mutable std::mutex mutex_;
  FriendPresences current_;
  bool isLive_ = false;
  int generation_ = 0;
};

}  // namespace server
