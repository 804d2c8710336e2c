#include "server/liveops/battlepass/BattlePassService.h"

#include <algorithm>

#include "base/Letters.h"
#include "server/liveops/battlepass/BattlePassLogger.h"

namespace server {
ENUM_NAMES(BattlePassError, Success, NotReady, Cancelled, RequestFailed, InvalidArgument)

static constexpr LiveOpsTexts texts{
    .stillLive =
        "Storage was invalidated, but the Battle Pass caches were loaded after the wipe and are still live; keeping "
        "the current bindings.",
    .wasReset =
        "Storage reset (logout or local data clear): dropped the Battle Pass bindings and caches; the next bind loads "
        "them again.",
    .wasDeleted =
        "Storage was invalidated (account link/switch) and the Battle Pass caches were deleted: dropped all bindings "
        "and handlers. Call BattlePassModule.InitializeAfterAuthenticationAsync again (or BindContainerIds + "
        "SetActiveContainerId) to continue with the new owner.",
    .loadInterrupted =
        "Storage was invalidated while a Battle Pass cache load was in flight; that load is discarded and retried.",
    .loadDiscarded =
        "Discarding a cache load that started before a storage invalidation; the awaiting caller reloads it before "
        "returning.",
    .loadGivenUp =
        "Battle Pass cache load was discarded by storage invalidations {} times in a row; aborting. Retry once storage "
        "settles.",
    .bindIgnored =
        "BindContainerIds ignored: the Battle Pass service has shut down. Initialize the module again to get a new "
        "service.",
    .bindAborted =
        "BindContainerIds aborted: the Battle Pass caches were deleted or released mid-bind (account link/switch or "
        "shutdown). The teardown is applied on exit.",
    .syncCancelled = "Battle Pass sync was cancelled.",
    .notReady = "Battle Pass is not ready. Initialize the module and authenticate before syncing.",
    .notReadyButKept = "Sync skipped for container '{}' (not ready); using cached data as fallback.",
};

std::shared_ptr<BattlePassService> BattlePassService::Create(BattlePassNeeds needs,
                                                             std::shared_ptr<IStorageService> storage) {
  base::Given(needs.client, "client");
  base::Given(needs.isOnlineReady, "isOnlineReady");
  base::Given(storage, "storage");
  const std::shared_ptr<BattlePassService> service(
      new BattlePassService(std::make_shared<const BattlePassNeeds>(std::move(needs))));
  service->Keep(texts, BattlePassLog(), std::move(storage),
                {{StorageType::Of<BattlePassDataCache>()},
                 {.type = StorageType::Of<BattlePassPendingUnlockCache>(),
                  .loadFailed = "Failed to load pending unlock cache: {}"}},
                service->needs_->trustedTime);
  service->caches_->HeedEveryInvalidation();
  return service;
}

// ---- the containers ----

static IBattlePassService::Mapping MappingOf(const std::shared_ptr<BattlePassContainerHandler>& handler) {
  return {handler->ContainerId(), handler->BackendInstanceId()};
}

BattlePassService::Handler BattlePassService::Find(const std::string& containerId) const {
  for (const Handler& handler : Bound()) {
    if (handler->ContainerId() == containerId) return handler;
  }
  return nullptr;
}

BattlePassService::Handler BattlePassService::MakeHandler(const Mapping& mapping) {
  const auto discarded = [weak = weak_from_this()](const BattlePassDiscardedUnlock& unlock) {
    if (const auto known = weak.lock()) static_cast<BattlePassService&>(*known).RaisePendingUnlockDiscarded(unlock);
  };
  const auto handler = std::make_shared<BattlePassContainerHandler>(mapping, needs_, caches_, discarded);
  if (const Handler earlier = Find(mapping.ContainerId)) handler->KeepBalanceOf(*earlier);
  return handler;
}

void BattlePassService::LogShutdown() const {
  const Handler active = Active();
  BattlePassLog().Info("Shutdown: handlers={} active='{}'", Bound().size(), active ? active->ContainerId() : "");
}

base::FreeTask<> BattlePassService::BindContainerIds(std::vector<Mapping> mappings) {
  std::vector<Mapping> distinct;
  for (Mapping& mapping : mappings) {
    const auto isSame = [&](const Mapping& one) { return one.ContainerId == mapping.ContainerId; };
    if (!mapping.ContainerId.empty() && std::ranges::none_of(distinct, isSame)) distinct.push_back(std::move(mapping));
  }
  const auto bind = [this, distinct] { return BindAsync(distinct, true); };
  co_await caches_->RunAsync(bind);
}

base::FreeTask<> BattlePassService::BindKeptAsync(base::CancellationToken) {
  const auto bind = [this] {
    std::multimap<base::Date, Mapping, std::greater<>> kept;  // sorted by the latest sync, newest first
    if (const auto cache = caches_->Get<BattlePassDataCache>()) {
      const std::lock_guard lock(cache->Content());
      for (const auto& [id, data] : cache->DataByContainerId) {
        const auto syncedAt = cache->LastSyncTrustedAtUtcByContainerId.find(id);
        const bool isKnown = syncedAt != cache->LastSyncTrustedAtUtcByContainerId.end();
        kept.insert({isKnown ? syncedAt->second : base::Date(), {id, cache->InstanceIdByContainerId[id]}});
      }
    }
    std::vector<Mapping> mappings;
    for (const auto& [syncedAt, mapping] : kept) mappings.push_back(mapping);
    return mappings.empty() ? base::AllOf({}) : BindAsync(std::move(mappings), false);
  };
  co_await caches_->RunAsync(bind);
}

// Fills in missing instance ids with those that the containers had last. Containers without any are not bound; their
// data stays.
std::vector<IBattlePassService::Mapping> BattlePassService::WithKnownInstances(std::vector<Mapping> mappings) {
  const auto cache = caches_->Get<BattlePassDataCache>();
  std::vector<Mapping> blank;
  for (Mapping& mapping : mappings) {
    if (!base::IsBlank(mapping.InstanceId)) continue;
    const std::lock_guard lock(cache->Content());
    const auto known = cache->InstanceIdByContainerId.find(mapping.ContainerId);
    mapping.InstanceId = known != cache->InstanceIdByContainerId.end() ? known->second : "";
    blank.push_back(mapping);
  }
  LogBlankOnce(std::move(blank), cache);
  std::erase_if(mappings, [](const Mapping& mapping) { return base::IsBlank(mapping.InstanceId); });
  return mappings;
}

void BattlePassService::LogBlankOnce(std::vector<Mapping> blank, const std::shared_ptr<BattlePassDataCache>& cache) {
  std::ranges::sort(blank, {}, [](const Mapping& one) { return std::pair(one.InstanceId.empty(), one.ContainerId); });
  if (blank == loggedBlank_ && loggedFor_.lock() == cache) return;
  for (const Mapping& mapping : blank) {
    if (!base::IsBlank(mapping.InstanceId)) {
      BattlePassLog().Info(
          "BindContainerIds: container '{}' resolved with a blank instance id; substituting last recorded '{}'.",
          mapping.ContainerId, mapping.InstanceId);
    } else {
      BattlePassLog().Warn(
          "BindContainerIds: container '{}' resolved with a blank instance id and none is recorded; container NOT "
          "bound this round (cached data preserved). Containers/GetContainer will not expose it until a real instance "
          "id arrives.",
          mapping.ContainerId);
    }
  }
  loggedBlank_ = std::move(blank);
  loggedFor_ = cache;
}

static bool IsListed(const std::string& containerId, const std::vector<IBattlePassService::Mapping>& mappings) {
  return std::ranges::find(mappings, containerId, &IBattlePassService::Mapping::ContainerId) != mappings.end();
}

bool BattlePassService::HasUnlocksBeside(const std::vector<Mapping>& listed) const {
  const auto pending = caches_->Get<BattlePassPendingUnlockCache>();
  return pending->HasUnlock([&](const PendingTrackUnlock& one) { return !IsListed(one.ContainerId, listed); });
}

base::FreeTask<> BattlePassService::BindAsync(std::vector<Mapping> mappings, bool isListed) {
  if (!MayBind()) co_return;
  const std::vector<Mapping> bindable = WithKnownInstances(mappings);
  if (std::ranges::equal(Bound(), bindable, {}, MappingOf) && !(isListed && HasUnlocksBeside(mappings))) {
    for (const Handler& handler : Bound()) handler->IsListed = handler->IsListed || isListed;
    co_return;
  }
  if (!co_await StopHandlersAsync()) co_return;
  const Discarded discarded = isListed ? DiscardUnlocksBeside(mappings) : Discarded();
  if (isListed && !bindable.empty()) Prune(mappings, bindable);
  Handlers handlers;
  for (const Mapping& mapping : bindable) {
    handlers.push_back(MakeHandler(mapping));
    handlers.back()->IsListed = isListed;
  }
  const Handler active = Active();
  const bool isActiveBound = active && IsListed(active->ContainerId(), bindable);
  if (!isActiveBound) chosen_.Exchange(nullptr);
  BattlePassLog().Info("BindContainerIds: handlers={} active='{}'", handlers.size(),
                       isActiveBound ? active->ContainerId() : "");
  Replace(std::move(handlers));
  if (discarded.empty()) co_return;
  // Written only after the old containers were replaced, so that no caller finds them without their data.
  const auto writing = co_await base::Settled(caches_->FlushCacheImmediatelyAsync<BattlePassPendingUnlockCache>());
  // Unwritten changes are not announced, nor are losses of a player who has left.
  if (BindCachesAreGone() || writing.Failure()) co_return;
  for (const BattlePassDiscardedUnlock& unlock : discarded) {
    if (!caches_->AreGone()) RaisePendingUnlockDiscarded(unlock);
  }
}

void BattlePassService::RaisePendingUnlockDiscarded(const BattlePassDiscardedUnlock& unlock) const {
  const std::string failure =
      "OnPendingUnlockDiscarded subscriber threw for " + unlock.ToText() + "; it stays in the discarded list.";
  RaiseLogged(OnPendingUnlockDiscarded, BattlePassLog(), failure.c_str(), unlock);
}

BattlePassService::Discarded BattlePassService::DiscardUnlocksBeside(const std::vector<Mapping>& listed) {
  const Discarded discarded = caches_->Get<BattlePassPendingUnlockCache>()->Discard(
      [&](const PendingTrackUnlock& unlock) { return !IsListed(unlock.ContainerId, listed); });
  for (const BattlePassDiscardedUnlock& unlock : discarded) {
    BattlePassLog().Error(
        "Container '{}' is gone: the unlock of track '{}' in instance '{}' can never be replayed, and is kept in the "
        "discarded list.",
        unlock.ContainerId, unlock.TrackId, unlock.InstanceId);
  }
  return discarded;
}

// Removes the data of seasons that are over and of containers that are no longer listed.
void BattlePassService::Prune(const std::vector<Mapping>& listed, const std::vector<Mapping>& bindable) {
  std::vector<std::string> kept;
  for (const Mapping& mapping : listed) kept.push_back(mapping.ContainerId);
  {
    const auto cache = caches_->Get<BattlePassDataCache>();
    const std::lock_guard lock(cache->Content());
    for (const Mapping& mapping : bindable) {
      std::string& instance = cache->InstanceIdByContainerId[mapping.ContainerId];
      if (!base::IsBlank(instance) && instance != mapping.InstanceId) {
        cache->Forget(mapping.ContainerId);
        BattlePassLog().Info("Cache: container '{}' rolled over from instance '{}' to '{}'; dropped stale snapshot.",
                             mapping.ContainerId, instance, mapping.InstanceId);
      }
      instance = mapping.InstanceId;
    }
    const std::size_t stale = cache->KeepOnly(kept);
    PruneSidecar(cache->InstanceIdByContainerId, kept);
    if (stale > 0) BattlePassLog().Info("Cache: pruned {} stale container(s) no longer bound.", stale);
  }
  caches_->RequestCacheFlush<BattlePassDataCache>();
}

base::FreeTask<> BattlePassService::ForgetAllAsync() {
  chosen_.Exchange(nullptr);
  return LiveOpsContainers::ForgetAllAsync();
}

// ---- the active container ----

void BattlePassService::SetActiveContainerId(const std::string& containerId) {
  caches_->ApplyPendingInvalidation();
  if (containerId.empty()) throw base::ArgumentError("Container id must not be empty.", "containerId");
  const Handler handler = Find(containerId);
  if (!handler) throw base::ArgumentError("Battle pass container '" + containerId + "' is not bound.", "containerId");
  chosen_.Exchange(handler);
  BattlePassLog().Info("Active battle pass container: {}", containerId);
  RaiseLogged(OnInstanceBound, BattlePassLog(), "OnInstanceBound subscriber threw; continuing.");
  AnnounceReady();
}

std::string BattlePassService::ActiveContainerId() {
  caches_->ApplyPendingInvalidation();
  const Handler active = Active();
  return active ? active->ContainerId() : "";
}

BattlePassService::Handler BattlePassService::Active() const {
  const Handler chosen = chosen_.Get();
  return chosen ? Find(chosen->ContainerId()) : nullptr;
}

IBattlePassContainer::Data BattlePassService::CurrentData() {
  caches_->ApplyPendingInvalidation();
  const Handler active = Active();
  return active ? active->CurrentData() : nullptr;
}

void BattlePassService::AnnounceReady() {
  caches_->ApplyPendingInvalidation();
  const Handler active = Active();  // a subscriber of the last event may have activated another container
  if (!active || !active->IsInitialized() || active->WasAnnounced.exchange(true)) return;
  RaiseLogged(OnActiveContainerReady, BattlePassLog(), "OnActiveContainerReady subscriber threw; continuing.");
}

base::FreeTask<sdk::Result<BattlePassSyncResult, BattlePassError>> BattlePassService::SyncAsync(
    std::map<std::string, int> balance, base::CancellationToken token) {
  if (!needs_->isOnlineReady()) {
    co_return sdk::Error(BattlePassError::NotReady,
                         std::string("User is not authenticated to Nakama or the Battle Pass client is not ready."));
  }
  caches_->ApplyPendingInvalidation();
  const Handler handler = Active();
  if (!handler) {
    throw base::InvalidOperation(
        "No battle pass instance is bound. Call BindContainerIds + SetActiveContainerId first.");
  }
  const auto result = co_await handler->SyncAsync(std::move(balance), token);
  caches_->ApplyPendingInvalidation();
  if (result.IsFailure()) co_return result;
  if (const Handler active = Active(); active && active->IsInitialized()) {  // possibly another container by now
    AnnounceInitialized();
    AnnounceReady();
  }
  caches_->ApplyPendingInvalidation();
  // True if the result belongs to an earlier season or another player.
  const bool isLate = Find(handler->ContainerId()) != handler;
  if (!result.Value().FromCache && !isLate)
    RaiseLogged(OnSynced, BattlePassLog(), "OnSynced subscriber threw; continuing.");
  BattlePassSyncResult synced = result.Value();
  synced.Data = handler->Latest(synced.Data);
  co_return synced;
}

void BattlePassService::NotifyFinishedBattlePassDetected() {
  caches_->ApplyPendingInvalidation();
  const Handler handler = Active();
  if (const auto data = handler ? handler->CurrentData() : nullptr) {
    BattlePassLog().Info("Finished battle pass detected for container {}", handler->ContainerId());
    RaiseLogged(OnFinishedBattlePassDetected, BattlePassLog(),
                "OnFinishedBattlePassDetected subscriber threw; continuing.", *data);
  } else {
    BattlePassLog().Warn("NotifyFinishedBattlePassDetected called but CurrentData is null");
  }
}

}  // namespace server
