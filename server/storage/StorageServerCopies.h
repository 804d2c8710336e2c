#pragma once
#include "server/storage/StorageObjectLoader.h"
#include "server/storage/sync/StorageConflictDecider.h"

namespace server {

// Reads the server's data outside of flushes and synchronizations.
class StorageServerCopies {
 public:
  using Token = base::CancellationToken;
  using Objects = IStorageService::Objects;
  using Definition = StorageObjectDefinition;
  StorageServerCopies(StorageCore& core, StorageObjectLoader& loader, StorageConflictDecider& decider)
      : core_(core), loader_(loader), decider_(decider) {}

  // Reads this account's objects. `persist`: they also replace the data on this device. Call with the storage's lock
  // held.
  base::FreeTask<Objects> ReadAsync(std::vector<StorageType> types, bool persist, bool createDefaultIfMissing,
                                    Token token);
  // Returns copies of another account's objects.
  base::FreeTask<Objects> ReadForeignAsync(std::string sessionToken, std::vector<StorageType> types,
                                           bool createDefaultIfMissing, Token token);

  // FetchAsync returns a preview: an object with the server's data, which AdoptAsync can later store on this device.
  // Returns null if the server has no data.
  void CheckFetch(StorageType type) const;  // throws if the server never stores this type
  base::FreeTask<StorageObjectRef> FetchAsync(StorageType type, Token token);
  // Call before writing an object. Throws for a preview. For another account's object, only logs a warning.
  static void RejectWrite(IStorageObject& object, const std::string& operation);
  // Throws if the object is not a preview for the current account.
  void CheckPreview(const StorageObjectRef& preview) const;
  // Call with the storage's lock held.
  base::FreeTask<AdoptOutcome> AdoptAsync(StorageObjectRef preview, Token token);

  // Reads the row of one object. Returns empty, and logs the reason, if the call fails or takes longer than 10 s.
  base::FreeTask<std::optional<ServerRows>> ReadInTimeAsync(Definition definition, std::string purpose, Token token);

 private:
  base::FreeTask<ServerRows> ReadRowsAsync(std::vector<StorageType> types, std::optional<std::string> sessionToken,
                                           Token token);
  // Returns the device's copy as the game would load it; null if there is none or it cannot be read.
  base::FreeTask<StorageObjectRef> ReadCurrentCopyAsync(Definition definition, Token token);
  StorageObjectRef CreateMissing(const Definition& definition, bool persist);
  // Replaces the device's data by `copy`. Throws without changing anything if the file cannot be written.
  base::FreeTask<StorageObjectRef> TakeOverAsync(Definition definition, StorageObjectRef copy, Token token);

  StorageCore& core_;
  StorageObjectLoader& loader_;
  StorageConflictDecider& decider_;
};

}  // namespace server
