#include "server/storage/StoragePostAuthBootstrap.h"

#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/core/calls/NetworkFailure.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/StorageService.h"
#include "server/storage/sync/StorageRemoteFailures.h"

namespace server {
using base::FreeTask;
using base::SharedTask;
using Services = sdk::MorvikTevlaServices;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

std::shared_ptr<IStorageService> StoragePostAuthBootstrap::Api() { return Services::Get<IStorageService>(); }

void StoragePostAuthBootstrap::Attach(INakamaApiEvents& apiService, IStorageService& storageService,
                                      bool autoSyncOnAuth) {
  syncsOnAuth_ = autoSyncOnAuth;
  apiService.OnPostAuthentication().Add<&StoragePostAuthBootstrap::OnPostAuthenticationCompleted>(shared_from_this());
  if (!autoSyncOnAuth) AttachToStorage(storageService);
}

void StoragePostAuthBootstrap::AttachToStorage(IStorageService& storageService) {
  attachedTo_ = &storageService;
  onSynced_ = storageService.AddOnSynced([weak = weak_from_this()] {
    if (const auto self = weak.lock()) self->OnEnableAutoSync();
  });
}

void StoragePostAuthBootstrap::DetachFromAuthentication(INakamaApiEvents& apiService) {
  apiService.OnPostAuthentication().Remove<&StoragePostAuthBootstrap::OnPostAuthenticationCompleted>(this);
}

void StoragePostAuthBootstrap::DetachFromStorage(IStorageService& storageService) {
  if (attachedTo_ == &storageService) storageService.RemoveOnSynced(onSynced_.exchange(0));
}

void StoragePostAuthBootstrap::ReattachAfterClearingShutdown() {
  const auto storage = Services::TryGet<IStorageService>();
  if (syncsOnAuth_ || !storage) return;
  DetachFromStorage(*storage);
  AttachToStorage(*storage);
}

void StoragePostAuthBootstrap::OnEnableAutoSync() {
  syncsOnAuth_ = true;
  if (const auto storage = Services::TryGet<IStorageService>()) DetachFromStorage(*storage);
}

SharedTask<> StoragePostAuthBootstrap::OnPostAuthenticationCompleted(std::string, bool,
                                                                     base::CancellationToken session) {
  // The session may have been renewed by a call of the storage, which holds the lock.
  const auto outside = base::OutsideAllFlows();
  const std::shared_ptr<IStorageService> storage = Api();
  const IStorageService& bound = *storage;
  if (const auto ours = std::dynamic_pointer_cast<StorageService>(storage)) {
    co_await ours->InvalidatePreviousUserDataAsync(session);
  } else if (const std::type_info& type = typeid(bound); replacementWarned_.exchange(&type) != &type) {
    Log().Warn(
        "Post-auth purge barrier skipped: the bound IStorageService is not StorageService. A replacement "
        "implementation must wipe the previous account's local data before AuthComplete (see IStorageService).");
  }
  if (syncsOnAuth_) sdk::Forget(EnsureSyncedInBackgroundAsync(storage, session));
}

FreeTask<> StoragePostAuthBootstrap::EnsureSyncedInBackgroundAsync(std::shared_ptr<IStorageService> storage,
                                                                   base::CancellationToken session) {
  const auto syncing = co_await base::Settled(sdk::InvokeAsync([&] { return storage->EnsureSyncedAsync(session); }));
  const std::exception_ptr error = syncing.Failure();
  if (!error) co_return;
  if (base::As<base::Cancelled>(error)) {
    Log().Info("Post-auth storage sync was cancelled (account change, session teardown, or superseded attempt).");
  } else if (StorageRemoteFailures::WasReported(error)) {
    Log().Debug("Post-auth storage sync failed; the sync already reported it.");
  } else if (TransientNetworkFailure::IsOffline(error)) {
    Log().Info("Post-auth storage sync skipped: the device is offline. Storage stays unsynced until a later sync.");
  } else {
    Log().Exception(error,
                    "Post-auth storage sync failed. Storage stays unsynced; WaitUntilSyncedAsync callers were released "
                    "with SyncWaitResult.Failed and OnSyncFailed was raised.");
  }
}

}  // namespace server
