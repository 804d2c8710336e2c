#pragma once
#include <algorithm>
#include <functional>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "base/SharedSemaphore.h"
#include "sdk/core/LogCategory.h"
#include "server/liveops/LiveOpsTexts.h"
#include "server/storage/StorageSignals.h"

namespace server {

// The storage objects of one live feature. They are loaded together when first needed. They are dropped together when
// they belong to another account or the storage was reset; the old account's objects are neither used nor written after
// that. Thread-safe; call without holding a lock.
class LiveOpsCaches : public std::enable_shared_from_this<LiveOpsCaches> {
 public:
  // `lose` drops everything that was built on the objects. It runs under the lock, before the objects can be loaded
  // again; the function that it returns does the rest of the work, after the lock is released. `announceLoss` tells
  // subscribers, after the reason was logged.
  using Lose = std::function<std::function<void()>()>;
  static std::shared_ptr<LiveOpsCaches> Create(const LiveOpsTexts& texts, const sdk::LogCategory& log,
                                               std::shared_ptr<IStorageService> storage,
                                               std::vector<LiveOpsStored> classes, Lose lose,
                                               std::function<void()> announceLoss);

  // Call once after Create: a load is then repeated if the storage invalidates any class during the load. By default,
  // the invalidation must name a class of this feature, but the storage does not name classes that are being loaded.
  void HeedEveryInvalidation();

  const LiveOpsTexts& Texts() const { return texts_; }
  static std::string SignedInPlayer();  // empty if no player is signed in
  std::string PlayerId() const;         // the owner of the objects; empty until they are loaded for a signed-in player

  // Waits until earlier work has ended and its changes are written, then loads the objects, and then runs `work`. While
  // `work` runs, this class keeps the objects in memory, but a sign-out may delete their data: check AreGone after each
  // wait. After CloseAsync `work` finds no objects. The task ends cancelled if another player signs in before `work`
  // begins.
  // `isDone` is asked as soon as earlier work has ended. If it returns true, `work` is skipped. It is not asked if the
  // objects may have to be dropped first.
  base::FreeTask<> RunAsync(std::function<base::SharedTask<>()> work, std::function<bool()> isDone = nullptr);
  bool AreGone() const;

  template <class T>
  std::shared_ptr<T> Get() const {  // null before the objects are loaded and after they were dropped
    return std::static_pointer_cast<T>(Find(StorageType::Of<T>()));
  }
  template <class T>
  void RequestCacheFlush() {  // writes soon; failures are logged
    StartFlushing({StorageType::Of<T>()});
  }
  // Fails if the write fails. Ends without a write if the object is gone, or if its file could not be read.
  template <class T>
  base::FreeTask<> FlushCacheImmediatelyAsync() {
    return FlushCacheImmediatelyAsync(StorageType::Of<T>());
  }
  base::FreeTask<> FlushedAsync() const;  // ends when everything requested so far is written or has failed

  // Take a hold before raising an event about a change that is not written yet. A subscriber may end the feature, or
  // bind its containers again; both wait until every hold is released.
  std::shared_ptr<const void> Hold();
  base::FreeTask<> ReleasedAsync() const;  // ends when every hold is released

  // Drops the objects if an invalidation requires it. Call before each use of anything built on them.
  void ApplyPendingInvalidation();
  // Call when the storage was reset. The next ApplyPendingInvalidation then drops the objects if they are no longer
  // valid, or in any case if `forceTeardown` is true. Set `subscribeAgain` if the storage has lost its subscribers.
  void DropCachesForStorageReset(bool forceTeardown, bool subscribeAgain);
  base::FreeTask<> CloseAsync();  // waits for the last work and for every hold; does not call `lose`

 private:
  LiveOpsCaches(const LiveOpsTexts& texts, const sdk::LogCategory& log, std::shared_ptr<IStorageService> storage,
                std::vector<LiveOpsStored> classes, Lose lose, std::function<void()> announceLoss);
  using Object = std::shared_ptr<IStorageObject>;
  void HandleStorageInvalidated(const std::vector<StorageType>& types);
  base::FreeTask<> LoadAndRunAsync(std::function<base::SharedTask<>()> work, std::string playerId);
  bool AreGoodFor(const std::string& playerId) const;
  base::FreeTask<> EnsureCachesLoadedAsync();
  base::FreeTask<bool> LoadCachesAsync(bool isLastTry);
  Object Find(StorageType type) const;
  bool IsAnyDeleted() const;                        // call with the lock held
  void StartFlushing(std::set<StorageType> types);  // writes these types, and those that could not be written before
  base::FreeTask<> FlushCacheImmediatelyAsync(StorageType type);
  base::FreeTask<> FlushLoopAsync(base::SharedCompletion<> written);
  base::FreeTask<bool> FlushOrLogAsync(StorageType type);
  std::set<StorageType> TakeWanted();

  const LiveOpsTexts& texts_;
  const sdk::LogCategory& log_;
  const std::shared_ptr<IStorageService> storage_;
  const std::vector<LiveOpsStored> classes_;
  const Lose lose_;
  const std::function<void()> announceLoss_;
  std::unique_ptr<StorageInvalidationSubscription> subscription_;
  base::SharedSemaphore turn_{1};

  mutable std::mutex mutex_;
  std::string playerId_;
  std::map<StorageType, Object> objects_;
  std::set<StorageType> unread_;  // types whose file exists but could not be read: it must not be overwritten
  std::set<StorageType> wanted_;  // types waiting to be written
  // Types that could not be written; tried again with the next request or work, and in CloseAsync.
  std::set<StorageType> failed_;
  base::SharedTask<> flushing_;
  bool isFlushing_ = false, isInvalid_ = false, isReset_ = false, isInUse_ = false;
  bool heedsEveryInvalidation_ = false;
  bool areAnothers_ = false;  // another player has signed in
  bool isNobodys_ = false;    // no player was signed in during the load: the next work loads the objects again
  const base::CancellationSource closing_;
  struct Held;
  std::weak_ptr<Held> held_;
  base::SharedTask<> released_;  // ends when the current holds are released; done if there are none
};

// Removes all entries whose container is not in `containerIds`, and returns how many were removed.
template <class T>
std::size_t PruneSidecar(std::map<std::string, T>& byContainer, const std::vector<std::string>& containerIds) {
  return std::erase_if(byContainer, [&](const auto& entry) {
    return std::find(containerIds.begin(), containerIds.end(), entry.first) == containerIds.end();
  });
}

}  // namespace server
