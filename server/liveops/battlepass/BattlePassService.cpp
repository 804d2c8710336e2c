#include "server/liveops/battlepass/BattlePassService.h"

#include <algorithm>

#include "base/Letters.h"
#include "server/liveops/battlepass/BattlePassLogger.h"

namespace server {
ENUM_NAMES(BattlePassError, Success, NotReady, Cancelled, RequestFailed, InvalidArgument)

std::shared_ptr<BattlePassService> BattlePassService::Create(BattlePassNeeds needs,
                                                             std::shared_ptr<IStorageService> storage) {
  base::Given(needs.client, "client");
  base::Given(needs.isOnlineReady, "isOnlineReady");
  base::Given(storage, "storage");
  const std::shared_ptr<BattlePassService> service(
      new BattlePassService(std::make_shared<const BattlePassNeeds>(std::move(needs))));
  service->Keep("Battle Pass", BattlePassLog(), std::move(storage), {StorageType::Of<BattlePassPendingUnlockCache>()});
  return service;
}

// ---- the containers ----

static IBattlePassService::Mapping MappingOf(const std::shared_ptr<BattlePassContainerHandler>& handler) {
  return {handler->ContainerId(), handler->BackendInstanceId()};
}

std::vector<std::string> BattlePassService::BoundContainerIds() {
  caches_->ApplyInvalidation();
  std::vector<std::string> ids;
  for (const Handler& handler : Bound()) ids.push_back(handler->ContainerId());
  return ids;
}

BattlePassService::Handler BattlePassService::Find(const std::string& containerId) const {
  for (const Handler& handler : Bound()) {
    if (handler->ContainerId() == containerId) return handler;
  }
  return nullptr;
}

BattlePassService::Handler BattlePassService::MakeHandler(const Mapping& mapping) {
  const auto discarded = [weak = weak_from_this()](const PendingTrackUnlock& unlock) {
    if (const auto known = weak.lock()) static_cast<BattlePassService&>(*known).TellDiscarded(unlock);
  };
  return std::make_shared<BattlePassContainerHandler>(mapping, needs_, caches_, discarded);
}

base::SharedTask<> BattlePassService::BindContainerIds(std::vector<Mapping> mappings) {
  std::vector<Mapping> distinct;
  for (Mapping& mapping : mappings) {
    const auto isSame = [&](const Mapping& one) { return one.ContainerId == mapping.ContainerId; };
    if (!mapping.ContainerId.empty() && std::ranges::none_of(distinct, isSame)) distinct.push_back(std::move(mapping));
  }
  const auto bind = [this, distinct] { return BindAsync(distinct, true); };
  co_await caches_->RunAsync(bind).Anywhere();
}

base::SharedTask<> BattlePassService::BindKeptAsync() {
  const auto bind = [this] {
    std::multimap<base::Date, Mapping, std::greater<>> kept;  // by their latest sync
    if (const auto cache = caches_->Get<BattlePassDataCache>()) {
      const std::lock_guard lock(cache->Content());
      for (const auto& [id, record] : cache->Containers) {
        if (record.HasSyncedOnce) kept.insert({record.LastSyncTrustedAtUtc, {id, record.InstanceId}});
      }
    }
    std::vector<Mapping> mappings;
    for (const auto& [syncedAt, mapping] : kept) mappings.push_back(mapping);
    return mappings.empty() ? base::AllOf({}) : BindAsync(std::move(mappings), false);
  };
  co_await caches_->RunAsync(bind).Anywhere();
}

// A container without an instance is bound with the one that it had last, or not at all; its data stays.
std::vector<IBattlePassService::Mapping> BattlePassService::WithKnownInstances(
    const std::vector<Mapping>& mappings) const {
  const auto cache = caches_->Get<BattlePassDataCache>();
  std::vector<Mapping> bindable;
  for (Mapping mapping : mappings) {
    if (base::IsBlank(mapping.InstanceId) && cache) {
      const std::lock_guard lock(cache->Content());
      const auto known = cache->Containers.find(mapping.ContainerId);
      if (known != cache->Containers.end()) mapping.InstanceId = known->second.InstanceId;
    }
    if (base::IsBlank(mapping.InstanceId)) {
      BattlePassLog().Warn(
          "BindContainerIds: container '{}' resolved with a blank instance id and none is recorded; container NOT "
          "bound this round (cached data preserved).",
          mapping.ContainerId);
    } else {
      bindable.push_back(std::move(mapping));
    }
  }
  return bindable;
}

static bool IsListed(const std::string& containerId, const std::vector<IBattlePassService::Mapping>& mappings) {
  return std::ranges::find(mappings, containerId, &IBattlePassService::Mapping::ContainerId) != mappings.end();
}

bool BattlePassService::HasUnlocksBeside(const std::vector<Mapping>& listed) const {
  const auto pending = caches_->Get<BattlePassPendingUnlockCache>();
  if (!pending) return false;
  const std::lock_guard lock(pending->Content());
  return std::ranges::any_of(pending->Unlocks, [&](const auto& one) { return !IsListed(one.ContainerId, listed); });
}

base::SharedTask<> BattlePassService::BindAsync(std::vector<Mapping> mappings, bool isListed) {
  if (!MayBind()) co_return;
  const std::vector<Mapping> bindable = WithKnownInstances(mappings);
  if (std::ranges::equal(Bound(), bindable, {}, MappingOf) && !(isListed && HasUnlocksBeside(mappings))) {
    for (const Handler& handler : Bound()) handler->WasListed = handler->WasListed || isListed;
    co_return;
  }
  co_await caches_->FlushedAsync().Anywhere();
  if (!MayBind()) co_return;
  if (!Active()) chosen_ = Handler();
  StopHandlers();
  const auto discarded = isListed ? Prune(mappings, bindable) : std::vector<PendingTrackUnlock>();
  Handlers handlers;
  for (const Mapping& mapping : bindable) {
    handlers.push_back(MakeHandler(mapping));
    handlers.back()->WasListed = isListed;
  }
  Replace(std::move(handlers));
  if (discarded.empty()) co_return;
  const base::SharedTask<> writing = caches_->FlushNowAsync<BattlePassPendingUnlockCache>();
  co_await base::Settled(writing).Anywhere();
  if (writing.Failure()) co_return;  // what is not written is not announced
  for (const PendingTrackUnlock& unlock : discarded) TellDiscarded(unlock);
}

void BattlePassService::TellDiscarded(const PendingTrackUnlock& unlock) const {
  const std::string failure = base::Format(
      "OnPendingUnlockDiscarded subscriber threw for BattlePassDiscardedUnlock(container={}, track={}, instance={}); "
      "it "
      "stays in the discarded list.",
      unlock.ContainerId, unlock.TrackId, unlock.InstanceId);
  RaiseLogged(OnPendingUnlockDiscarded, BattlePassLog(), failure.c_str(), unlock);
}

// Forgets seasons that are over, and containers that are no longer listed. Gives the unlocks that went with them.
std::vector<PendingTrackUnlock> BattlePassService::Prune(const std::vector<Mapping>& listed,
                                                         const std::vector<Mapping>& bindable) {
  const auto data = caches_->Get<BattlePassDataCache>();
  const auto pending = caches_->Get<BattlePassPendingUnlockCache>();
  if (!data || !pending) return {};
  if (!bindable.empty()) {
    const std::lock_guard lock(data->Content());
    std::erase_if(data->Containers, [&](const auto& entry) { return !IsListed(entry.first, listed); });
    for (const Mapping& mapping : bindable) {
      BattlePassContainerRecord& record = data->Containers[mapping.ContainerId];
      if (record.InstanceId == mapping.InstanceId) continue;
      if (!record.InstanceId.empty()) {
        BattlePassLog().Info("Cache: container '{}' rolled over from instance '{}' to '{}'; dropped stale snapshot.",
                             mapping.ContainerId, record.InstanceId, mapping.InstanceId);
      }
      record = BattlePassContainerRecord();
      record.InstanceId = mapping.InstanceId;
    }
  }
  caches_->RequestFlush<BattlePassDataCache>();

  std::vector<PendingTrackUnlock> discarded;
  const std::lock_guard lock(pending->Content());
  std::erase_if(pending->Unlocks, [&](const PendingTrackUnlock& unlock) {
    if (IsListed(unlock.ContainerId, listed)) return false;
    discarded.push_back(unlock);
    return true;
  });
  for (const PendingTrackUnlock& unlock : discarded) {
    pending->Discarded.push_back(unlock);
    BattlePassLog().Error(
        "Container '{}' is gone: the unlock of track '{}' in instance '{}' can never be sent, and is kept among the "
        "discarded ones.",
        unlock.ContainerId, unlock.TrackId, unlock.InstanceId);
  }
  return discarded;
}

// ---- the active one ----

void BattlePassService::SetActiveContainerId(const std::string& containerId) {
  caches_->ApplyInvalidation();
  if (containerId.empty()) throw base::ArgumentError("Container id must not be empty.", "containerId");
  const Handler handler = Find(containerId);
  if (!handler) throw base::ArgumentError("Battle pass container '" + containerId + "' is not bound.", "containerId");
  chosen_ = handler;
  BattlePassLog().Info("Active battle pass container: {}", containerId);
  RaiseLogged(OnInstanceBound, BattlePassLog(), "OnInstanceBound subscriber threw; continuing.");
  AnnounceReady(handler);
}

std::string BattlePassService::ActiveContainerId() {
  caches_->ApplyInvalidation();
  const Handler active = Active();
  return active ? active->ContainerId() : "";
}

BattlePassService::Handler BattlePassService::Active() const {
  const Handler chosen = chosen_;
  return chosen ? Find(chosen->ContainerId()) : nullptr;
}

void BattlePassService::AnnounceReady(const Handler& handler) {
  if (!handler->IsInitialized() || handler->WasAnnounced.exchange(true)) return;
  RaiseLogged(OnActiveContainerReady, BattlePassLog(), "OnActiveContainerReady subscriber threw; continuing.");
}

base::SharedTask<sdk::Result<BattlePassSyncResult, BattlePassError>> BattlePassService::SyncAsync(
    std::map<std::string, int> balance, base::CancellationToken token) {
  if (!needs_->isOnlineReady()) {
    co_return sdk::Error(BattlePassError::NotReady,
                         std::string("User is not authenticated to Nakama or the Battle Pass client is not ready."));
  }
  caches_->ApplyInvalidation();
  const Handler handler = Active();
  if (!handler) {
    throw base::InvalidOperation(
        "No battle pass instance is bound. Call BindContainerIds + SetActiveContainerId first.");
  }
  const auto result = co_await handler->SyncAsync(std::move(balance), token).Anywhere();
  caches_->ApplyInvalidation();
  if (result.IsFailure()) co_return result;
  if (const Handler active = Active(); active && active->IsInitialized()) {  // maybe another one by now
    AnnounceInitialized();
    AnnounceReady(active);
  }
  if (!result.Value().FromCache) RaiseLogged(OnSynced, BattlePassLog(), "OnSynced subscriber threw; continuing.");
  co_return result;
}

void BattlePassService::NotifyFinishedBattlePassDetected() {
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
