#include "server/storage/StorageModule.h"

#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/ConnectivityService.h"
#include "server/core/NetworkFailure.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/GrpcSyncedStorageClient.h"
#include "server/storage/StorageAutomaticBackingCoordinator.h"
#include "server/storage/StorageSignals.h"
#include "server/storage/sync/StorageRemoteFailures.h"

namespace server {
using base::SharedTask;
using Services = sdk::MorvikTevlaServices;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

namespace {
// Everything that the module has while it runs. Events hold it weakly.
class Running : public std::enable_shared_from_this<Running> {
 public:
  Running(std::shared_ptr<StorageService> storage, bool syncsOnAuth)
      : storage_(std::move(storage)), syncsOnAuth_(syncsOnAuth) {}

  void Listen(INakamaApiEvents& events) {
    SyncOnceSynced();
    events.OnPostAuthentication().Add<&Running::OnPostAuthentication>(shared_from_this());
    events.OnLogout().Add<&Running::OnLogout>(shared_from_this());
    events.OnClearLocalData().Add<&Running::OnClearLocalData>(shared_from_this());
  }
  void BackUp(const std::shared_ptr<sdk::OstraLifecycleService>& lifecycle) {
    backing_ = std::make_shared<StorageAutomaticBackingCoordinator>(storage_);
    backing_->Start(lifecycle);
  }
  void StopBackingUp() {
    if (!backing_) return;
    backing_->BackUp();
    backing_->Stop();
  }

  // The sign-in waits until nothing of another account is left.
  SharedTask<> OnPostAuthentication(std::string, bool, base::CancellationToken session) {
    const auto outside = base::OutsideAllFlows();  // the session may have been renewed by a call of the storage itself
    co_await storage_->InvalidatePreviousUserDataAsync(session);
    if (syncsOnAuth_) sdk::Forget(SyncAsync(session));
  }

  SharedTask<> OnLogout() {
    const auto outside = base::OutsideAllFlows();
    StorageClearedSignal::Cleared().Raise(StorageClearReason::LogoutStarted);
    co_await ClearAsync("logout").Anywhere();
    SyncOnceSynced();
    StorageClearedSignal::Cleared().Raise(StorageClearReason::LogoutEnded);
  }

  SharedTask<> OnClearLocalData() {
    const auto outside = base::OutsideAllFlows();
    co_await ClearAsync("a local data reset").Anywhere();
    SyncOnceSynced();
    if (storage_->HasUser()) co_await SyncAsync({}).Anywhere();
    StorageClearedSignal::Cleared().Raise(StorageClearReason::LocalDataReset);
  }

 private:
  // Whoever asks for the first synchronization wants those after the next sign-ins too.
  void SyncOnceSynced() {
    storage_->AddOnSynced([weak = weak_from_this()] {
      if (const auto self = weak.lock()) self->syncsOnAuth_ = true;
    });
  }

  SharedTask<> SyncAsync(base::CancellationToken session) {
    const SharedTask<> syncing = storage_->EnsureSyncedAsync(session);
    co_await base::Settled(syncing).Anywhere();
    const std::exception_ptr error = syncing.Failure();
    if (!error || StorageRemoteFailures::WasReported(error)) co_return;
    if (MustPass(error)) {
      Log().Info("Post-auth storage sync was cancelled (account change, session teardown, or superseded attempt).");
    } else if (TransientNetworkFailure::IsOffline(error)) {
      Log().Info("Post-auth storage sync skipped: the device is offline. Storage stays unsynced until a later sync.");
    } else {
      Log().Exception(error, "Post-auth storage sync failed. Storage stays unsynced.");
    }
  }

  SharedTask<> ClearAsync(std::string reason) {
    const SharedTask<> clearing = storage_->ShutdownAsync(true);
    co_await base::Settled(clearing).Anywhere();
    if (clearing.Failure()) Log().Exception(clearing.Failure(), "ShutdownAsync failed during " + reason);
  }

  const std::shared_ptr<StorageService> storage_;
  std::atomic<bool> syncsOnAuth_;
  std::shared_ptr<StorageAutomaticBackingCoordinator> backing_;
};
std::shared_ptr<Running> running;  // main thread

void WarnOnShortRpcDeadline(const char* name, int milliseconds) {
  if (milliseconds < 1 || milliseconds >= 5000) return;
  Log().Warn("Storage {} is {} ms: most calls will fail before the server answers. Use 0 to turn the deadline off.",
             name, milliseconds);
}
}  // namespace

void StorageModule::Initialize() {
  const auto settings = sdk::SettingsAsset::Load<CloudStorageSettingsAsset>();
  SettingsLoadGuard::ThrowIfNull(settings.get(), "Morvik > Nakama > Storage", "CloudStorageSettings");
  WarnOnShortRpcDeadline("ShortRpcDeadlineMs", settings->shortRpcDeadlineMs);
  WarnOnShortRpcDeadline("LongRpcDeadlineMs", settings->longRpcDeadlineMs);
  WarnOnShortRpcDeadline("SyncRpcDeadlineMs", settings->syncRpcDeadlineMs);
  auto types = Services::TryGet<StorageTypeRegistry>();
  if (!types) types = std::make_shared<StorageTypeRegistry>(std::vector<StorageObjectDefinition>());
  const auto api = Services::Get<INakamaApiService>();
  const auto client = std::make_shared<GrpcSyncedStorageClient>(
      settings->shortRpcDeadlineMs, settings->longRpcDeadlineMs, settings->syncRpcDeadlineMs);
  Services::Get<INakamaServer>()->RegisterClient<ISyncedStorageClient>(client);
  const auto trackers = std::make_shared<StorageTrackerRegistry>();
  trackers->Register(std::make_shared<StorageKelEventTracker>());
  Services::Add<IStorageTrackerRegistry>(trackers);
  const auto storage = StorageService::Create({.settings = *settings,
                                               .types = types,
                                               .files = Services::Get<sdk::CompressedFileSystem>(),
                                               .api = api,
                                               .identity = Services::Get<IIdentityService>(),
                                               .client = client,
                                               .connectivity = Services::TryGet<sdk::IConnectivityService>(),
                                               .trackers = trackers});
  Services::Add<IStorageService>(storage);
  Services::Add<IUnsyncedChangesSource>(storage);
  running = std::make_shared<Running>(storage, settings->autoSyncOnAuth);
  running->Listen(*api);
  if (settings->enableAutomaticBacking) running->BackUp(Services::Get<sdk::OstraLifecycleService>());
}

void StorageModule::BeginShutdown() {
  if (running) running->StopBackingUp();
}

SharedTask<> StorageModule::Shutdown() {
  running = nullptr;
  if (const auto storage = TryGetApi()) {
    constexpr std::int64_t uploadMs = 2000;
    const base::CancellationSource patience;
    patience.CancelAfter(uploadMs);
    co_await base::Settled(storage->FlushDirty(patience.Token())).Anywhere();
    const SharedTask<> closing = storage->ShutdownAsync();
    co_await base::Settled(closing).Anywhere();
    if (closing.Failure()) Log().Exception(closing.Failure(), "Shutdown failed during StorageModule.Shutdown");
  }
  RemoveIfRegistered<IUnsyncedChangesSource>();
  RemoveIfRegistered<IStorageService>();
  RemoveIfRegistered<IStorageTrackerRegistry>();
  if (const auto server = Services::TryGet<INakamaServer>()) server->UnregisterClient<ISyncedStorageClient>();
}

}  // namespace server
