/*
 * Builds the settings service and connects it to sign-in, logout, data clearing, connectivity and
 * the server's refresh signals. Initialize registers the service, creates the listener and the
 * trigger, starts loading the cache and subscribes last. Events then reach the service through the
 * listener, which may start detached refreshes whose outcome goes to the log. Shutdown first cuts
 * these sources of new work, then removes the service and waits for its end.
 */
#include "server/offers/remoteconfig/RemoteConfigModule.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/PersistenceRoots.h"
#include "sdk/core/PlatformUtils.h"
#include "server/core/INakamaApiService.h"
#include "server/core/INakamaServer.h"
#include "server/core/NakamaModuleApi.h"
#include "server/core/calls/RefreshSignals.h"
#include "server/offers/remoteconfig/GrpcRemoteConfigClient.h"
#include "server/offers/remoteconfig/RemoteConfigLogger.h"
#include "server/offers/remoteconfig/RemoteConfigRefreshTrigger.h"
#include "server/offers/remoteconfig/RemoteConfigService.h"

namespace server {
RECORD_FIELDS(RemoteConfigSettingsAsset, enabled, autoRefreshOnAuth, refreshOnServerSignal, serverSignalMaxDelaySeconds,
              serverSignalMinIntervalSeconds, maxRefreshRetries, refreshRetryBaseDelayMs, refreshRetryMaxDelayMs)
using Services = sdk::MorvikTevlaServices;
using base::FreeTask;
using base::SharedTask;

namespace {
// Runs detached, so nobody else sees a failure: Settled turns an exception into a result that is
// logged here. The shared pointer is taken by value and keeps the service alive across the wait.
FreeTask<> LoadCachedInBackgroundAsync(std::shared_ptr<RemoteConfigService> service) {
  const auto loading = co_await base::Settled(service->LoadCachedAsync());
  if (!loading.HasSucceeded()) {
    RemoteConfigLog().Warn("Remote configs cache load failed: {}", base::Describe(loading.Failure()));
  } else if (loading.Result().IsSuccess()) {
    RemoteConfigLog().Info("Loaded {} cached remote config(s)", service->Configs()->size());
  }
}

// Takes its arguments by value, because the coroutine can outlive the event that started it. An
// exception and an error answer are different outcomes: the first is caught by Settled, the second
// arrives as a normal result.
FreeTask<> RefreshInBackgroundAsync(std::shared_ptr<RemoteConfigService> service, std::string who,
                                    base::CancellationToken token) {
  const auto refreshing = co_await base::Settled(service->RefreshAsync(std::move(token)));
  if (!refreshing.HasSucceeded()) {
    RemoteConfigLog().Warn("Remote config refresh failed: {}", base::Describe(refreshing.Failure()));
    co_return;
  }
  // RequestFailed passes without a message here because the service has already logged it.
  // NotReady is silent too.
  const auto answer = refreshing.Result();
  if (answer.IsSuccess()) {
    RemoteConfigLog().Info("Refresh for user {}: {} changed, {} removed", who, answer.Value().ChangedKeys.size(),
                           answer.Value().RemovedKeys.size());
  } else if (answer.GetError().GetCode() == RemoteConfigError::Cancelled) {
    RemoteConfigLog().Info("Refresh for user {} cancelled: the account changed or the module shut down.", who);
  }
}

// Notifies the service of changes of the account and the network.
struct RemoteConfigListener : std::enable_shared_from_this<RemoteConfigListener> {
  RemoteConfigListener(std::shared_ptr<RemoteConfigService> followed, bool refreshes)
      : service(std::move(followed)), autoRefreshOnAuth(refreshes) {}

  FreeTask<> OnPostAuthentication(std::string userId, bool, base::CancellationToken session) {
    // Awaited before the refresh, so that the data of a former account is dropped first. The
    // session token then lets the end of the session cancel the refresh.
    co_await service->HandleAuthenticatedAsync(userId);
    RefreshInBackground(userId, session);
  }
  // No refresh follows a logout. A clear, in contrast, is followed by one that fills the emptied
  // settings again.
  SharedTask<> OnLocalDataCleared() { return service->HandleLocalDataClearedAsync(); }
  FreeTask<> OnClearLocalData() {
    co_await service->HandleLocalDataClearedAsync();
    RefreshInBackground("current user");
  }
  void OnConnectivityChanged(sdk::NetworkState state) {
    const bool isBack = state == sdk::NetworkState::Connected;
    // A reconnect alone fetches nothing. The last refresh must have failed, so a brief loss of the
    // network after a successful refresh costs no request.
    if (isBack && service->LastRefreshFailed() && service->IsReady()) RefreshInBackground("current user (reconnected)");
  }
  void RefreshInBackground(std::string who, base::CancellationToken session = {}) const {
    // Despite its name, the setting also governs the refreshes after a clear and after a
    // reconnect. Refreshes from the server's signal do not pass through here and ignore it.
    if (autoRefreshOnAuth) sdk::Forget(RefreshInBackgroundAsync(service, std::move(who), std::move(session)));
  }

  const std::shared_ptr<RemoteConfigService> service;
  const bool autoRefreshOnAuth;
};

// Null while the module does not run. Used only by Initialize and Shutdown, which never overlap.
std::shared_ptr<RemoteConfigListener> listener;
std::shared_ptr<RemoteConfigRefreshTrigger> trigger;

void DisposeRefreshTrigger() {
  // The global is emptied before Dispose runs, so a second call finds null and does nothing.
  if (trigger) std::exchange(trigger, nullptr)->Dispose();
}

void CreateRefreshTrigger(const std::shared_ptr<RemoteConfigService>& service,
                          const std::shared_ptr<const RemoteConfigSettingsAsset>& settings) {
  DisposeRefreshTrigger();  // left over if the service was removed from the registry without a shutdown
  const auto signals = Services::TryGet<IRefreshSignalService>();
  // Without a trigger, refreshes still come from the listener's events.
  if (!settings->refreshOnServerSignal || !signals) return;
  // The token belongs to the trigger's current run, so a Reset or Dispose of the trigger also
  // cancels a refresh that is already under way.
  const auto refresh = [service](base::CancellationToken token) {
    return RefreshInBackgroundAsync(service, "current user (server signal)", std::move(token));
  };
  trigger = RemoteConfigRefreshTrigger::Create(signals, IRemoteConfigClient::RefreshScope, refresh, settings);
  // Both events carry a generation, which lets the trigger sort out late arrivals: after
  // AccountDataDropped with 5, a RefreshSucceeded with 4 is ignored.
  service->RefreshSucceeded.Add<&RemoteConfigRefreshTrigger::OnRefreshSucceeded>(trigger);
  service->AccountDataDropped.Add<&RemoteConfigRefreshTrigger::Reset>(trigger);
}

void Listen() {
  // A missing service costs only its own events: the module still runs, and the other
  // subscriptions are made.
  if (const auto api = Services::TryGet<INakamaApiService>()) {
    api->OnPostAuthentication().Add<&RemoteConfigListener::OnPostAuthentication>(listener);
    api->OnLogout().Add<&RemoteConfigListener::OnLocalDataCleared>(listener);
    api->OnClearLocalData().Add<&RemoteConfigListener::OnClearLocalData>(listener);
  } else {
    RemoteConfigLog().Warn(
        "INakamaApiService is not registered; remote configs will not follow account changes or refresh after "
        "authentication.");
  }
  if (const auto connectivity = Services::TryGet<sdk::IConnectivityService>()) {
    connectivity->OnConnectivityChanged.Add<&RemoteConfigListener::OnConnectivityChanged>(listener);
  } else {
    RemoteConfigLog().Info(
        "IConnectivityService is not registered; a failed refresh waits for the next authentication.");
  }
}

void StopListening() {
  // The services are looked up again, since either may have left the registry since Listen.
  if (const auto api = Services::TryGet<INakamaApiService>()) {
    api->OnPostAuthentication().Remove<&RemoteConfigListener::OnPostAuthentication>(listener.get());
    api->OnLogout().Remove<&RemoteConfigListener::OnLocalDataCleared>(listener.get());
    api->OnClearLocalData().Remove<&RemoteConfigListener::OnClearLocalData>(listener.get());
  }
  if (const auto connectivity = Services::TryGet<sdk::IConnectivityService>()) {
    connectivity->OnConnectivityChanged.Remove<&RemoteConfigListener::OnConnectivityChanged>(listener.get());
  }
  // Released last, because the removals above identify the subscriptions by this pointer.
  listener = nullptr;
}
}  // namespace

void RemoteConfigModule::Initialize() {
  const auto settings = StartModule<IRemoteConfigService, RemoteConfigSettingsAsset>(RemoteConfigLog(),
                                                                                     "Morvik > Nakama > Remote Config");
  // Without settings nothing below is created or registered.
  if (!settings) return;
  const auto server = Services::Get<INakamaServer>();
  // A null file system makes the store's constructor throw, which happens before the client and
  // the service are registered.
  const auto store = std::make_shared<RemoteConfigCacheStore>(Services::TryGet<sdk::CompressedFileSystem>(),
                                                              sdk::PersistenceRoots::Primary());
  const auto client = std::make_shared<GrpcRemoteConfigClient>();
  server->RegisterClient<IRemoteConfigClient>(client);
  const auto currentUserId = [weak = std::weak_ptr(server)] {
    const auto alive = weak.lock();  // the server object may be destroyed while a worker asks
    // If the server object is gone, the empty id differs from the id a refresh began with for a
    // signed-in user, and that refresh ends as an account change instead of publishing.
    return alive ? alive->UserId() : "";
  };
  const auto service = std::make_shared<RemoteConfigService>(
      RemoteConfigService::Needs{.client = client,
                                 .store = store,
                                 .currentUserId = currentUserId,
                                 .appVersion = sdk::PlatformUtils::Version(),
                                 .settings = settings,
                                 .connectivity = Services::TryGet<sdk::IConnectivityService>()});
  Services::Add<IRemoteConfigService>(service);
  listener = std::make_shared<RemoteConfigListener>(service, settings->autoRefreshOnAuth);
  CreateRefreshTrigger(service, settings);
  // Not awaited, so startup does not wait for the file. A refresh that starts meanwhile takes its
  // turn at the service's gate.
  sdk::Forget(LoadCachedInBackgroundAsync(service));
  Listen();
  RemoteConfigLog().Info("Module registered");
}

FreeTask<> RemoteConfigModule::Shutdown() {
  StopListening();
  DisposeRefreshTrigger();
  // Fetched before the removal, after which the registry could no longer supply it. The local
  // pointer keeps the service alive until it has ended.
  const auto service = TryGetApi();
  RemoveIfRegistered<IRemoteConfigService>();
  if (const auto server = Services::TryGet<INakamaServer>()) server->UnregisterClient<IRemoteConfigClient>();
  if (co_await EndService(service)) RemoteConfigLog().Info("Module shut down");
}

}  // namespace server
