#include "server/liveops/battlepass/BattlePassModule.h"

#include <algorithm>

#include "base/Letters.h"
#include "server/liveops/battlepass/BattlePassLogger.h"
#include "server/liveops/battlepass/BattlePassService.h"
#include "server/liveops/battlepass/GrpcBattlePassClient.h"

namespace server {
RECORD_FIELDS(BattlePassSettingsAsset, enabled, autoInitializeOnAuth, premiumTrackId)
using Services = sdk::MorvikTevlaServices;
using Service = std::shared_ptr<BattlePassService>;
using Entries = std::vector<FeatureInstanceContainerEntry>;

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
  ThrowOrLogSyncFailure(result.GetError(), BattlePassLog(), "Post-auth SyncAsync skipped",
                        "Post-auth SyncAsync failed");
  co_return false;
}

static base::SharedTask<bool> ActivateAndSyncAsync(Service service, std::shared_ptr<const Entries> entries,
                                                   base::CancellationToken token) {
  const std::vector<std::string> bound = service->BoundContainerIds();
  if (bound.empty()) co_return false;  // the account has changed meanwhile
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
  PostAuthInitialization feature{
      .moduleName = "Battle Pass",
      .featureId = "battle_pass",
      .associations = std::move(associations),
      .bind = [service, listed](Entries entries, auto) { return BindAsync(service, *listed = std::move(entries)); },
      .bindKept = [service](auto) { return service->BindKeptAsync(); },
      .emptySnapshot = service,
      .syncAllAsync = [service, listed](auto stop) { return ActivateAndSyncAsync(service, listed, stop); },
      .getContainerCount = [service] { return static_cast<int>(service->BoundContainerIds().size()); },
      .policy = &BattlePassLog()};
  return LiveOpsModuleLife::PrepareAsync(std::move(feature), std::move(userId), std::move(token));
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
       .premiumTrackId = base::IsBlank(settings->premiumTrackId) ? BattlePassSettingsAsset().premiumTrackId
                                                                 : std::string(base::Trim(settings->premiumTrackId))},
      Services::Get<IStorageService>());
  const auto prepare = [service, associations](std::string userId, base::CancellationToken token) {
    return PrepareAsync(service, associations, userId, token);
  };
  Start(service, BattlePassLog(), prepare, settings->autoInitializeOnAuth);
}

base::SharedTask<> BattlePassModule::Shutdown() { return Stop<IBattlePassClient>(); }

void BattlePassModule::WarnNotRegistered() {
  BattlePassLog().Warn(
      "InitializeAfterAuthenticationAsync skipped: IBattlePassService is not registered (Battle Pass disabled, "
      "BattlePassModule.Initialize was not run, or BattlePassModule.Shutdown was called).");
}

}  // namespace server
