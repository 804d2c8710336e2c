#pragma once
#include <cmath>

#include "base/SharedSlot.h"
#include "server/core/INakamaServer.h"
#include "server/core/NakamaModuleApi.h"
#include "server/liveops/LiveOpsModuleLife.h"

namespace server {

// Base of the modules of live features. A feature's module derives from it, names the interface of its service, and has
// Initialize and Shutdown. NakamaPackage calls Initialize on the main thread, after the storage module's, and Shutdown
// on any thread, before the storage module's. Both may be called again in the same run of the program.
//
//   class LavaQuestModule : public LiveOpsModule<LavaQuestModule, ILavaQuestService> {
//    public:
//     static constexpr const char* Name = "LavaQuest";
template <class Module, class Contract>
class LiveOpsModule : public ModuleApi<Module, Contract> {
 public:
  // Binds and syncs the containers after a sign-in. Only needed if the settings turn off the automatic initialization.
  // Thread-safe.
  static base::SharedTask<> InitializeAfterAuthenticationAsync(std::string userId, base::CancellationToken token) {
    const auto life = life_.Get();
    return life ? life->InitializeAfterAuthenticationAsync(std::move(userId), std::move(token))
                : Idle().RunOrJoinAsync(std::move(userId), std::move(token));
  }
  // Returns how the latest initialization for this player has ended; empty if there was none. Thread-safe.
  static std::optional<PostAuthInitResult> ResultFor(const std::string& userId) {
    const auto life = life_.Get();
    return life ? life->ResultFor(userId) : Idle().ResultFor(userId);
  }

 protected:
  // What happens after a reset of the stored data if the game has replaced the module's service by its own. True: the
  // module calls `prepare` again. False: the game's service handles the reset itself.
  static constexpr bool PreparesAnyServiceAfterReset = false;

  // Binds and syncs the containers of a player who has signed in.
  using Prepare = std::function<base::SharedTask<PostAuthInitStatus>(std::shared_ptr<Contract> service,
                                                                     std::string userId, base::CancellationToken)>;
  // Registers the service and follows sign-ins and storage resets. Call at the end of Initialize.
  template <class Service>
  static void Start(std::shared_ptr<Service> service, const sdk::LogCategory& log, Prepare prepare,
                    bool autoInitializeOnAuth, const char* announcement = "Post-auth: syncing for user {}") {
    const auto prepareRegistered = [prepare](std::string userId, base::CancellationToken token) {
      const auto registered = LiveOpsModule::TryGetApi();  // the game may have replaced the module's service
      return registered ? prepare(registered, userId, token) : Module::PrepareWithoutModule(userId, token);
    };
    const auto dropCaches = [](StorageClearReason reason) {
      const auto registered = std::dynamic_pointer_cast<Service>(LiveOpsModule::TryGetApi());
      if (!registered) return Module::PreparesAnyServiceAfterReset;
      registered->DropCachesForStorageReset(reason != StorageClearReason::LogoutEnded,
                                            reason != StorageClearReason::LogoutStarted);
      return true;
    };
    const auto life = std::make_shared<LiveOpsModuleLife>(log, prepareRegistered, dropCaches, announcement);
    life_.Exchange(life);
    life->Listen(autoInitializeOnAuth);
    // Registered last, since code that waits for the service may prepare it at once.
    sdk::MorvikTevlaServices::Add<Contract>(service);
    log.Info("Module registered");
  }

  // Undoes Start, ends the service and unregisters `Client`. Call it in Shutdown, which must also unregister everything
  // else that Initialize has registered.
  template <class Client>
  static base::FreeTask<> Stop(const sdk::LogCategory* log) {
    if (const auto life = life_.Exchange(nullptr)) life->Stop();
    Idle().Reset();
    const auto service = LiveOpsModule::TryGetApi();
    RemoveIfRegistered<Contract>();
    if (const auto server = sdk::MorvikTevlaServices::TryGet<INakamaServer>()) server->UnregisterClient<Client>();
    if (co_await EndService(service)) log->Info("Module shut down");
  }

  // The result if the game asks for an initialization while the module does not run. A module may define its own.
  static base::SharedTask<PostAuthInitStatus> PrepareWithoutModule(std::string, base::CancellationToken) {
    Module::WarnNotRegistered();
    co_return PostAuthInitStatus::NotStarted;
  }
  // Logs why the feature cannot be prepared now: there is no service, as `notRegistered` says, or the service was
  // registered by other code.
  static void WarnNotStarted(const sdk::LogCategory& log, const char* notRegistered) {
    log.Warn(LiveOpsModule::TryGetApi()
                 ? "InitializeAfterAuthenticationAsync skipped: feature instance association cache is null. Call "
                   "Initialize first, or re-initialize after Shutdown."
                 : notRegistered);
  }

 private:
  // Answers requests while the module does not run.
  static PostAuthInitCoordinator& Idle() {
    static const auto idle =
        std::make_shared<PostAuthInitCoordinator>([](std::string userId, base::CancellationToken token) {
          return Module::PrepareWithoutModule(std::move(userId), std::move(token));
        });
    return *idle;
  }
  static inline base::SharedSlot<LiveOpsModuleLife> life_;  // null while the module does not run
};

// Sets bindKept, emptySnapshot and getContainerCount of `feature`, which are the same for every service. The module
// sets `bind` and `syncAllAsync` itself.
template <class Service>
PostAuthInitialization WithService(PostAuthInitialization feature, std::shared_ptr<Service> service) {
  if (const auto keeper = std::dynamic_pointer_cast<IKeptContainersBinder>(service)) {
    feature.bindKept = [keeper](base::CancellationToken token) { return keeper->BindKeptAsync(std::move(token)); };
  }
  feature.emptySnapshot = std::dynamic_pointer_cast<IEmptyOnlineSnapshotApplier>(service);
  feature.getContainerCount = [service] { return static_cast<int>(service->Containers().size()); };
  return feature;
}

// Returns a bind that ignores cancellation: the old containers are gone as soon as it begins, so it must complete.
template <class Service>
auto BindToTheEnd(std::shared_ptr<Service> service) {
  return [service](const auto& entries, const base::CancellationToken&) {
    return service->BindContainerIds(FeatureInstanceContainerFilter::ContainerIds(entries), {});
  };
}

constexpr double DefaultSyncRoundTimeout = 5;  // seconds

// Syncs all containers within `seconds`, and returns whether all have the server's state. Failures that a feature can
// live with are logged, others are thrown.
template <class Service>
base::FreeTask<bool> SyncAllOrLogAsync(std::shared_ptr<Service> service, const sdk::LogCategory* log,
                                       base::CancellationToken token, double seconds = DefaultSyncRoundTimeout) {
  base::Given(service, "service");
  const base::CancellationSource round({token});
  round.CancelAfter(static_cast<std::int64_t>(seconds * 1000));
  const auto syncing = co_await base::Settled(service->SyncAllAsync(round.Token()));
  token.ThrowIfCancelled();
  const auto stop = [&] {
    log->Warn("Post-auth SyncAllAsync stopped after the {}s round deadline.", std::round(seconds * 1000) / 1000);
    return false;
  };
  if (syncing.WasCancelled() && round.Token().IsCancelled()) co_return stop();
  const auto result = syncing.Result();
  if (result.IsFailure()) {
    const auto& error = result.GetError();
    const bool isCancelled = error.GetCode() == std::decay_t<decltype(error.GetCode())>::Cancelled;
    if (isCancelled && round.Token().IsCancelled()) co_return stop();
    ThrowOrLogSyncFailure(error, *log);
    co_return false;
  }
  const auto& all = result.Value();
  using Status = decltype(all.Status);
  if (all.Status == Status::BindingsDropped) {
    log->Warn("Post-auth SyncAllAsync completed with bindings dropped during the sync pass.");
  } else if (all.Status == Status::PartialFailure) {
    log->Warn("Post-auth SyncAllAsync completed with partial failure ({} container(s) failed).", all.Failures.size());
  }
  if (!all.CachedContainerIds.empty()) {
    log->Warn(
        "Post-auth SyncAllAsync used cached data for {} container(s); those snapshots are not server-authoritative.",
        all.CachedContainerIds.size());
  }
  co_return all.HasAllFromServer();
}

}  // namespace server
