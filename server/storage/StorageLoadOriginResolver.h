#pragma once
#include "server/storage/StorageServerCopies.h"

namespace server {

// Tells whoever loads an object where its content came from. A default may have been handed out before anybody knew
// whether the server has more: then this asks. From any thread.
class StorageLoadOriginResolver {
 public:
  using Token = base::CancellationToken;
  using Definition = StorageObjectDefinition;
  using Adoption = std::function<base::SharedTask<LoadOrigin>(Token token)>;
  // Does it with the storage's lock held, once the files belong to the current account.
  using RunLocked = std::function<base::SharedTask<LoadOrigin>(Adoption adopt, Token token)>;
  StorageLoadOriginResolver(StorageCore& core, StorageServerCopies& copies, RunLocked runLocked)
      : core_(core), copies_(copies), runLocked_(std::move(runLocked)) {}

  // None when only the server can tell.
  std::optional<LoadOrigin> ResolveRecorded(const Definition& definition, IStorageObject& object) const;

  // The lock is free while the server thinks. Its row fills the object, unless the account has changed or the object's
  // file was written since it was loaded: `versionAtLoad` is its LocalContentVersion.
  base::SharedTask<LoadOrigin> CheckAgainstServerAsync(Definition definition, StorageObjectRef object,
                                                       std::string userIdAtLoad, int versionAtLoad, Token token);
  // The second half of it, with the storage's lock held.
  base::SharedTask<LoadOrigin> AdoptIfStillCurrentAsync(Definition definition, StorageObjectRef object, ServerRows rows,
                                                        std::string userIdAtLoad, int versionAtLoad, Token token);

 private:
  base::SharedTask<LoadOrigin> AdoptAsync(Definition definition, StorageObjectRef object, SyncedStorageObject row,
                                          Token token);

  StorageCore& core_;
  StorageServerCopies& copies_;
  const RunLocked runLocked_;
};

}  // namespace server
