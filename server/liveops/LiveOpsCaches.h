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

// What a live feature keeps on the device: a few storage objects that are loaded together when they are first needed,
// and given up together when they belong to another account or the storage was reset. Nothing of the old account is
// used or written from then on. From any thread; call it without a lock of your own.
class LiveOpsCaches : public std::enable_shared_from_this<LiveOpsCaches> {
 public:
  // `lose` takes away all that was made of the objects, before anybody can load them again, and gives the rest of that
  // work, which nobody has to wait for. `announceLoss` tells others, when the log has the reason.
  using Lose = std::function<std::function<void()>()>;
  static std::shared_ptr<LiveOpsCaches> Create(const LiveOpsTexts& texts, const sdk::LogCategory& log,
                                               std::shared_ptr<IStorageService> storage,
                                               std::vector<LiveOpsStored> classes, Lose lose,
                                               std::function<void()> announceLoss);

  // From now on an invalidation counts, too, when it names other classes only: one that comes while these are loaded
  // does not name them yet.
  void HeedEveryInvalidation();

  const LiveOpsTexts& Texts() const { return texts_; }
  static std::string SignedInPlayer();  // empty when there is none
  std::string PlayerId() const;         // whose objects these are; empty when nobody has signed in yet

  // Runs the work when earlier work has ended, what that has changed is written, and the objects are there; in this
  // order, since the account may change during a write. Meanwhile they are not given up, but they may turn out to be
  // deleted: ask AreGone after each wait. After CloseAsync the work finds none. Ends cancelled when another player has
  // signed in before the work could begin. `isDone` is asked as soon as earlier work has ended, unless the objects may
  // have to be given up: then there is none, and nothing to wait for.
  base::SharedTask<> RunAsync(std::function<base::SharedTask<>()> work, std::function<bool()> isDone = nullptr);
  bool AreGone() const;

  template <class T>
  std::shared_ptr<T> Get() const {  // none until they are loaded, and when they were given up
    return std::static_pointer_cast<T>(Find(StorageType::Of<T>()));
  }
  template <class T>
  void RequestCacheFlush() {  // soon; failures are logged
    StartFlushing({StorageType::Of<T>()});
  }
  template <class T>
  base::SharedTask<> FlushCacheImmediatelyAsync() {  // fails when the storage could not write it
    return FlushCacheImmediatelyAsync(StorageType::Of<T>());
  }
  base::SharedTask<> FlushedAsync() const;  // whatever was requested

  // Kept by whoever changes the objects and tells somebody of it before all of that is written: who hears of it may end
  // the feature or bind it anew, which waits until nobody keeps this any more.
  std::shared_ptr<const void> Hold();
  base::SharedTask<> ReleasedAsync() const;  // nobody keeps it; ended at once when nobody does

  // Gives the objects up when they have to be; asked before each use of what was made of them.
  void ApplyPendingInvalidation();
  // The storage was reset. With `forceTeardown` they are given up even when they are still good; with `subscribeAgain`
  // the storage has forgotten who listens to it.
  void DropCachesForStorageReset(bool forceTeardown, bool subscribeAgain);
  base::SharedTask<> CloseAsync();  // after the last work and Hold; not `lose`

 private:
  LiveOpsCaches(const LiveOpsTexts& texts, const sdk::LogCategory& log, std::shared_ptr<IStorageService> storage,
                std::vector<LiveOpsStored> classes, Lose lose, std::function<void()> announceLoss);
  using Object = std::shared_ptr<IStorageObject>;
  void HandleStorageInvalidated(const std::vector<StorageType>& types);
  base::SharedTask<> LoadAndRunAsync(std::function<base::SharedTask<>()> work, std::string playerId);
  bool AreGoodFor(const std::string& playerId) const;
  base::SharedTask<> EnsureCachesLoadedAsync();
  base::SharedTask<bool> LoadCachesAsync(bool isLastTry);
  Object Find(StorageType type) const;
  bool IsAnyDeleted() const;                        // with the lock
  void StartFlushing(std::set<StorageType> types);  // of these, and of what could not be flushed before
  base::SharedTask<> FlushCacheImmediatelyAsync(StorageType type);
  base::SharedTask<> FlushLoopAsync(base::SharedCompletion<> written);
  base::SharedTask<bool> FlushOrLogAsync(StorageType type);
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
  std::set<StorageType> unread_;  // there is a file that could not be read now: it must not be overwritten
  std::set<StorageType> wanted_;  // to be flushed
  std::set<StorageType> failed_;  // could not be flushed: again with the next request or work, and at the end
  base::SharedTask<> flushing_;
  bool isFlushing_ = false, isInvalid_ = false, isReset_ = false, isInUse_ = false;
  bool heedsEveryInvalidation_ = false;
  bool areAnothers_ = false;  // since another player has signed in
  bool isNobodys_ = false;    // nobody was signed in when they were needed: the next work loads them anew
  const base::CancellationSource closing_;
  struct Held;
  std::weak_ptr<Held> held_;
  base::SharedTask<> released_;  // by all who hold it now, or held it last
};

// Drops what a map by containers has of others, and gives how many those were.
template <class T>
std::size_t PruneSidecar(std::map<std::string, T>& byContainer, const std::vector<std::string>& containerIds) {
  return std::erase_if(byContainer, [&](const auto& entry) {
    return std::find(containerIds.begin(), containerIds.end(), entry.first) == containerIds.end();
  });
}

}  // namespace server
