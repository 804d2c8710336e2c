/*
 * Keeps the friends' presences under a mutex and tells listeners what has changed. OnMessage and
 * Reset each build the next full map and give it to Replace with the lock still held. Replace
 * compares, stores, unlocks and then raises the event.
 */
#include "server/presence/FriendsPresenceService.h"

#include "base/MainThread.h"

namespace server {
using Changes = std::vector<FriendPresenceChange>;

// The union takes its values from the older map, so only its keys are used. The cast leaves out
// what FriendPresence adds to PlayerPresence: a friend whose last activity alone has moved is no
// change.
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
    } else if (static_cast<const PlayerPresence&>(old->second) != now->second) {
      changes.push_back({userId, old->second, now->second});
    }
  }
  return changes;
}

FriendPresences FriendsPresenceService::Friends() const {
  const std::lock_guard lock(mutex_);
  return friends_;
}
bool FriendsPresenceService::IsLive() const {
  const std::lock_guard lock(mutex_);
  return isLive_;
}
int FriendsPresenceService::Generation() const {
  const std::lock_guard lock(mutex_);
  return generation_;
}
void FriendsPresenceService::MarkStale() {
  const std::lock_guard lock(mutex_);
  isLive_ = false;
}

void FriendsPresenceService::OnMessage(const PresenceStreamMessage& message, int generation) {
  const bool isWhole = message.kind == PresenceStreamMessage::Kind::Snapshot;
  std::unique_lock lock(mutex_);
  if (generation != generation_) return;
  // A snapshot starts from nothing, so friends it lacks disappear. Anything else is merged into
  // the present list and cannot remove a friend.
  FriendPresences next = isWhole ? FriendPresences() : friends_;
  for (const auto& [userId, presence] : message.friends) next[userId] = presence;
  // A delta alone does not make a stale list live again; that takes a snapshot.
  isLive_ = isLive_ || isWhole;
  Replace(std::move(next), std::move(lock));
}

void FriendsPresenceService::Reset() {
  std::unique_lock lock(mutex_);
  isLive_ = false;
  // If the number was 4, messages of the old connection still carry 4 and are dropped by OnMessage
  // once this is 5.
  ++generation_;
  Replace({}, std::move(lock));
}

void FriendsPresenceService::Replace(FriendPresences next, std::unique_lock<std::mutex> lock) {
  const Changes changes = Compare(friends_, next);
  friends_ = std::move(next);
  // Listeners may call Friends or IsLive, which lock the same mutex, so it must be free before the
  // event is raised.
  lock.unlock();
  if (changes.empty()) return;
  // The posted call may run after the service is gone, so it holds only a weak pointer.
  const auto tell = [weak = weak_from_this(), changes] {
    if (const auto self = weak.lock()) self->FriendsPresenceChanged.Raise(changes);
  };
  base::MainThread::IsCurrent() ? tell() : base::MainThread::Post(tell);
}

}  // namespace server
