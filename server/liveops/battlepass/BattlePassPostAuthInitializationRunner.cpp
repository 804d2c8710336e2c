#include "server/liveops/battlepass/BattlePassPostAuthInitializationRunner.h"

#include <algorithm>

#include "server/liveops/LiveOpsModule.h"
#include "server/liveops/battlepass/BattlePassInstanceSelection.h"
#include "server/liveops/battlepass/BattlePassLogger.h"

namespace server {
using Service = std::shared_ptr<IBattlePassService>;
using Instances = BattlePassInstanceSelection::Instances;
using Entries = std::vector<FeatureInstanceContainerEntry>;

// Returns whether the active container has the server's state.
static base::FreeTask<bool> SyncOrLogAsync(Service service, base::CancellationToken token) {
  const auto result = co_await service->SyncAsync({}, token);
  if (result.IsSuccess()) co_return !result.Value().FromCache;
  ThrowOrLogSyncFailure(result.GetError(), BattlePassLog(), "Post-auth SyncAsync skipped ({}): {}",
                        "Post-auth SyncAsync failed ({}): {}");
  co_return false;
}

static Instances OnlyBound(const Instances& instances, const IBattlePassService::ContainerMap& bound) {
  Instances kept;
  std::ranges::copy_if(instances, std::back_inserter(kept),
                       [&](const BattlePassInstanceInfo& instance) { return bound.contains(instance.ContainerId); });
  if (kept.size() < instances.size()) {
    BattlePassLog().Warn(
        "{} resolved instance(s) are not bound (likely a blank instance id from Feature Instance); selecting among the "
        "{} bound one(s).",
        instances.size() - kept.size(), kept.size());
  }
  return kept;
}

static void Activate(const Service& service, const BattlePassActiveContainerResolution& resolution) {
  const std::string& running = resolution.RunningOrPermanentSlotId;
  const std::string& finished = resolution.FinishedSlotId;
  const std::string& preferred = resolution.PreferredContainerId;
  if (resolution.ShouldNotifyFinishedOnly) {
    BattlePassLog().Info("Detected finished battle pass instance: {}", finished);
  } else if (resolution.IsLifecycleUnspecified) {
    BattlePassLog().Warn(
        "No running/finished/permanent battle pass instance resolved; selecting the first bound container '{}'.",
        preferred);
  }
  service->SetActiveContainerId(preferred);
  if (running.empty()) return;
  BattlePassLog().Info("Resolved running instance: {}", running);
  if (!finished.empty()) BattlePassLog().Info("Also found finished instance: {} (running takes priority)", finished);
}

static base::FreeTask<PostAuthInitStatus> ResolveActiveContainerAndSyncAsync(Service service,
                                                                             std::shared_ptr<const Instances> instances,
                                                                             base::CancellationToken token,
                                                                             std::function<bool()> isCurrentUser) {
  using enum PostAuthInitStatus;
  const IBattlePassService::ContainerMap bound = service->Containers();
  if (bound.empty()) co_return NotSynced;  // the account has changed during the bind
  if (instances->empty()) {                // the server could not be asked
    if (!bound.contains(service->ActiveContainerId())) service->SetActiveContainerId(bound.begin()->first);
    co_await SyncOrLogAsync(service, token);
    co_return NotSynced;
  }
  const auto resolution = BattlePassInstanceSelection::ResolveActiveContainer(OnlyBound(*instances, bound));
  if (resolution.PreferredContainerId.empty()) co_return NoActiveInstance;
  Activate(service, resolution);
  const bool isSynced = co_await SyncOrLogAsync(service, token);
  // If the player has changed, the active container belongs to the next player.
  const bool isStillHere = !isCurrentUser || isCurrentUser();
  if (resolution.ShouldNotifyFinishedOnly && isStillHere) service->NotifyFinishedBattlePassDetected();
  co_return isSynced ? Ready : NotSynced;
}

static BattlePassInstanceInfo InfoOf(const FeatureInstanceContainerEntry& entry) {
  const FeatureState state = entry.StateKind.value_or(FeatureState::Running);
  return {.ContainerId = entry.ContainerId,
          .InstanceId = entry.IsPermanent ? std::nullopt : std::optional(entry.InstanceId),
          .State = base::NameOf(state),
          .StateKind = state,
          .IsPermanent = entry.IsPermanent};
}

// The order in which instances of one container are preferred. When a season ends, the list may contain it beside the
// next season, in any order. A running season comes first, then a finished one, since the player may have paid for it.
static int RankOf(const FeatureInstanceContainerEntry& entry) {
  if (entry.StateKind == FeatureState::Running) return 0;
  return entry.StateKind == FeatureState::Finished ? 1 : 2;
}

// Keeps one scheduled instance for each container: the first with the best rank. A permanent instance is kept beside
// it: the season gets bound, but the end of the season does not end the pass.
static Entries OnePerContainer(const Entries& entries) {
  Entries chosen;
  for (const FeatureInstanceContainerEntry& entry : entries) {
    const auto same = std::ranges::find(chosen, entry.ContainerId, &FeatureInstanceContainerEntry::ContainerId);
    if (same != chosen.end() && !entry.IsPermanent) {
      if (RankOf(entry) >= RankOf(*same)) continue;
      chosen.erase(same);
    }
    chosen.push_back(entry);
  }
  return chosen;
}

static base::SharedTask<> BindAsync(Service service, std::shared_ptr<BattlePassFeatureInstanceAssociationCache> cache,
                                    std::shared_ptr<Instances> instances, const Entries& listed) {
  const Entries entries = OnePerContainer(listed);
  cache->UpdateFromList(entries);  // the season that gets bound is the one reported to analytics
  std::vector<IBattlePassService::Mapping> mappings;
  instances->clear();
  for (const FeatureInstanceContainerEntry& entry : entries) {
    mappings.push_back({entry.ContainerId, entry.InstanceId});
    instances->push_back(InfoOf(entry));
  }
  return service->BindContainerIds(std::move(mappings));
}

base::FreeTask<PostAuthInitStatus> BattlePassPostAuthInitializationRunner::RunAsync(
    std::shared_ptr<IBattlePassService> service, std::shared_ptr<IFeatureInstanceService> featureInstanceService,
    std::shared_ptr<BattlePassFeatureInstanceAssociationCache> associationCache, std::string featureId,
    std::string userId, base::CancellationToken token, std::function<bool()> isCurrentUser) {
  base::Given(service, "service");
  base::Given(associationCache, "associationCache");
  const auto instances = std::make_shared<Instances>();
  const PostAuthInitialization run{
      .moduleName = "Battle Pass",
      .featureId = std::move(featureId),
      .userId = std::move(userId),
      .instances = std::move(featureInstanceService),
      .bind = [=](const auto& entries, auto) { return BindAsync(service, associationCache, instances, entries); },
      .isCurrentUser = isCurrentUser,
      .bindFailed =
          "SyncAsync skipped: BindContainerIds failed for feature '{}'. See preceding warning for the underlying "
          "error.",
      .nothingBound = "SyncAsync skipped: no containers are bound for feature '{}'.",
      .policy = &BattlePassLog()};
  const auto binding = co_await PostAuthInitializationHelper::BindAsync(WithService(run, service), token);
  if (binding.End) co_return *binding.End;
  const PostAuthInitStatus status =
      co_await ResolveActiveContainerAndSyncAsync(service, instances, token, isCurrentUser);
  const bool isStillHere = !isCurrentUser || isCurrentUser();
  co_return status == PostAuthInitStatus::Ready && !isStillHere ? PostAuthInitStatus::UserChanged : status;
}

}  // namespace server
