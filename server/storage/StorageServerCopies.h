#pragma once
#include "server/storage/StorageObjectLoader.h"
#include "server/storage/sync/StorageConflictDecider.h"

namespace server {

// Looks at what the server has, outside flushes and synchronizations.
class StorageServerCopies {
 public:
  using Token = base::CancellationToken;
  using Objects = IStorageService::Objects;
  using Definition = StorageObjectDefinition;
  StorageServerCopies(StorageCore& core, StorageObjectLoader& loader, StorageConflictDecider& decider)
      : core_(core), loader_(loader), decider_(decider) {}

  // With the storage's lock held.
  base::SharedTask<Objects> ReadAsync(std::vector<StorageType> types, bool persist, bool createDefaultIfMissing,
                                      Token token);
  // Of another account: objects to look at.
  base::SharedTask<Objects> ReadForeignAsync(std::string sessionToken, std::vector<StorageType> types,
                                             bool createDefaultIfMissing, Token token);

  // A preview is an object that knows its row; none when the server has nothing.
  void CheckFetch(StorageType type) const;  // throws when the server never has any
  base::SharedTask<StorageObjectRef> FetchAsync(StorageType type, Token token);
  // What was read to be looked at is not this device's copy: throws for a preview, warns of another account's object.
  static void RejectWrite(IStorageObject& object, const std::string& operation);
  // Throws when it is no preview of this account.
  void CheckPreview(const StorageObjectRef& preview) const;
  base::SharedTask<AdoptOutcome> AdoptAsync(StorageObjectRef preview, Token token);  // with the storage's lock held

  // The row of one object; no answer when the server gives none in time.
  base::SharedTask<std::optional<ServerRows>> ReadInTimeAsync(Definition definition, std::string purpose, Token token);

 private:
  base::SharedTask<ServerRows> ReadRowsAsync(std::vector<StorageType> types, std::optional<std::string> sessionToken,
                                             Token token);
  // This device's copy as the game would load it; none when there is none, or it cannot be read.
  base::SharedTask<StorageObjectRef> ReadCurrentCopyAsync(Definition definition, Token token);
  StorageObjectRef CreateMissing(const Definition& definition, bool persist);
  // The copy becomes the one of this device, whatever that had. Throws when it cannot be written: nothing has changed.
  base::SharedTask<StorageObjectRef> TakeOverAsync(Definition definition, StorageObjectRef copy, Token token);

  StorageCore& core_;
  StorageObjectLoader& loader_;
  StorageConflictDecider& decider_;
};

}  // namespace server
