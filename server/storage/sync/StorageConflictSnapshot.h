#pragma once
#include <mutex>

#include "server/storage/ISyncedStorageClient.h"
#include "server/storage/StorageDefinitions.h"
#include "server/storage/sync/ConflictResolver.h"

namespace server {

// Gives an IConflictResolver the copies of objects, as IConflictSnapshot describes, and keeps what it has read.
// Thread-safe.
class StorageConflictSnapshot : public IConflictSnapshot, public std::enable_shared_from_this<StorageConflictSnapshot> {
 public:
  using ReadLocal =
      std::function<base::SharedTask<StorageObjectRef>(StorageObjectDefinition definition, base::CancellationToken)>;
  StorageConflictSnapshot(const StorageDefinitions& types, ServerRows remoteRows, ReadLocal readLocal,
                          const IConflictResolver::Conflicts& offered);

  base::SharedTask<StorageCopies> GetCopiesAsync(StorageType type, base::CancellationToken token) override;
  // Makes later calls of GetCopiesAsync fail, and waits for all reads under way.
  base::FreeTask<> CloseAsync();

 private:
  base::FreeTask<StorageCopies> ReadAsync(StorageObjectDefinition definition, base::CancellationToken token);

  const StorageDefinitions& types_;
  const ServerRows remoteRows_;
  const ReadLocal readLocal_;
  std::mutex gate_;                                                // guards the members below
  std::map<std::string, base::SharedTask<StorageCopies>> copies_;  // by key
  std::vector<base::SharedTask<StorageCopies>> started_;
  bool isClosed_ = false;
};

}  // namespace server
