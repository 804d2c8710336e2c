/*
 * Keeps the last known presence of the friends and works out what each message changes. New states
 * go through Publish, which swaps the map and compares old with new; MarkStale only clears the
 * live flag and keeps the friends.
 */
#include "server/presence/friends/FriendsPresenceStore.h"

namespace server {
using Changes = FriendPresenceChanges;

// Whether a friend looks the same. The time of the last activity is not visible.
static bool SameVisibleState(const PlayerPresence& left, const PlayerPresence& right) { return left == right; }

// The merged map serves for its keys. With a and b before, and b and c after, a is reported as
// gone, b only if it differs, and c as new.
static Changes Compare(const FriendPresences& before, const FriendPresences& after) {
  FriendPresences all = before;
  all.insert(after.begin(), after.end());
  Changes changes;
  for (const auto& [userId, presence] : all) {
    const auto old = before.find(userId), now = after.find(userId);
    if (old == before.end()) {
      changes.push_back({userId, {}, now->second});
    } else if (now == after.end()) {
      changes.push_back({userId, old->second, {}});
    } else if (!SameVisibleState(old->second, now->second)) {
      changes.push_back({userId, old->second, now->second});
    }
  }
  return changes;
}

std::optional<Changes> FriendsPresenceStore::ApplySnapshot(const FriendPresences& friends, int generation) {
  const std::lock_guard lock(mutex_);
  if (generation != generation_) return std::nullopt;
  isLive_ = true;
  return Publish(friends);
}

std::optional<Changes> FriendsPresenceStore::ApplyDelta(const FriendPresences& friends, int generation) {
  const std::lock_guard lock(mutex_);
  if (generation != generation_) return std::nullopt;
  FriendPresences next = friends;
  // insert keeps entries that are already there, so the delta wins: b=2 applied to a=1, b=1 gives
  // a=1, b=2. A delta can therefore remove nobody.
  next.insert(current_.begin(), current_.end());
  return Publish(std::move(next));
}

Changes FriendsPresenceStore::Clear() {
  const std::lock_guard lock(mutex_);
  isLive_ = false;
  // Messages of connections that began earlier now fail the generation check.
  ++generation_;
  return Publish({});
}

// Needs mutex_ held by the caller.
Changes FriendsPresenceStore::Publish(FriendPresences next) {
  const FriendPresences before = std::exchange(current_, std::move(next));
  return Compare(before, current_);
}

FriendPresences FriendsPresenceStore::Current() const {
  const std::lock_guard lock(mutex_);
  return current_;
}
bool FriendsPresenceStore::IsLive() const {
  const std::lock_guard lock(mutex_);
  return isLive_;
}
void FriendsPresenceStore::MarkStale() {
  const std::lock_guard lock(mutex_);
  isLive_ = false;
}
int FriendsPresenceStore::Generation() const {
  const std::lock_guard lock(mutex_);
  return generation_;
}

}  // namespace server
