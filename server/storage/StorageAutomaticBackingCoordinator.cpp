#include "server/storage/StorageAutomaticBackingCoordinator.h"

#include "base/Errors.h"
#include "server/core/NakamaQuitWork.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/IAutomaticFlushNotifier.h"

namespace server {

StorageAutomaticBackingCoordinator::StorageAutomaticBackingCoordinator(
    std::shared_ptr<IStorageService> storageService, const CloudStorageSettingsAsset& settings,
    std::shared_ptr<sdk::OstraLifecycleService> lifecycleService, std::function<bool()> isSignedIn)
    : storageService_(base::Given(std::move(storageService), "storageService")),
      settings_(settings),
      lifecycleService_(base::Given(std::move(lifecycleService), "lifecycleService")),
      isSignedIn_(base::Given(std::move(isSignedIn), "isSignedIn")) {}

void StorageAutomaticBackingCoordinator::Start() {
  if (isDisposed_) return;
  // Weak, since the end of the program may destroy this object while the event is being raised.
  const auto flush = [weak = weak_from_this()] {
    if (const auto self = weak.lock()) self->TriggerFlushDirty();
  };
  pause_ = lifecycleService_->OnApplicationPauseEvent.Add([flush](bool paused) {
    if (paused) flush();
  });
  focus_ = lifecycleService_->OnApplicationFocusEvent.Add([flush](bool hasFocus) {
    if (!hasFocus) flush();
  });
  quit_ = lifecycleService_->OnApplicationQuitEvent.Add(flush);
}

void StorageAutomaticBackingCoordinator::Stop() {
  storageService_->RemoveOnSynced(retry_.exchange(0));
  if (!lifecycleService_) return;
  lifecycleService_->OnApplicationPauseEvent.Remove(pause_);
  lifecycleService_->OnApplicationFocusEvent.Remove(focus_);
  lifecycleService_->OnApplicationQuitEvent.Remove(quit_);
}

void StorageAutomaticBackingCoordinator::Dispose() {
  if (isDisposed_.exchange(true)) return;
  Stop();
  lifecycleService_ = nullptr;  // the other members are needed by a flush that may still run
}

bool StorageAutomaticBackingCoordinator::CanFlush() const {
  return !isDisposed_ && settings_.enableAutomaticBacking && settings_.enableObjectCache;
}

void StorageAutomaticBackingCoordinator::TriggerFlushDirty() {
  if (!CanFlush()) return;
  if (const auto notifier = std::dynamic_pointer_cast<IAutomaticFlushNotifier>(storageService_)) {
    notifier->RaiseBeforeAutomaticFlush();
  }
  NakamaQuitWork::Track(FlushDirtyAsync());
}

base::FreeTask<> StorageAutomaticBackingCoordinator::FlushDirtyAsync() {
  sdk::LogCategory& log = CloudStorageLogger::Service();
  bool hasFailed = true;
  try {
    const FlushResult result = co_await storageService_->FlushDirtyNow();
    hasFailed = result.Status == FlushStatus::Failed;
  } catch (...) {
    const std::exception_ptr error = std::current_exception();
    const auto* notReady = base::As<StorageNotReadyException>(error);
    if (notReady && notReady->Reason == StorageNotReadyReason::ShutDown && !isSignedIn_()) {
      log.Info("Automatic backing skipped: storage is shut down and nobody is signed in.");
    } else {
      log.Exception(error, "Automatic backing FlushDirty failed (non-fatal).");
    }
  }
  if (hasFailed) RetryAfterNextSync();
}

void StorageAutomaticBackingCoordinator::RetryAfterNextSync() {
  if (isDisposed_ || storageService_->IsSynced()) return;
  const std::uint64_t added = storageService_->AddOnSynced([weak = weak_from_this()] {
    if (const auto self = weak.lock()) self->RetryAfterSync();
  });
  // Keeps only one subscription, even if two flushes fail at the same time. If the storage is synchronized by now, the
  // new subscriber was called already.
  storageService_->RemoveOnSynced(storageService_->IsSynced() ? added : retry_.exchange(added));
}

void StorageAutomaticBackingCoordinator::RetryAfterSync() {
  storageService_->RemoveOnSynced(retry_.exchange(0));
  if (!CanFlush()) return;
  const auto outside = base::OutsideAllFlows();
  NakamaQuitWork::Track(FlushDirtyAsync());
}

}  // namespace server
