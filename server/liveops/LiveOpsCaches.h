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
#include "server/storage/StorageSignals.h"

namespace server {

// What a live feature keeps on the device: a few storage objects that are loaded together when they are first needed,
// and given up together when they belong to another account or the storage was reset. Nothing of the old account is
// used or written from then on. From any thread; call it without a lock of your own.
class LiveOpsCaches : public std::enable_shared_from_this<LiveOpsCaches> {
 public:
  // `lost` drops all that was made of the objects. The title is for the log: "Battle Pass".
  static std::shared_ptr<LiveOpsCaches> Create(std::string title, const sdk::LogCategory& log,
                                               std::shared_ptr<IStorageService> storage, std::vector<StorageType> types,
                                               std::function<void()> lost);

  // Runs the work when earlier work has ended and the objects are there. Meanwhile they are not given up, but they may
  // turn out to be deleted: ask AreGone after each wait.
  base::SharedTask<> RunAsync(std::function<base::SharedTask<>()> work);
  bool AreGone() const;
  std::string Described() const;  // for the log: "Battle Pass caches were"

  template <class T>
  std::shared_ptr<T> Get() const {  // none until they are loaded, and when they were given up
    return std::static_pointer_cast<T>(Find(StorageType::Of<T>()));
  }
  template <class T>
  void RequestFlush() {  // soon; failures are logged
    RequestFlush(StorageType::Of<T>());
  }
  template <class T>
  base::SharedTask<> FlushNowAsync() {
    return FlushNowAsync(StorageType::Of<T>());
  }
  base::SharedTask<> FlushedAsync() const;  // whatever was requested

  // Gives the objects up when they have to be; asked before each use of what was made of them.
  void ApplyInvalidation();
  void OnStorageCleared(StorageClearReason reason);
  base::SharedTask<> CloseAsync();  // after the last work; not `lost`

 private:
  LiveOpsCaches(std::string title, const sdk::LogCategory& log, std::shared_ptr<IStorageService> storage,
                std::vector<StorageType> types, std::function<void()> lost);
  using Object = std::shared_ptr<IStorageObject>;
  base::SharedTask<> LoadAndRunAsync(std::function<base::SharedTask<>()> work);
  base::SharedTask<bool> LoadAsync();
  Object Find(StorageType type) const;
  bool IsAnyDeleted() const;  // with the lock
  void RequestFlush(StorageType type);
  base::SharedTask<> FlushNowAsync(StorageType type);
  base::SharedTask<> FlushLoopAsync(base::SharedCompletion<> written);
  std::set<StorageType> TakeWanted();

  const std::string title_;
  const sdk::LogCategory& log_;
  const std::shared_ptr<IStorageService> storage_;
  const std::vector<StorageType> types_;
  const std::function<void()> lost_;
  std::unique_ptr<StorageInvalidationSubscription> subscription_;
  base::SharedSemaphore turn_{1};

  mutable std::mutex mutex_;
  std::map<StorageType, Object> objects_;
  std::set<StorageType> unread_;  // there is a file that could not be read now: it must not be overwritten
  std::set<StorageType> wanted_;  // to be flushed
  base::SharedTask<> flushing_;
  bool isFlushing_ = false, isInvalid_ = false, isReset_ = false, isInUse_ = false;
};

std::string JoinedIds(const std::vector<std::string>& ids);  // for the log: "a, b"

// Drops what a map by containers has of others, and gives how many those were.
template <class T>
std::size_t KeepOnly(std::map<std::string, T>& byContainer, const std::vector<std::string>& containerIds) {
  return std::erase_if(byContainer, [&](const auto& entry) {
    return std::find(containerIds.begin(), containerIds.end(), entry.first) == containerIds.end();
  });
}

}  // namespace server
