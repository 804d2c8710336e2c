#include "server/liveops/battlepass/BattlePassService.h"

#include <algorithm>

#include "server/liveops/battlepass/BattlePassLogger.h"

namespace server {
ENUM_NAMES(BattlePassError, Success, NotReady, Cancelled, RequestFailed, InvalidArgument)

std::shared_ptr<BattlePassService> BattlePassService::Create(BattlePassNeeds needs,
                                                             std::shared_ptr<IStorageService> storage) {
  const std::shared_ptr<BattlePassService> service(
      new BattlePassService(std::make_shared<const BattlePassNeeds>(std::move(needs))));
  const auto lost = [weak = std::weak_ptr(service)] {
    const auto known = weak.lock();
    if (!known) return;
    known->Replace({});
    known->OnContainersChanged.Raise();
  };
  service->caches_ = LiveOpsCaches::Create(
      "Battle Pass", BattlePassLog(), std::move(storage),
      {StorageType::Of<BattlePassDataCache>(), StorageType::Of<BattlePassPendingUnlockCache>()}, lost);
  return service;
}

// ---- the containers ----

IBattlePassService::ContainerMap BattlePassService::Containers() {
  caches_->ApplyInvalidation();
  const std::lock_guard lock(mutex_);
  return {handlers_.begin(), handlers_.end()};
}

std::vector<std::string> BattlePassService::BoundContainerIds() {
  caches_->ApplyInvalidation();
  const std::lock_guard lock(mutex_);
  std::vector<std::string> ids;
  for (const Mapping& mapping : bound_) ids.push_back(mapping.ContainerId);
  return ids;
}

// Late answers must not change what the next ones begin with.
void BattlePassService::StopHandlers() {
  std::map<std::string, Handler> handlers;
  {
    const std::lock_guard lock(mutex_);
    handlers = handlers_;
  }
  for (const auto& [id, handler] : handlers) handler->Shutdown();
}

void BattlePassService::Replace(std::vector<Mapping> mappings) {
  StopHandlers();
  std::map<std::string, Handler> handlers;
  for (const Mapping& mapping : mappings) {
    handlers[mapping.ContainerId] = std::make_shared<BattlePassContainerHandler>(
        mapping, needs_, caches_, [weak = weak_from_this()](const PendingTrackUnlock& unlock) {
          if (const auto known = weak.lock()) known->OnPendingUnlockDiscarded.Raise(unlock);
        });
  }
  const std::lock_guard lock(mutex_);
  std::swap(handlers, handlers_);
  bound_ = std::move(mappings);
  announced_.clear();
  hasInitialized_ = false;
  if (!handlers_.contains(activeContainerId_)) activeContainerId_.clear();
}

base::SharedTask<> BattlePassService::BindContainerIds(std::vector<Mapping> mappings) {
  std::vector<Mapping> distinct;
  for (Mapping& mapping : mappings) {
    const auto isSame = [&](const Mapping& one) { return one.ContainerId == mapping.ContainerId; };
    if (!mapping.ContainerId.empty() && std::ranges::none_of(distinct, isSame)) distinct.push_back(std::move(mapping));
  }
  const auto bind = [self = shared_from_this(), distinct] { return self->BindAsync(distinct); };
  co_await caches_->RunAsync(bind).Anywhere();
}

base::SharedTask<> BattlePassService::BindKeptAsync() {
  const auto bind = [this] {
    std::multimap<base::Date, Mapping, std::greater<>> kept;  // by their latest sync
    if (const auto cache = caches_->Get<BattlePassDataCache>()) {
      const std::lock_guard lock(cache->Content());
      for (const auto& [id, record] : cache->Containers) {
        kept.insert({record.LastSyncTrustedAtUtc, {id, record.InstanceId}});
      }
    }
    std::vector<Mapping> mappings;
    for (const auto& [syncedAt, mapping] : kept) mappings.push_back(mapping);
    return mappings.empty() ? base::AllOf({}) : BindAsync(std::move(mappings));
  };
  co_await caches_->RunAsync(bind).Anywhere();
}

// A container without an instance is bound with the one that it had last, or not at all; its data stays.
std::vector<IBattlePassService::Mapping> BattlePassService::WithKnownInstances(
    const std::vector<Mapping>& mappings) const {
  const auto cache = caches_->Get<BattlePassDataCache>();
  std::vector<Mapping> bindable;
  for (Mapping mapping : mappings) {
    if (mapping.InstanceId.empty() && cache) {
      const std::lock_guard lock(cache->Content());
      const auto known = cache->Containers.find(mapping.ContainerId);
      if (known != cache->Containers.end()) mapping.InstanceId = known->second.InstanceId;
    }
    if (mapping.InstanceId.empty()) {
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

base::SharedTask<> BattlePassService::BindAsync(std::vector<Mapping> mappings) {
  const std::vector<Mapping> bindable = WithKnownInstances(mappings);
  const bool hasMore = HasUnlocksBeside(mappings);
  {
    const std::lock_guard lock(mutex_);
    if (isShutDown_ || (bindable == bound_ && !hasMore)) co_return;
  }
  co_await caches_->FlushedAsync().Anywhere();
  if (caches_->AreGone()) {
    BattlePassLog().Warn(
        "BindContainerIds aborted: the Battle Pass caches were deleted mid-bind (account link/switch).");
    co_return;
  }
  StopHandlers();
  const std::vector<PendingTrackUnlock> discarded = Prune(mappings, bindable);
  Replace(bindable);
  bool isWritten = true;
  if (!discarded.empty()) {
    const base::SharedTask<> writing = caches_->FlushNowAsync<BattlePassPendingUnlockCache>();
    co_await base::Settled(writing).Anywhere();
    isWritten = writing.HasSucceeded();
  }
  OnContainersChanged.Raise();
  if (!isWritten) co_return;  // what is not written is not announced
  for (const PendingTrackUnlock& unlock : discarded) OnPendingUnlockDiscarded.Raise(unlock);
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
  {
    const std::lock_guard lock(mutex_);
    if (!handlers_.contains(containerId)) {
      throw base::ArgumentError("Battle pass container '" + containerId + "' is not bound.", "containerId");
    }
    activeContainerId_ = containerId;
  }
  BattlePassLog().Info("Active battle pass container: {}", containerId);
  OnInstanceBound.Raise();
  AnnounceReady(Active());
}

std::string BattlePassService::ActiveContainerId() {
  caches_->ApplyInvalidation();
  const std::lock_guard lock(mutex_);
  return activeContainerId_;
}

BattlePassService::Handler BattlePassService::Active() const {
  const std::lock_guard lock(mutex_);
  const auto found = handlers_.find(activeContainerId_);
  return found != handlers_.end() ? found->second : nullptr;
}

void BattlePassService::AnnounceReady(const Handler& handler) {
  if (!handler || !handler->IsInitialized()) return;
  bool isNew = false;
  {
    const std::lock_guard lock(mutex_);
    isNew = announced_.insert(handler->ContainerId()).second;
  }
  if (isNew) OnActiveContainerReady.Raise();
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
  if (result.IsFailure() || handler != Active()) co_return result;
  bool isFirst = false;
  {
    const std::lock_guard lock(mutex_);
    isFirst = !std::exchange(hasInitialized_, true);
  }
  if (isFirst) OnInitialized.Raise();
  AnnounceReady(handler);
  if (!result.Value().FromCache) OnSynced.Raise();
  co_return result;
}

void BattlePassService::NotifyFinishedBattlePassDetected() {
  const Handler handler = Active();
  if (const auto data = handler ? handler->CurrentData() : nullptr) {
    BattlePassLog().Info("Finished battle pass detected for container {}", handler->ContainerId());
    OnFinishedBattlePassDetected.Raise(*data);
  } else {
    BattlePassLog().Warn("NotifyFinishedBattlePassDetected called but CurrentData is null");
  }
}

// ---- the end ----

base::SharedTask<> BattlePassService::ApplyEmptyOnlineSnapshotAsync(base::CancellationToken token) {
  token.ThrowIfCancelled();
  const auto forget = [caches = caches_]() -> base::SharedTask<> {
    const auto data = caches->Get<BattlePassDataCache>();
    {
      const std::lock_guard lock(data->Content());
      if (data->Containers.empty()) co_return;
      data->Containers.clear();
    }
    co_await caches->FlushNowAsync<BattlePassDataCache>().Anywhere();
  };
  co_await caches_->RunAsync(forget).Anywhere();
}

base::SharedTask<> BattlePassService::ShutdownAsync() {
  {
    const std::lock_guard lock(mutex_);
    isShutDown_ = true;
  }
  co_await caches_->CloseAsync().Anywhere();
  Replace({});
}

}  // namespace server
