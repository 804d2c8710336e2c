#pragma once
#include <map>
#include <mutex>

#include "base/SharedSemaphore.h"
#include "base/SharedTask.h"
#include "server/storage/SyncedStorageSerializer.h"

namespace server {
struct StorageCore;

// Saves while the server is slow. Whatever asks the server has the storage's lock until it has answered, which may take
// minutes, and a flush that is wanted meanwhile must wait for its turn. The program may be killed first, so the files
// are written at once. The flush comes all the same: it tells the server, and reports what cannot be written.
class StorageEarlySaves {
 public:
  using Objects = std::vector<StorageObjectRef>;
  explicit StorageEarlySaves(StorageCore& core) : core_(core) {}

  struct Wish {
    const Objects objects;
    const base::SharedCompletion<> isSaved{};  // the files have what the objects had; never when one has not
  };
  // For who wants a flush, from any thread: what is dirty, and these objects for as long as the result is kept. One
  // that is not the live instance yet waits for the flush, since it may belong to another account.
  [[nodiscard]] std::shared_ptr<const Wish> Want(Objects objects);
  void WantDirty();

  // For who has the lock and waits for the server, or for the game: returns when that has ended, and never fails.
  base::SharedTask<> SettledAsync(base::AnySharedTask answer, base::CancellationToken token);

  // For who has the lock and sends live instances that nobody has saved yet: never fails.
  base::SharedTask<> SaveAsync(Objects objects);

  // For a flush that has its turn: whether the key's file has this text from here, which the flush counts as written by
  // itself. Tells so once.
  bool TakeWritten(const std::string& key, const std::string& text);

 private:
  using Wishes = std::vector<std::shared_ptr<const Wish>>;
  base::SharedTask<> WriteAsync(StorageObjectRef object);
  Wishes TakeWishes();
  Objects LiveOnes(const Wishes& wishes) const;  // and what is dirty
  bool IsSaved(const StorageObjectRef& object) const;

  StorageCore& core_;
  std::mutex mutex_;
  base::SharedCompletion<> isWanted_;
  std::vector<std::weak_ptr<const Wish>> wanted_;
  std::map<std::string, int> written_;  // by key, the file's LocalContentVersion
  base::SharedSemaphore saving_{1};     // whoever only reads has the lock together with others
};

}  // namespace server
