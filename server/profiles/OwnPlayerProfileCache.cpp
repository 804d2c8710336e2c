/*
 * Compares the stored profile with the accepted owner at two moments: when the background read
 * ends and when AcceptOwner is called. Whichever comes later finds a mismatch and deletes the
 * profile. The lock is taken only after the read, so a slow disk does not block other callers.
 */
#include "server/profiles/OwnPlayerProfileCache.h"

#include "sdk/core/AsyncExtensions.h"

namespace server {

void OwnPlayerProfileCache::Load() {
  if (store_) sdk::Forget(LoadSnapshotAsync(0));
}

base::FreeTask<> OwnPlayerProfileCache::LoadSnapshotAsync(int generation) {
  const std::optional<PlayerData> profile = co_await store_->TryReadAsync();
  const std::lock_guard lock(mutex_);
  // Load passes generation 0. If DropPersisted runs during the read, it raises the generation to 1
  // and the late result is ignored.
  if (!profile || generation != persistedGeneration_ || isDisposed_) co_return;
  diskSnapshot_ = profile;
  if (IsAnothers(*profile)) DropPersistedSnapshot();
}

void OwnPlayerProfileCache::AcceptOwner(const std::string& userId) {
  const std::lock_guard lock(mutex_);
  acceptedOwnerId_ = userId;
  if (diskSnapshot_ && IsAnothers(*diskSnapshot_)) DropPersistedSnapshot();
}

void OwnPlayerProfileCache::DropPersisted() {
  const std::lock_guard lock(mutex_);
  acceptedOwnerId_.clear();
  ++persistedGeneration_;
  DropPersistedSnapshot();
}

void OwnPlayerProfileCache::DropPersistedSnapshot() {
  diskSnapshot_ = std::nullopt;
  if (store_) store_->Delete();
}

void OwnPlayerProfileCache::Dispose() {
  const std::lock_guard lock(mutex_);
  isDisposed_ = true;
}

}  // namespace server
