/*
 * Replaces the current settings under mutex_ and tells subscribers what changed. The mutex also
 * covers the owner and the generation, so a publish checks both and swaps the settings in one
 * step. An update reaches subscribers in one of two ways: with a main thread SwapUnderLock posts
 * it, and without one it is raised inline after the lock is released. TryPublish does the inline
 * part itself, while ClaimFor and Reset leave it to their caller.
 */
#include "server/offers/remoteconfig/RemoteConfigSnapshotPublisher.h"

#include "base/Errors.h"
#include "server/offers/remoteconfig/RemoteConfigLogger.h"
#include "server/offers/remoteconfig/RemoteConfigMerge.h"

namespace server {

int RemoteConfigSnapshotPublisher::Generation() const {
  const std::lock_guard lock(mutex_);
  return generation_;
}

// Refuses stale work without touching the settings. If a load read generation 3 and a Reset has
// since made it 4, the load's publish returns empty. The first publish that names a user makes
// that user the owner if there was none.
std::optional<RemoteConfigUpdate> RemoteConfigSnapshotPublisher::TryPublish(int generation,
                                                                            const std::string& ownerUserId,
                                                                            const RemoteConfigCacheEntries& entries,
                                                                            RemoteConfigUpdateSource source) {
  RemoteConfigUpdate update;
  {
    const std::lock_guard lock(mutex_);
    if (generation != generation_) return {};
    if (!ownerUserId.empty() && !owner_.empty() && ownerUserId != owner_) return {};
    if (owner_.empty()) owner_ = ownerUserId;
    update = SwapUnderLock(entries, source);
  }
  // Runs after the lock is released: a handler that calls Generation or TryPublish would otherwise
  // lock the same non-recursive mutex twice.
  RaiseInlineWithoutContext(update);
  return update;
}

// An unowned snapshot is adopted as it is, and the generation stays, so work in progress can still
// publish. Only a different owner leads to a reset.
std::optional<RemoteConfigUpdate> RemoteConfigSnapshotPublisher::ClaimFor(const std::string& userId) {
  const std::lock_guard lock(mutex_);
  if (!owner_.empty() && owner_ != userId) return ResetUnderLock(userId);
  owner_ = userId;
  return {};
}

RemoteConfigUpdate RemoteConfigSnapshotPublisher::Reset() {
  const std::lock_guard lock(mutex_);
  return ResetUnderLock("");
}

// Needs mutex_ held. The new generation makes TryPublish refuse work that began before the reset,
// even if the same user becomes the owner again.
RemoteConfigUpdate RemoteConfigSnapshotPublisher::ResetUnderLock(const std::string& owner) {
  owner_ = owner;
  ++generation_;
  return SwapUnderLock({}, RemoteConfigUpdateSource::Cleared);
}

// Needs mutex_ held. Exchange returns the previous snapshot, which is compared with the new one to
// find the changed and removed keys. With a main thread the object must be owned by a shared_ptr,
// or shared_from_this throws; the posted task then keeps it alive.
RemoteConfigUpdate RemoteConfigSnapshotPublisher::SwapUnderLock(const RemoteConfigCacheEntries& entries,
                                                                RemoteConfigUpdateSource source) {
  const RemoteConfigSnapshot now = RemoteConfigMerge::ToSnapshot(entries);
  const RemoteConfigUpdate update = RemoteConfigMerge::Diff(source, configs_.Exchange(now), now);
  // Posted with the lock held, so that updates arrive in order.
  if (context_) base::MainThread::Post([self = shared_from_this(), update] { self->Raise(update); });
  return update;
}

// Does nothing with a main thread, since SwapUnderLock has already posted the update; raising it
// here too would deliver it twice.
void RemoteConfigSnapshotPublisher::RaiseInlineWithoutContext(const RemoteConfigUpdate& update) {
  if (!context_) Raise(update);
}

void RemoteConfigSnapshotPublisher::Raise(const RemoteConfigUpdate& update) {
  const auto report = [](const std::exception_ptr& error) {
    RemoteConfigLog().Warn("An OnConfigsUpdated handler threw: {}", base::Describe(error));
  };
  Updated.RaiseReporting(report, update);
}

}  // namespace server
