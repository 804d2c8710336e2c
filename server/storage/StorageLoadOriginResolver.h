#pragma once
#include "server/storage/StorageServerCopies.h"

namespace server {

// Finds out where a loaded object's content came from. If the storage has returned a default object without an answer
// from the server, this class asks the server. Thread-safe.
class StorageLoadOriginResolver {
 public:
  using Token = base::CancellationToken;
  using Definition = StorageObjectDefinition;
  using Adoption = std::function<base::SharedTask<LoadOrigin>(Token token)>;
  // Calls `adopt`, which copies the server's row to the object, with the storage's lock held. Before that, makes sure
  // that the files belong to the current account.
  using RunLocked = std::function<base::SharedTask<LoadOrigin>(Adoption adopt, Token token)>;
  StorageLoadOriginResolver(StorageCore& core, StorageServerCopies& copies, RunLocked runLocked)
      : core_(core), copies_(copies), runLocked_(std::move(runLocked)) {}

  // Returns empty if the server must be asked.
  std::optional<LoadOrigin> ResolveRecorded(const Definition& definition, IStorageObject& object) const;

  // Reads the row without holding the lock. Then copies it to the object, unless the account or the object has
  // changed since the load. `versionAtLoad` is the object's LocalContentVersion at that time.
  base::FreeTask<LoadOrigin> CheckAgainstServerAsync(Definition definition, StorageObjectRef object,
                                                     std::string userIdAtLoad, int versionAtLoad, Token token);
  // The second part of CheckAgainstServerAsync. Call with the storage's lock held.
  base::FreeTask<LoadOrigin> AdoptIfStillCurrentAsync(Definition definition, StorageObjectRef object, ServerRows rows,
                                                      std::string userIdAtLoad, int versionAtLoad, Token token);

 private:
  base::FreeTask<LoadOrigin> AdoptAsync(Definition definition, StorageObjectRef object, SyncedStorageObject row,
                                        Token token);

  StorageCore& core_;
  StorageServerCopies& copies_;
  const RunLocked runLocked_;
};

}  // namespace server
