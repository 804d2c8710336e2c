/*
 * Synchronizes the storage in full until that has succeeded once; later runs join a
 * synchronization under way or ask for one if needed. RunAsync turns failures into false, so that
 * its caller can go on offline, and passes on a cancellation.
 */
#include "spare/server/CloudSaveSync.h"

#include "server/storage/sync/StorageRemoteFailures.h"

namespace server {
using base::CancellationToken;
using base::SharedTask;

SharedTask<bool> CloudSaveSync::RunAsync(CancellationToken token) {
  co_await gate_.Enter(token);
  // A shared_ptr made with a deleter calls it even for a null pointer, so the gate is left on each
  // way out, exceptions included.
  const std::shared_ptr<void> inside(nullptr, [this](void*) { gate_.Leave(); });
  const auto syncing = co_await base::Settled(SyncAsync(token));
  if (!syncing.Failure()) {
    if (syncing.Result()) isWarned_ = false;
    co_return syncing.Result();
  }
  if (token.IsCancelled()) std::rethrow_exception(syncing.Failure());
  if (!std::exchange(isWarned_, true)) {
    StorageRemoteFailures::WarnUnlessOffline(
        syncing.Failure(), "CloudSave: sync not completed, continuing offline: " + base::MessageOf(syncing.Failure()));
  }
  co_return false;
}

SharedTask<bool> CloudSaveSync::SyncAsync(CancellationToken token) {
  if (!hasSynced_) {
    co_await storage_->SynchronizeAsync(token);
    hasSynced_ = true;
    co_return true;
  }
  if (co_await WaitForRunningSyncAsync(token) || storage_->IsSynced()) co_return true;
  co_await storage_->EnsureSyncedAsync(token);
  co_return storage_->IsSynced();
}

SharedTask<bool> CloudSaveSync::WaitForRunningSyncAsync(CancellationToken token) {
  const base::CancellationSource patience({token});
  patience.CancelAfter(ResyncWaitMs);
  const auto waiting = co_await base::Settled(storage_->WaitUntilSyncedAsync(patience.Token()));
  // After this check, a cancelled wait can only mean that ResyncWaitMs ran out.
  token.ThrowIfCancelled();
  co_return !waiting.WasCancelled() && waiting.Result() == SyncWaitResult::Synced;
}

}  // namespace server
