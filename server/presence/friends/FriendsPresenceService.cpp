/*
 * Applies the stream's messages to the store, counts them and raises the resulting changes as an
 * event. OnSnapshot, OnDelta and Reset hand their held lock on to Raise, so the changes are told
 * in the order in which the store took them.
 */
#include "server/presence/friends/FriendsPresenceService.h"

#include "base/Errors.h"
#include "base/Text.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using Changes = FriendPresenceChanges;

FriendsPresenceService::FriendsPresenceService(std::shared_ptr<FriendsPresenceStore> store,
                                               std::function<void()> requestReconnect,
                                               std::function<base::Date()> utcNow)
    : store_(base::Given(std::move(store), "store")),
      requestReconnect_(std::move(requestReconnect)),
      utcNow_(utcNow ? std::move(utcNow) : &base::Date::UtcNow) {}

void FriendsPresenceService::OnSnapshot(const FriendPresences& friends, int generation) {
  Lock lock(mutex_);
  std::optional<Changes> changes = store_->ApplySnapshot(friends, generation);
  // Empty means that the message belongs to an outdated connection, and it is not counted. A list
  // without changes is counted but raises nothing.
  if (!changes) return;
  ++counts_.snapshots;
  Note(base::Format("Snapshot ({} friends)", friends.size()));
  Raise(std::move(*changes), std::move(lock));
}

void FriendsPresenceService::OnDelta(const FriendPresences& friends, int generation) {
  Lock lock(mutex_);
  std::optional<Changes> changes = store_->ApplyDelta(friends, generation);
  if (!changes) return;
  ++counts_.deltas;
  Note(base::Format("Delta ({} friends)", friends.size()));
  Raise(std::move(*changes), std::move(lock));
}

void FriendsPresenceService::Reset() {
  Lock lock(mutex_);
  Raise(store_->Clear(), std::move(lock));
}

void FriendsPresenceService::Note(std::string description) {
  counts_.lastMessage = {std::move(description), utcNow_()};
}

// Raises the event at once if this is the main thread and no earlier changes are still to be raised. Otherwise posts it
// to the main thread.
void FriendsPresenceService::Raise(Changes changes, Lock lock) {
  if (changes.empty()) return;
  counts_.lastChange = utcNow_();
  // With a delta from another thread still posted, untold_ is 1, and a snapshot on the main thread
  // is posted behind it instead of overtaking it.
  const bool isNext = untold_++ == 0;
  if (hasMainThread_ && !(isNext && base::MainThread::IsCurrent())) {
    return base::MainThread::Post([weak = weak_from_this(), changes = std::move(changes)] {
      if (const auto self = weak.lock()) self->Invoke(changes);
    });
  }
  // Handlers run without the lock, as Invoke and Counted take it themselves and the mutex is not
  // recursive.
  lock.unlock();
  Invoke(changes);
}

void FriendsPresenceService::Invoke(const Changes& changes) {
  const auto report = [this](const std::exception_ptr& error) {
    NakamaLogger::Presence().Warn("A friends presence handler threw: {}", base::Describe(error));
    const Lock lock(mutex_);
    ++counts_.handlerFailures;
  };
  changed_.RaiseReporting(report, changes);
  const Lock lock(mutex_);
  // Counted down after the handlers, so that, given a main thread, changes made by one of them are
  // posted rather than raised inside it.
  --untold_;
}

void FriendsPresenceService::RequestReconnect() const {
  if (requestReconnect_) requestReconnect_();
}

FriendsPresenceService::Counts FriendsPresenceService::Counted() const {
  const Lock lock(mutex_);
  return counts_;
}

}  // namespace server
