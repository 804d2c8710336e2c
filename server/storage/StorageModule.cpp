#include "server/storage/StorageModule.h"

#include "sdk/core/ConnectivityService.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/GrpcSyncedStorageClient.h"
#include "server/storage/StorageAutomaticBackingCoordinator.h"
#include "server/storage/StorageLocalDataReset.h"
#include "server/storage/StoragePostAuthBootstrap.h"
#include "server/storage/StorageService.h"
#include "server/storage/StorageSignals.h"

namespace server {
using base::FreeTask;
using Services = sdk::MorvikTevlaServices;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

namespace {
// The module's state while it runs. Events refer to it weakly.
class Running : public std::enable_shared_from_this<Running> {
 public:
  Running(std::shared_ptr<StorageService> storage, std::shared_ptr<INakamaApiService> api)
      : storage_(std::move(storage)), api_(std::move(api)) {}

  void Start(const CloudStorageSettingsAsset& settings) {
    api_->OnLogout().Add<&Running::OnLogout>(shared_from_this());
    api_->OnClearLocalData().Add<&Running::OnClearLocalDataRequested>(shared_from_this());
    postAuth_->Attach(*api_, *storage_, settings.autoSyncOnAuth);
    if (!settings.enableAutomaticBacking) return;
    backing_ = std::make_shared<StorageAutomaticBackingCoordinator>(
        storage_, settings, Services::Get<sdk::OstraLifecycleService>(),
        [api = api_] { return api->IsUserAuthenticated(); });
    backing_->Start();
  }
  bool IsBackingUp() const { return backing_ != nullptr; }  // depends on the settings
  void StopBackingUp() {
    if (!backing_) return;
    backing_->TriggerFlushDirty();
    backing_->Dispose();
  }
  void Stop() {
    if (backing_) backing_->Dispose();
    postAuth_->DetachFromAuthentication(*api_);
    postAuth_->DetachFromStorage(*storage_);
    api_->OnLogout().Remove<&Running::OnLogout>(this);
    api_->OnClearLocalData().Remove<&Running::OnClearLocalDataRequested>(this);
  }

 private:
  FreeTask<> OnLogout() {
    const auto outside = base::OutsideAllFlows();
    StorageClearedSignal::Cleared().Raise(StorageClearReason::LogoutStarted);
    const auto clearing = co_await base::Settled(ClearAsync());
    if (clearing.Failure()) Log().Exception(clearing.Failure(), "ShutdownAsync failed during logout");
    // Raises the event at the end, also if an exception follows.
    const std::shared_ptr<void> ended(
        nullptr, [](void*) { StorageClearedSignal::Cleared().Raise(StorageClearReason::LogoutEnded); });
    postAuth_->ReattachAfterClearingShutdown();
  }

  FreeTask<> OnClearLocalDataRequested() {
    const auto outside = base::OutsideAllFlows();
    co_await StorageLocalDataReset::ClearAndResyncAsync(
        ClearAsync, [postAuth = postAuth_] { postAuth->ReattachAfterClearingShutdown(); },
        [] { return StorageModule::Api()->SynchronizeAsync(); });
    StorageClearedSignal::Cleared().Raise(StorageClearReason::LocalDataReset);
  }

  // Uses the registered storage, which may be the game's own.
  static FreeTask<> ClearAsync() { co_await StorageModule::Api()->ShutdownAsync(true); }

  const std::shared_ptr<StorageService> storage_;
  const std::shared_ptr<INakamaApiService> api_;
  const std::shared_ptr<StoragePostAuthBootstrap> postAuth_ = std::make_shared<StoragePostAuthBootstrap>();
  std::shared_ptr<StorageAutomaticBackingCoordinator> backing_;
};
std::shared_ptr<Running> running;  // used only by the functions of StorageModule, which never overlap

void WarnOnShortRpcDeadline(const char* settingName, int valueMs) {
  if (valueMs < 1 || valueMs >= 5000) return;
  Log().Warn("Storage {} is {} ms: most calls will fail before the server answers. Use 0 to turn the deadline off.",
             settingName, valueMs);
}

// Replaces negative values, which would make every save fail.
void RaiseToZero(const char* settingName, int& value) {
  if (value >= 0) return;
  Log().Warn("Storage {} is {}, but must not be negative; 0 is used.", settingName, value);
  value = 0;
}

CloudStorageSettingsAsset LoadSettings() {
  const auto asset = sdk::SettingsAsset::Load<CloudStorageSettingsAsset>();
  SettingsLoadGuard::ThrowIfNull(asset, "Morvik > Nakama > Storage", "CloudStorageSettings");
  CloudStorageSettingsAsset settings = *asset;
  WarnOnShortRpcDeadline("ShortRpcDeadlineMs", settings.shortRpcDeadlineMs);
  WarnOnShortRpcDeadline("LongRpcDeadlineMs", settings.longRpcDeadlineMs);
  WarnOnShortRpcDeadline("SyncRpcDeadlineMs", settings.syncRpcDeadlineMs);
  RaiseToZero("MaxFlushRetries", settings.maxFlushRetries);
  RaiseToZero("MaxSyncRetries", settings.maxSyncRetries);
  return settings;
}

std::shared_ptr<IStorageTypeRegistry> FindTypes() {
  if (auto types = Services::TryGet<IStorageTypeRegistry>()) return types;
  Log().Error("No IStorageTypeRegistry is registered: nothing can be stored.");
  return std::make_shared<StorageTypeRegistry>(std::vector<StorageObjectDefinition>());
}

FreeTask<> CloseAsync(std::shared_ptr<IStorageService> storage, bool writesDirty) {
  constexpr std::int64_t uploadMs = 2000;
  const base::CancellationSource patience;
  patience.CancelAfter(uploadMs);
  if (writesDirty) co_await base::Settled(sdk::InvokeAsync([&] { return storage->FlushDirty(patience.Token()); }));
  const auto closing = co_await base::Settled(sdk::InvokeAsync([&] { return storage->ShutdownAsync(); }));
  storage->Dispose();
  closing.Result();
}
}  // namespace

void StorageModule::Initialize() {
  const CloudStorageSettingsAsset settings = LoadSettings();
  const auto client = std::make_shared<GrpcSyncedStorageClient>(settings.shortRpcDeadlineMs, settings.longRpcDeadlineMs,
                                                                settings.syncRpcDeadlineMs);
  Services::Get<INakamaServer>()->RegisterClient<ISyncedStorageClient>(client);
  const auto api = Services::Get<INakamaApiService>();
  const auto trackers = std::make_shared<StorageTrackerRegistry>();
  trackers->Register(std::make_shared<StorageKelEventTracker>());
  Services::Add<IStorageTrackerRegistry>(trackers);
  const auto storage = StorageService::Create({.settings = settings,
                                               .types = FindTypes(),
                                               .files = Services::Get<sdk::CompressedFileSystem>(),
                                               .api = api,
                                               .identity = Services::Get<sdk::IIdentityService>(),
                                               .client = client,
                                               .connectivity = Services::TryGet<sdk::IConnectivityService>(),
                                               .trackers = trackers});
  Services::Add<IStorageService>(storage);
  Services::Add<IUnsyncedChangesSource>(storage);
  running = std::make_shared<Running>(storage, api);
  running->Start(settings);
}

void StorageModule::BeginShutdown() {
  if (running) running->StopBackingUp();
}

FreeTask<> StorageModule::Shutdown() {
  const auto stopping = std::exchange(running, nullptr);
  if (stopping) stopping->Stop();
  if (const auto storage = TryGetApi()) {
    const auto closing = co_await base::Settled(CloseAsync(storage, stopping && stopping->IsBackingUp()));
    if (closing.Failure()) Log().Exception(closing.Failure(), "Shutdown/Dispose failed during StorageModule.Shutdown");
  }
  RemoveIfRegistered<IStorageService>();
  RemoveIfRegistered<IUnsyncedChangesSource>();
  RemoveIfRegistered<IStorageTrackerRegistry>();
  if (const auto server = Services::TryGet<INakamaServer>()) server->UnregisterClient<ISyncedStorageClient>();
}

}  // namespace server
