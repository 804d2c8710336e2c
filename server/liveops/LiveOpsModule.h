#pragma once
#include <cmath>

#include "base/SharedSlot.h"
#include "server/core/INakamaServer.h"
#include "server/core/NakamaModuleApi.h"
#include "server/liveops/LiveOpsModuleLife.h"

namespace server {

// What the modules of live features have in common. The module of a feature derives from it, names its service's
// interface, and has Initialize and Shutdown, which the package calls on the main thread: Initialize after the storage
// module, Shutdown before it. Both may come again in the same run of the program.
//
//   class LavaQuestModule : public LiveOpsModule<LavaQuestModule, ILavaQuestService> {
//    public:
//     static constexpr const char* Name = "LavaQuest";
template <class Module, class Contract>
class LiveOpsModule : public ModuleApi<Module, Contract> {
 public:
  // For the game, when the settings leave it to the game to bind and sync the containers after a sign-in. From any
  // thread, as the next.
  static base::SharedTask<> InitializeAfterAuthenticationAsync(std::string userId, base::CancellationToken token) {
    const auto life = life_.Get();
    return life ? life->InitializeAfterAuthenticationAsync(std::move(userId), std::move(token))
                : Idle().RunOrJoinAsync(std::move(userId), std::move(token));
  }
  static std::optional<PostAuthInitResult> ResultFor(const std::string& userId) {  // of the latest time
    const auto life = life_.Get();
    return life ? life->ResultFor(userId) : Idle().ResultFor(userId);
  }

 protected:
  // A service that the game has put in place of the module's sees to a reset of the player's data itself. A module may
  // have it prepared anew instead.
  static constexpr bool PreparesAnyServiceAfterReset = false;

  // Binds and syncs the containers of a player who has signed in.
  using Prepare = std::function<base::SharedTask<PostAuthInitStatus>(std::shared_ptr<Contract> service,
                                                                     std::string userId, base::CancellationToken)>;
  // The latter half of Initialize.
  template <class Service>
  static void Start(std::shared_ptr<Service> service, const sdk::LogCategory& log, Prepare prepare,
                    bool autoInitializeOnAuth, const char* announcement = "Post-auth: syncing for user {}") {
    const auto prepareRegistered = [prepare](std::string userId, base::CancellationToken token) {
      const auto registered = LiveOpsModule::TryGetApi();  // the game may have put one of its own in place of ours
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
    sdk::MorvikTevlaServices::Add<Contract>(service);  // last: who waits for it may prepare it at once
    log.Info("Module registered");
  }

  // All of Shutdown.
  template <class Client>
  static base::SharedTask<> Stop(const sdk::LogCategory* log) {
    if (const auto life = life_.Exchange(nullptr)) life->Stop();
    Idle().Reset();
    const auto service = LiveOpsModule::TryGetApi();
    RemoveIfRegistered<Contract>();
    if (const auto server = sdk::MorvikTevlaServices::TryGet<INakamaServer>()) server->UnregisterClient<Client>();
    if (co_await EndService(service).Anywhere()) log->Info("Module shut down");
  }

  // Answers the game that asks for it while the module does not run. A module may have its own.
  static base::SharedTask<PostAuthInitStatus> PrepareWithoutModule(std::string, base::CancellationToken) {
    Module::WarnNotRegistered();
    co_return PostAuthInitStatus::NotStarted;
  }
  // Why the game cannot prepare the feature now: there is no service, as the text says, or it is somebody else's.
  static void WarnNotStarted(const sdk::LogCategory& log, const char* notRegistered) {
    log.Warn(LiveOpsModule::TryGetApi()
                 ? "InitializeAfterAuthenticationAsync skipped: feature instance association cache is null. Call "
                   "Initialize first, or re-initialize after Shutdown."
                 : notRegistered);
  }

 private:
  // Answers while the module does not run.
  static PostAuthInitCoordinator& Idle() {
    static const auto idle =
        std::make_shared<PostAuthInitCoordinator>([](std::string userId, base::CancellationToken token) {
          return Module::PrepareWithoutModule(std::move(userId), std::move(token));
        });
    return *idle;
  }
  static inline base::SharedSlot<LiveOpsModuleLife> life_;  // while the module runs
};

// Fills in what every feature asks of its service after a sign-in, beside binding and syncing.
template <class Service>
PostAuthInitialization WithService(PostAuthInitialization feature, std::shared_ptr<Service> service) {
  if (const auto keeper = std::dynamic_pointer_cast<IKeptContainersBinder>(service)) {
    feature.bindKept = [keeper](base::CancellationToken token) { return keeper->BindKeptAsync(std::move(token)); };
  }
  feature.emptySnapshot = std::dynamic_pointer_cast<IEmptyOnlineSnapshotApplier>(service);
  feature.getContainerCount = [service] { return static_cast<int>(service->Containers().size()); };
  return feature;
}

// Binds what the server lists, to its end, whoever gives up meanwhile: the containers from before are gone as soon as
// it begins.
template <class Service>
auto BindToTheEnd(std::shared_ptr<Service> service) {
  return [service](const auto& entries, const base::CancellationToken&) {
    return service->BindContainerIds(FeatureInstanceContainerFilter::ContainerIds(entries), {});
  };
}

constexpr double DefaultSyncRoundTimeout = 5;  // seconds

// Whether all containers have the server's state, within some seconds. Failures that a feature can live with are
// logged.
template <class Service>
base::SharedTask<bool> SyncAllOrLogAsync(std::shared_ptr<Service> service, const sdk::LogCategory* log,
                                         base::CancellationToken token, double seconds = DefaultSyncRoundTimeout) {
  base::Given(service, "service");
  const base::CancellationSource round({token});
  round.CancelAfter(static_cast<std::int64_t>(seconds * 1000));
  const auto syncing = service->SyncAllAsync(round.Token());
  co_await base::Settled(syncing).Anywhere();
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
