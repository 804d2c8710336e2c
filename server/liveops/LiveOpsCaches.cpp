#include "server/liveops/LiveOpsCaches.h"

#include <algorithm>

#include "sdk/core/AsyncExtensions.h"

namespace server {

std::string JoinedIds(const std::vector<std::string>& ids) {
  std::string text;
  for (const std::string& id : ids) text += (text.empty() ? "" : ", ") + id;
  return text;
}

static constexpr int patience = 5;  // loads in a row that a change of the account makes useless

std::shared_ptr<LiveOpsCaches> LiveOpsCaches::Create(std::string title, const sdk::LogCategory& log,
                                                     std::shared_ptr<IStorageService> storage,
                                                     std::vector<StorageType> types, std::function<void()> lost) {
  const std::shared_ptr<LiveOpsCaches> caches(
      new LiveOpsCaches(std::move(title), log, std::move(storage), std::move(types), std::move(lost)));
  const auto invalidate = [weak = std::weak_ptr(caches)](const std::vector<StorageType>& changed) {
    const auto known = weak.lock();
    if (!known) return;
    const auto isOurs = [&](StorageType type) { return std::ranges::find(known->types_, type) != known->types_.end(); };
    const std::lock_guard lock(known->mutex_);
    // The storage does not know, and so does not name, what stands in for a file that it could not read.
    const bool isCertain = known->unread_.empty() && !changed.empty();
    if (isCertain && std::ranges::none_of(changed, isOurs)) return;
    known->isInvalid_ = true;
  };
  caches->subscription_ = std::make_unique<StorageInvalidationSubscription>(caches->storage_, invalidate);
  return caches;
}

LiveOpsCaches::LiveOpsCaches(std::string title, const sdk::LogCategory& log, std::shared_ptr<IStorageService> storage,
                             std::vector<StorageType> types, std::function<void()> lost)
    : title_(std::move(title)),
      log_(log),
      storage_(std::move(storage)),
      types_(std::move(types)),
      lost_(std::move(lost)) {}

// ---- use ----

base::SharedTask<> LiveOpsCaches::RunAsync(std::function<base::SharedTask<>()> work) {
  co_await turn_.Enter().Anywhere();
  const base::SharedTask<> running = LoadAndRunAsync(std::move(work));
  co_await base::Settled(running).Anywhere();
  {
    const std::lock_guard lock(mutex_);
    isInUse_ = false;
  }
  ApplyInvalidation();
  turn_.Leave();
  if (running.Failure()) std::rethrow_exception(running.Failure());
}

base::SharedTask<> LiveOpsCaches::LoadAndRunAsync(std::function<base::SharedTask<>()> work) {
  for (int discarded = 0; !co_await LoadAsync().Anywhere();) {
    if (++discarded < patience) continue;
    throw base::InvalidOperation(base::Format(
        "{} cache load was discarded by storage invalidations {} times in a row; aborting. Retry once storage settles.",
        title_, patience));
  }
  co_await work().Anywhere();
}

std::string LiveOpsCaches::Described() const { return title_ + (types_.size() > 1 ? " caches were" : " cache was"); }

// False when it is worth another try: the account has changed meanwhile, or the storage is busy with the server.
base::SharedTask<bool> LiveOpsCaches::LoadAsync() {
  ApplyInvalidation();
  {
    const std::lock_guard lock(mutex_);
    isInUse_ = !objects_.empty();
    if (isInUse_) co_return true;
    isInvalid_ = isReset_ = false;  // what is loaded from now on is good
  }
  std::map<StorageType, Object> loaded;
  std::set<StorageType> unread;
  for (const StorageType type : types_) {
    const auto loading = storage_->LoadAsync(type);
    co_await base::Settled(loading).Anywhere();
    const auto* notReady = base::As<StorageNotReadyException>(loading.Failure());
    if (notReady && notReady->Reason == StorageNotReadyReason::Resyncing) co_return false;
    if (notReady || loading.WasCancelled()) std::rethrow_exception(loading.Failure());
    if (loading.HasFailed()) {
      const std::string why = base::Describe(loading.Failure());
      if (type == types_.back()) {
        log_.Warn("Failed to load data cache: {}", why);
      } else {
        log_.Warn("Failed to load {}: {}", type.Name(), why);
      }
      unread.insert(type);
    }
    loaded[type] = loading.HasSucceeded() ? loading.Result() : type.Create();
  }
  const std::lock_guard lock(mutex_);
  objects_ = std::move(loaded);
  unread_ = std::move(unread);
  if (isInvalid_ || IsAnyDeleted()) {
    log_.Info(
        "Discarding a {}cache load that started before a storage invalidation; the awaiting caller reloads it before "
        "returning.",
        types_.size() > 1 ? "" : title_ + " ");
    log_.Info("Storage was invalidated while a {} cache load was in flight; that load is discarded and retried.",
              title_);
    objects_.clear();
    isInvalid_ = isReset_ = false;
    co_return false;
  }
  isInUse_ = true;
  co_return true;
}

LiveOpsCaches::Object LiveOpsCaches::Find(StorageType type) const {
  const std::lock_guard lock(mutex_);
  const auto found = objects_.find(type);
  return found != objects_.end() ? found->second : nullptr;
}

// ---- another account ----

bool LiveOpsCaches::IsAnyDeleted() const {
  return std::ranges::any_of(objects_, [](const auto& entry) { return entry.second->IsDeleted(); });
}

bool LiveOpsCaches::AreGone() const {
  const std::lock_guard lock(mutex_);
  return objects_.empty() || IsAnyDeleted();
}

void LiveOpsCaches::ApplyInvalidation() {
  {
    const std::lock_guard lock(mutex_);
    if (!(isInvalid_ || IsAnyDeleted()) || isInUse_ || objects_.empty()) return;
    const bool isReset = std::exchange(isReset_, false);
    isInvalid_ = false;
    if (!isReset && !IsAnyDeleted() && unread_.empty()) {
      log_.Info(
          "Storage was invalidated, but the {} loaded after the wipe and {} still live; keeping the current bindings.",
          Described(), types_.size() > 1 ? "are" : "is");
      return;
    }
    objects_.clear();
    wanted_.clear();
    if (isReset) {
      log_.Info(
          "Storage reset (logout or local data clear): dropped the {} bindings and caches; the next bind loads "
          "them again.",
          title_);
    } else {
      std::string module = title_ + "Module";
      std::erase(module, ' ');
      log_.Error(
          "Storage was invalidated (account link/switch) and the {} deleted: dropped all bindings and handlers. Call "
          "{}.InitializeAfterAuthenticationAsync again (or BindContainerIds) to continue with the new owner.",
          Described(), module);
    }
  }
  lost_();
}

void LiveOpsCaches::OnStorageCleared(StorageClearReason reason) {
  {
    const std::lock_guard lock(mutex_);
    isInvalid_ = true;
    if (reason != StorageClearReason::LogoutEnded) isReset_ = true;
  }
  if (reason != StorageClearReason::LogoutStarted) subscription_->Rearm();
}

base::SharedTask<> LiveOpsCaches::CloseAsync() {
  co_await turn_.Enter().Anywhere();
  co_await FlushedAsync().Anywhere();
  subscription_->Dispose();
  {
    const std::lock_guard lock(mutex_);
    objects_.clear();
    wanted_.clear();
  }
  turn_.Leave();
}

// ---- writing ----

void LiveOpsCaches::RequestFlush(StorageType type) {
  const base::SharedCompletion<> written;
  {
    const std::lock_guard lock(mutex_);
    if (objects_.empty()) return;
    wanted_.insert(type);
    if (std::exchange(isFlushing_, true)) return;
    flushing_ = written.Task();
  }
  sdk::Forget(FlushLoopAsync(written));
}

std::set<StorageType> LiveOpsCaches::TakeWanted() {
  const std::lock_guard lock(mutex_);
  isFlushing_ = !wanted_.empty();
  return std::exchange(wanted_, {});
}

base::SharedTask<> LiveOpsCaches::FlushLoopAsync(base::SharedCompletion<> written) {
  for (std::set<StorageType> wanted = TakeWanted(); !wanted.empty(); wanted = TakeWanted()) {
    for (const StorageType type : wanted) {
      const base::SharedTask<> writing = FlushNowAsync(type);
      co_await base::Settled(writing).Anywhere();
      if (writing.WasCancelled()) {
        log_.Info(
            "Cache flush cancelled; coordinator stops without retrying. Pending writes will be picked up by the next "
            "RequestCacheFlush call.");
      } else if (writing.Failure()) {
        log_.Warn("Cache flush failed: {}", base::Describe(writing.Failure()));
      }
    }
  }
  written.TrySucceed();
}

base::SharedTask<> LiveOpsCaches::FlushNowAsync(StorageType type) {
  Object object = Find(type);
  {
    const std::lock_guard lock(mutex_);
    if (unread_.contains(type)) object = nullptr;
  }
  if (object && !object->IsDeleted()) co_await storage_->Flush(object).Anywhere();
}

base::SharedTask<> LiveOpsCaches::FlushedAsync() const {
  base::SharedTask<> flushing;
  {
    const std::lock_guard lock(mutex_);
    flushing = flushing_;
  }
  if (flushing) co_await base::Settled(flushing).Anywhere();
}

}  // namespace server
