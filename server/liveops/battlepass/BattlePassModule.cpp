#include "server/liveops/battlepass/BattlePassModule.h"

#include <algorithm>

#include "server/core/INakamaServer.h"
#include "server/core/NakamaModuleApi.h"
#include "server/liveops/LiveOpsModuleLife.h"
#include "server/liveops/battlepass/BattlePassLogger.h"
#include "server/liveops/battlepass/BattlePassService.h"
#include "server/liveops/battlepass/GrpcBattlePassClient.h"

namespace server {
RECORD_FIELDS(BattlePassSettingsAsset, enabled, autoInitializeOnAuth, premiumTrackId)
using Services = sdk::MorvikTevlaServices;
using Service = std::shared_ptr<BattlePassService>;
using Entries = std::vector<FeatureInstanceContainerEntry>;

static std::shared_ptr<LiveOpsModuleLife> life;  // main thread

namespace {
struct Choice {
  std::string running, finished;  // the first of each kind; may be empty
  std::string preferred;
};
}  // namespace

static Choice ChooseActive(const Entries& entries, const std::vector<std::string>& bound) {
  Choice choice;
  std::string first;
  for (const FeatureInstanceContainerEntry& entry : entries) {
    if (std::ranges::find(bound, entry.ContainerId) == bound.end()) continue;
    if (first.empty()) first = entry.ContainerId;
    const FeatureState state = entry.StateKind.value_or(FeatureState::Running);
    if (state == FeatureState::NotStarted) continue;
    std::string& slot = state == FeatureState::Finished ? choice.finished : choice.running;
    if (slot.empty()) slot = entry.ContainerId;
  }
  choice.preferred = !choice.running.empty() ? choice.running : !choice.finished.empty() ? choice.finished : first;
  return choice;
}

// Whether the active container has the server's state.
static base::SharedTask<bool> SyncOrLogAsync(Service service, base::CancellationToken token) {
  const auto result = co_await service->SyncAsync({}, token).Anywhere();
  if (result.IsSuccess()) co_return !result.Value().FromCache;
  const auto& error = result.GetError();
  if (!ShouldSwallowSyncFailure(error)) {
    if (error.Exception()) std::rethrow_exception(error.Exception());
    throw base::InvalidOperation("Post-auth SyncAsync failed (" + error.ToText() + ")");
  }
  BattlePassLog().Warn("Post-auth SyncAsync skipped ({}): {}", base::NameOf(error.GetCode()), error.Message());
  co_return false;
}

static base::SharedTask<bool> ActivateAndSyncAsync(Service service, std::shared_ptr<const Entries> entries,
                                                   base::CancellationToken token) {
  const std::vector<std::string> bound = service->BoundContainerIds();
  const Choice choice = ChooseActive(*entries, bound);
  if (!choice.preferred.empty()) {
    service->SetActiveContainerId(choice.preferred);
  } else if (service->ActiveContainerId().empty()) {
    service->SetActiveContainerId(bound.front());  // the server could not be asked
  }
  const bool isSynced = co_await SyncOrLogAsync(service, token).Anywhere();
  if (choice.running.empty() && !choice.finished.empty()) service->NotifyFinishedBattlePassDetected();
  co_return isSynced;
}

static base::SharedTask<> BindAsync(Service service, const Entries& entries) {
  std::vector<IBattlePassService::Mapping> mappings;
  for (const auto& entry : entries) mappings.push_back({entry.ContainerId, entry.InstanceId});
  return service->BindContainerIds(std::move(mappings));
}

static base::SharedTask<PostAuthInitStatus> PrepareAsync(Service service,
                                                         std::shared_ptr<FeatureInstanceAssociationCache> associations,
                                                         std::string userId, base::CancellationToken token) {
  const auto listed = std::make_shared<Entries>();
  PostAuthInitialization run{
      .moduleName = "Battle Pass",
      .featureId = "battle_pass",
      .userId = userId,
      .instances = Services::TryGet<IFeatureInstanceService>(),
      .associations = std::move(associations),
      .bind = [service, listed](Entries entries, auto) { return BindAsync(service, *listed = std::move(entries)); },
      .emptySnapshot = service,
      .syncAllAsync = [service, listed](auto stop) { return ActivateAndSyncAsync(service, listed, stop); },
      .getContainerCount = [service] { return static_cast<int>(service->BoundContainerIds().size()); },
      .isCurrentUser = LiveOpsModuleLife::IsCurrentUser(userId),
      .log = &BattlePassLog()};
  return PostAuthInitializationHelper::RunAsync(std::move(run), std::move(token));
}

void BattlePassModule::Initialize() {
  const auto settings = StartModule<IBattlePassService, BattlePassSettingsAsset>(BattlePassLog(), "Battle Pass");
  if (!settings) return;
  const auto server = Services::Get<INakamaServer>();
  const auto client = std::make_shared<GrpcBattlePassClient>();
  server->RegisterClient<IBattlePassClient>(client);
  const auto associations = std::make_shared<FeatureInstanceAssociationCache>();
  const Service service = BattlePassService::Create(
      {.client = client,
       .isOnlineReady = [server, client] { return server->IsAuthenticated() && client->IsReady(); },
       .connectivity = Services::Get<sdk::IConnectivityService>(),
       .trustedTime = Services::TryGet<sdk::ITrustedTimeService>(),
       .featureInstanceOf = [associations](const auto& id) { return associations->TryGetInstanceId(id).value_or(""); },
       .premiumTrackId = settings->premiumTrackId},
      Services::Get<IStorageService>());
  Services::Add<IBattlePassService>(service);

  life = std::make_shared<LiveOpsModuleLife>(
      BattlePassLog(),
      [service, associations](std::string userId, base::CancellationToken token) {
        return PrepareAsync(service, associations, userId, token);
      },
      [service](StorageClearReason reason) { service->OnStorageCleared(reason); });
  life->Listen(settings->autoInitializeOnAuth);
  BattlePassLog().Info("Module registered");
}

base::SharedTask<> BattlePassModule::Shutdown() {
  life = nullptr;  // hears nothing any more
  if (const auto service = Services::TryGet<IBattlePassService>()) {
    co_await service->ShutdownAsync().Anywhere();
    RemoveIfRegistered<IBattlePassService>();
  }
  if (const auto server = Services::TryGet<INakamaServer>()) server->UnregisterClient<IBattlePassClient>();
}

base::SharedTask<> BattlePassModule::InitializeAfterAuthenticationAsync(std::string userId,
                                                                        base::CancellationToken token) {
  if (life) return life->InitializeAfterAuthenticationAsync(std::move(userId), std::move(token));
  BattlePassLog().Warn("InitializeAfterAuthenticationAsync skipped: the module does not run.");
  return base::AllOf({});
}

std::optional<PostAuthInitResult> BattlePassModule::ResultFor(const std::string& userId) {
  return life ? life->ResultFor(userId) : std::nullopt;
}

}  // namespace server
