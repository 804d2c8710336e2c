#pragma once
#include <map>
#include <mutex>

#include "base/SharedSemaphore.h"
#include "base/SharedTask.h"
#include "server/storage/SyncedStorageSerializer.h"

namespace server {
struct StorageCore;

// Saves objects while the storage waits for the server. An operation that asks the server holds the storage's lock
// until the answer, which may take minutes, and a flush must wait for it. Since the program may be killed before that,
// the files are written at once. The flush still runs afterwards: it uploads the objects, and reports files that cannot
// be written.
class StorageEarlySaves {
 public:
  using Objects = std::vector<StorageObjectRef>;
  explicit StorageEarlySaves(StorageCore& core) : core_(core) {}

  struct Wish {
    const Objects objects;
    // Completes when the files have the objects' content. May never complete, so wait for the flush as well.
    const base::SharedCompletion<> isSaved{};
  };
  // Call when a flush is requested, from any thread. Asks this class to save `objects` and all objects with unwritten
  // changes. Keep the result until the flush has ended: without it, `objects` are no longer saved. An object that is
  // not the live instance of its class is saved only by the flush, since it may belong to another account.
  [[nodiscard]] std::shared_ptr<const Wish> Want(Objects objects);
  void WantDirty();

  // Waits until `answer` has ended, even if `token` is cancelled. Saves requested objects in the meantime, until the
  // cancellation. Call while holding the storage's lock, whenever an operation has to wait for the server or the game.
  // Never fails.
  base::FreeTask<> SettledAsync(base::AnySharedTask answer, base::CancellationToken token);

  // Call while holding the lock, to save live instances before they are sent. Never fails.
  base::FreeTask<> SaveAsync(Objects objects);

  // Call in a flush. Returns whether this class has written `text` to the key's file, so that the flush counts it as
  // its own write. Returns true only once.
  bool TakeWritten(const std::string& key, const std::string& text);

 private:
  using Wishes = std::vector<std::shared_ptr<const Wish>>;
  base::FreeTask<> WriteAsync(StorageObjectRef object);
  Wishes TakeWishes();
  Objects LiveOnes(const Wishes& wishes) const;  // the requested objects that are live instances, and all dirty ones
  bool IsSaved(const StorageObjectRef& object) const;

  StorageCore& core_;
  std::mutex mutex_;
  base::SharedCompletion<> isWanted_;
  std::vector<std::weak_ptr<const Wish>> wanted_;
  std::map<std::string, int> written_;  // the file's LocalContentVersion, by key
  base::SharedSemaphore saving_{1};     // needed because several readers may hold the storage's lock at the same time
};

}  // namespace server
