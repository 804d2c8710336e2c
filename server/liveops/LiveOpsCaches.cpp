#include "server/liveops/LiveOpsCaches.h"

#include <algorithm>

#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/core/INakamaServer.h"

namespace server {

static constexpr int patience = 5;  // attempts to load in a row that may be interrupted by a change of the account

std::shared_ptr<LiveOpsCaches> LiveOpsCaches::Create(const LiveOpsTexts& texts, const sdk::LogCategory& log,
                                                     std::shared_ptr<IStorageService> storage,
                                                     std::vector<LiveOpsStored> classes, Lose lose,
                                                     std::function<void()> announceLoss) {
  const std::shared_ptr<LiveOpsCaches> caches(
      new LiveOpsCaches(texts, log, std::move(storage), std::move(classes), std::move(lose), std::move(announceLoss)));
  const auto invalidate = [weak = std::weak_ptr(caches)](const std::vector<StorageType>& types) {
    if (const auto known = weak.lock()) known->HandleStorageInvalidated(types);
  };
  caches->subscription_ = std::make_unique<StorageInvalidationSubscription>(caches->storage_, invalidate);
  return caches;
}

LiveOpsCaches::LiveOpsCaches(const LiveOpsTexts& texts, const sdk::LogCategory& log,
                             std::shared_ptr<IStorageService> storage, std::vector<LiveOpsStored> classes, Lose lose,
                             std::function<void()> announceLoss)
    : texts_(texts),
      log_(log),
      storage_(std::move(storage)),
      classes_(std::move(classes)),
      lose_(std::move(lose)),
      announceLoss_(std::move(announceLoss)) {}

void LiveOpsCaches::HeedEveryInvalidation() {
  const std::lock_guard lock(mutex_);
  heedsEveryInvalidation_ = true;
}

void LiveOpsCaches::HandleStorageInvalidated(const std::vector<StorageType>& types) {
  const auto isOurs = [&](const LiveOpsStored& one) { return std::ranges::find(types, one.type) != types.end(); };
  const std::lock_guard lock(mutex_);
  // The storage names no object that stands in for an unreadable file, so any invalidation may concern it.
  const bool isCertain = unread_.empty() && !types.empty() && !heedsEveryInvalidation_;
  if (!isCertain || std::ranges::any_of(classes_, isOurs)) isInvalid_ = true;
}

// ---- use ----

static bool AreTwo(const std::string& player, const std::string& other) {
  return !player.empty() && !other.empty() && player != other;
}

base::FreeTask<> LiveOpsCaches::RunAsync(std::function<base::SharedTask<>()> work, std::function<bool()> isDone) {
  const std::string playerId = SignedInPlayer();
  co_await turn_.Enter();
  if (isDone && AreGoodFor(playerId) && isDone()) {
    StartFlushing({});
    turn_.Leave();
    co_return;
  }
  const auto running = co_await base::Settled(LoadAndRunAsync(std::move(work), playerId));
  {
    const std::lock_guard lock(mutex_);
    isInUse_ = false;
  }
  ApplyPendingInvalidation();
  turn_.Leave();
  if (running.Failure()) std::rethrow_exception(running.Failure());
}

base::FreeTask<> LiveOpsCaches::LoadAndRunAsync(std::function<base::SharedTask<>()> work, std::string playerId) {
  co_await FlushedAsync();
  co_await EnsureCachesLoadedAsync();
  StartFlushing({});
  if (AreTwo(playerId, SignedInPlayer())) throw base::Cancelled();  // the objects belong to the other player by now
  co_await work();
}

bool LiveOpsCaches::AreGoodFor(const std::string& playerId) const {
  const std::string now = SignedInPlayer();
  const std::lock_guard lock(mutex_);
  return !AreTwo(playerId, now) && !AreTwo(playerId_, now) && !isInvalid_ && !isNobodys_ && !IsAnyDeleted();
}

base::FreeTask<> LiveOpsCaches::EnsureCachesLoadedAsync() {
  for (int attempt = 1; !co_await LoadCachesAsync(attempt == patience); ++attempt) {
    if (attempt == patience) throw base::InvalidOperation(base::Format(texts_.loadGivenUp, patience));
  }
}

// Returns false if another try may help: the account has changed during the load, or the storage is synchronizing.
base::FreeTask<bool> LiveOpsCaches::LoadCachesAsync(bool isLastTry) {
  const std::string player = SignedInPlayer();
  {
    const std::lock_guard lock(mutex_);
    // The storage may learn of the next player later than this class.
    areAnothers_ = AreTwo(playerId_, player);
    if (areAnothers_) isInvalid_ = true;
    if (std::exchange(isNobodys_, false)) isInvalid_ = isReset_ = true;
    if (!player.empty()) playerId_ = player;
  }
  ApplyPendingInvalidation();
  {
    const std::lock_guard lock(mutex_);
    isInUse_ = !objects_.empty();
    if (isInUse_ || closing_.IsCancelled()) co_return true;
    isInvalid_ = isReset_ = areAnothers_ = false;  // objects loaded from here on are valid
  }
  std::map<StorageType, Object> loaded;
  std::set<StorageType> unread;
  bool isNobodys = false;
  for (const LiveOpsStored& one : classes_) {
    const auto loading =
        co_await base::Settled(storage_->LoadAsync(one.type, closing_.Token()));  // may wait for the server
    if (closing_.IsCancelled()) co_return true;
    const auto* notReady = base::As<StorageNotReadyException>(loading.Failure());
    const bool isBusy = notReady && notReady->Reason == StorageNotReadyReason::Resyncing;
    if (isBusy && !isLastTry) co_return false;
    if (loading.WasCancelled()) std::rethrow_exception(loading.Failure());
    isNobodys = isNobodys || (notReady && !isBusy);
    if (loading.HasFailed()) {
      log_.Warn(one.loadFailed, base::Describe(loading.Failure()));
      unread.insert(one.type);
    }
    const Object object = loading.HasSucceeded() ? loading.Result() : nullptr;
    loaded[one.type] = object ? object : one.type.Create();  // a storage supplied by the game may return null
  }
  const char *interrupted = nullptr, *reason = nullptr;
  {
    const std::lock_guard lock(mutex_);
    objects_ = std::move(loaded);
    unread_ = std::move(unread);
    if (isInvalid_ || IsAnyDeleted()) {
      interrupted = isInvalid_ ? texts_.loadDiscarded : texts_.loadWasDeleted;
      reason = isReset_ ? texts_.wasReset : texts_.loadInterrupted;
      objects_.clear();
      isInvalid_ = isReset_ = false;
    }
    isInUse_ = !interrupted;
    isNobodys_ = isNobodys && !interrupted;
  }
  if (!interrupted) co_return true;
  log_.Info(interrupted);
  log_.Info(reason);
  co_return false;
}

LiveOpsCaches::Object LiveOpsCaches::Find(StorageType type) const {
  const std::lock_guard lock(mutex_);
  const auto found = objects_.find(type);
  return found != objects_.end() ? found->second : nullptr;
}

// ---- another account ----

std::string LiveOpsCaches::SignedInPlayer() {
  const auto server = sdk::MorvikTevlaServices::TryGet<INakamaServer>();
  return server ? server->UserId() : "";
}

std::string LiveOpsCaches::PlayerId() const {
  const std::lock_guard lock(mutex_);
  return playerId_;
}

bool LiveOpsCaches::IsAnyDeleted() const {
  return std::ranges::any_of(objects_, [](const auto& entry) { return entry.second->IsDeleted(); });
}

bool LiveOpsCaches::AreGone() const {
  const std::lock_guard lock(mutex_);
  return objects_.empty() || IsAnyDeleted();
}

void LiveOpsCaches::ApplyPendingInvalidation() {
  bool isReset = false, isStillLive = false;
  std::function<void()> finishLosing;
  {
    const std::lock_guard lock(mutex_);
    if (!(isInvalid_ || IsAnyDeleted()) || isInUse_ || objects_.empty()) return;
    isReset = std::exchange(isReset_, false);
    isInvalid_ = false;
    isStillLive = !isReset && !areAnothers_ && !IsAnyDeleted() && unread_.empty();
    if (!isStillLive) {
      objects_.clear();
      wanted_.clear();
      failed_.clear();
      finishLosing = lose_();
    }
  }
  if (isStillLive) return log_.Info(texts_.stillLive);
  finishLosing();
  if (isReset) {
    log_.Info(texts_.wasReset);
  } else {
    log_.Error(texts_.wasDeleted);
  }
  announceLoss_();
}

void LiveOpsCaches::DropCachesForStorageReset(bool forceTeardown, bool subscribeAgain) {
  {
    const std::lock_guard lock(mutex_);
    isInvalid_ = true;
    isReset_ = isReset_ || forceTeardown;
  }
  if (subscribeAgain) subscription_->Rearm();
}

// Shared by all holders; destroyed with the last one.
struct LiveOpsCaches::Held {
  ~Held() { ended.TrySucceed(); }
  const base::SharedCompletion<> ended;
};

std::shared_ptr<const void> LiveOpsCaches::Hold() {
  const std::lock_guard lock(mutex_);
  std::shared_ptr<Held> held = held_.lock();
  if (!held) {
    held_ = held = std::make_shared<Held>();
    released_ = held->ended.Task();
  }
  return held;
}

base::FreeTask<> LiveOpsCaches::ReleasedAsync() const {
  base::SharedTask<> released;
  {
    const std::lock_guard lock(mutex_);
    released = released_;
  }
  if (released) co_await released;
}

base::FreeTask<> LiveOpsCaches::CloseAsync() {
  closing_.Cancel();
  co_await turn_.Enter();
  co_await ReleasedAsync();
  StartFlushing({});
  co_await FlushedAsync();
  subscription_->Dispose();
  {
    const std::lock_guard lock(mutex_);
    objects_.clear();
    wanted_.clear();
    failed_.clear();
  }
  turn_.Leave();
}

// ---- writing ----

// Saves on the device while a flush is under way, which may have to wait for the server. The storage writes dirty
// objects to the device at once. Repeated requests cost one more write at most.
static base::FreeTask<> SaveMeanwhileAsync(std::shared_ptr<IStorageService> storage, std::set<StorageType> types) {
  bool isMarked = false;
  for (const StorageType type : types) isMarked |= storage->TryMarkDirty(type) == MarkDirtyStatus::Marked;
  if (isMarked) co_await storage->FlushDirtyNow();
}

void LiveOpsCaches::StartFlushing(std::set<StorageType> types) {
  const base::SharedCompletion<> written;
  bool isUnderWay = false;
  {
    const std::lock_guard lock(mutex_);
    if (objects_.empty()) return;
    wanted_.insert(types.begin(), types.end());
    wanted_.merge(failed_);
    failed_.clear();
    if (wanted_.empty()) return;
    isUnderWay = std::exchange(isFlushing_, true);
    if (!isUnderWay) flushing_ = written.Task();
  }
  sdk::Forget(isUnderWay ? SaveMeanwhileAsync(storage_, std::move(types)) : FlushLoopAsync(written));
}

std::set<StorageType> LiveOpsCaches::TakeWanted() {
  const std::lock_guard lock(mutex_);
  isFlushing_ = !wanted_.empty();
  return std::exchange(wanted_, {});
}

base::FreeTask<> LiveOpsCaches::FlushLoopAsync(base::SharedCompletion<> written) {
  for (std::set<StorageType> wanted = TakeWanted(); !wanted.empty(); wanted = TakeWanted()) {
    while (!wanted.empty() && co_await FlushOrLogAsync(*wanted.begin())) wanted.erase(wanted.begin());
    if (wanted.empty()) continue;
    // Cancelled: the remaining types wait for the next request, unless one has come in the meantime.
    const std::lock_guard lock(mutex_);
    const bool isWantedAgain = !wanted_.empty();
    wanted_.merge(wanted);
    if (isWantedAgain) continue;
    isFlushing_ = false;
    break;
  }
  written.TrySucceed();
}

// Returns false if the storage has cancelled the write.
base::FreeTask<bool> LiveOpsCaches::FlushOrLogAsync(StorageType type) {
  const auto writing = co_await base::Settled(FlushCacheImmediatelyAsync(type));
  if (writing.HasSucceeded()) co_return true;
  const LiveOpsStored& one = *std::ranges::find(classes_, type, &LiveOpsStored::type);
  if (writing.WasCancelled()) {
    log_.Info(one.flushCancelled);
    co_return false;
  }
  log_.Warn(one.flushFailed, base::Describe(writing.Failure()));
  co_return true;
}

base::FreeTask<> LiveOpsCaches::FlushCacheImmediatelyAsync(StorageType type) {
  Object object = Find(type);
  {
    const std::lock_guard lock(mutex_);
    if (unread_.contains(type)) object = nullptr;
  }
  if (!object || object->IsDeleted()) co_return;
  const auto writing = co_await base::Settled(storage_->Flush(object));
  if (writing.HasSucceeded() && (writing.Result().IsDurableOnDevice() || object->IsDeleted())) co_return;
  {
    const std::lock_guard lock(mutex_);
    failed_.insert(type);
  }
  const FlushResult written = writing.Result();
  throw base::IoError("The storage did not write the cache: " + base::NameOf(written.Status) + ".", written.Exception);
}

base::FreeTask<> LiveOpsCaches::FlushedAsync() const {
  base::SharedTask<> flushing;
  {
    const std::lock_guard lock(mutex_);
    flushing = flushing_;
  }
  if (flushing) co_await base::Settled(flushing);
}

}  // namespace server
