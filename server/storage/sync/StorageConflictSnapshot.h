#pragma once
#include <mutex>

#include "server/storage/ISyncedStorageClient.h"
#include "server/storage/StorageDefinitions.h"
#include "server/storage/sync/ConflictResolver.h"

namespace server {

// The copies that one decision is about, and those that its resolver asks for. Each is read once. From any thread.
class StorageConflictSnapshot : public IConflictSnapshot, public std::enable_shared_from_this<StorageConflictSnapshot> {
 public:
  using ReadLocal =
      std::function<base::SharedTask<StorageObjectRef>(StorageObjectDefinition definition, base::CancellationToken)>;
  StorageConflictSnapshot(const StorageDefinitions& types, ServerRows remoteRows, ReadLocal readLocal,
                          const IConflictResolver::Conflicts& offered);

  base::SharedTask<StorageCopies> GetCopiesAsync(StorageType type, base::CancellationToken token) override;
  // Ends with all that was begun; afterwards nothing is read any more.
  base::SharedTask<> CloseAsync();

 private:
  base::SharedTask<StorageCopies> ReadAsync(StorageObjectDefinition definition, base::CancellationToken token);

  const StorageDefinitions& types_;
  const ServerRows remoteRows_;
  const ReadLocal readLocal_;
  std::mutex gate_;                                                // for these
  std::map<std::string, base::SharedTask<StorageCopies>> copies_;  // by key
  std::vector<base::SharedTask<StorageCopies>> started_;
  bool isClosed_ = false;
};

}  // namespace server
