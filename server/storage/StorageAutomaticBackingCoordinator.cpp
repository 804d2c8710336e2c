#include "server/storage/StorageAutomaticBackingCoordinator.h"

#include "server/core/NakamaQuitWork.h"
#include "server/storage/CloudStorageLogger.h"

namespace server {

void StorageAutomaticBackingCoordinator::Start(const std::shared_ptr<sdk::OstraLifecycleService>& lifecycle) {
  lifecycle_ = lifecycle;
  // The end of the program may stop us while the same event is still being raised.
  const auto backUp = [weak = weak_from_this()] {
    if (const auto self = weak.lock()) self->BackUp();
  };
  pause_ = lifecycle->OnApplicationPauseEvent.Add([backUp](bool paused) {
    if (paused) backUp();
  });
  focus_ = lifecycle->OnApplicationFocusEvent.Add([backUp](bool hasFocus) {
    if (!hasFocus) backUp();
  });
  quit_ = lifecycle->OnApplicationQuitEvent.Add(backUp);
}

void StorageAutomaticBackingCoordinator::Stop() {
  storage_->RemoveOnSynced(retry_);
  const auto lifecycle = std::exchange(lifecycle_, nullptr);
  if (!lifecycle) return;
  lifecycle->OnApplicationPauseEvent.Remove(pause_);
  lifecycle->OnApplicationFocusEvent.Remove(focus_);
  lifecycle->OnApplicationQuitEvent.Remove(quit_);
}

void StorageAutomaticBackingCoordinator::BackUp() { NakamaQuitWork::Track(FlushAsync()); }

base::SharedTask<> StorageAutomaticBackingCoordinator::FlushAsync() {
  try {
    const FlushResult result = co_await storage_->FlushDirtyNow().Anywhere();
    if (result.Status == FlushStatus::Failed) RetryAfterNextSync();
  } catch (const StorageNotReadyException&) {  // after a sign-out: nothing is dirty
    CloudStorageLogger::Service().Info("Automatic backing skipped: storage is shut down and nobody is signed in.");
    RetryAfterNextSync();
  }
}

void StorageAutomaticBackingCoordinator::RetryAfterNextSync() {
  if (storage_->IsSynced()) return;
  storage_->RemoveOnSynced(retry_);
  retry_ = storage_->AddOnSynced([weak = weak_from_this()] {
    const auto self = weak.lock();
    if (!self) return;
    self->storage_->RemoveOnSynced(self->retry_);
    const auto outside = base::OutsideAllFlows();
    self->BackUp();
  });
}

}  // namespace server
