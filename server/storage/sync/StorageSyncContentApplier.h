#pragma once
#include <set>

#include "server/storage/StorageCore.h"
#include "server/storage/sync/StorageSyncOnLoadedRunner.h"

namespace server {

// Applies results agreed with the server to this device: to the live instance, whose holders see them at once, and to
// the file. Keeps changes that the game makes while the file is written. Call with the storage's lock held.
class StorageSyncContentApplier {
 public:
  using Definition = StorageObjectDefinition;
  using Token = base::CancellationToken;
  using Damage = SyncedStorageSerializer::Damage;
  explicit StorageSyncContentApplier(StorageCore& core) : core_(core) {}

  // ReadCopyAsync and FindLocalAsync return the device's copy, live or from its file; null if the player has not
  // created any data yet. FindLocalAsync also returns null for a damaged file.
  base::FreeTask<StorageObjectRef> ReadCopyAsync(Definition definition, Token token, Damage damage = Damage::Throws);
  base::FreeTask<StorageObjectRef> FindLocalAsync(Definition definition, Token token);
  // For a comparison with the server's row: also returns null if the file temporarily cannot be read.
  base::FreeTask<StorageObjectRef> FindReadableAsync(Definition definition, Token token);

  // Whether the file has the object's content, so that a start after a kill would load it.
  base::FreeTask<bool> IsInFileAsync(Definition definition, StorageObjectRef object, Token token);

  // Replaces the content by the server's row. Returns false and changes nothing if the row cannot be read, or if the
  // content's hash differs from `onlyWhile`; an empty `onlyWhile` accepts any content. Throws FailedToSaveLocalError if
  // the file cannot be written.
  base::FreeTask<bool> ApplyRemoteChangeAsync(Definition definition, SyncedStorageObject row, std::string onlyWhile,
                                              Token token);
  // Keeps the local content, or replaces it by `merged`. `sequence` is the number for its next upload, which replaces
  // the server's row. Checks `onlyWhile` and throws FailedToSaveLocalError like ApplyRemoteChangeAsync.
  base::FreeTask<bool> ApplyLocalWithRemoteSequenceAsync(Definition definition, StorageObjectRef local,
                                                         SyncedStorageObject row, std::int64_t sequence,
                                                         StorageObjectRef merged, std::string onlyWhile, Token token);
  // Call if the server has a row without data. Raises the local copy's sequence number, so that its next upload
  // replaces the row.
  base::FreeTask<> PassEmptyRowAsync(Definition definition, std::int64_t rowSequence, Token token);
  // Applies members that the server wants changed, unless they were applied together with the row. Returns false if
  // they cannot be read. Throws without changing anything if the file cannot be read or written now.
  base::FreeTask<bool> ProcessServerOverrideAsync(Definition definition, OverrideObject over, Token token);

  // Call when the server has accepted a row from this device. Updates the agreed version and the sequence number;
  // changes that the row lacks stay marked for upload. Cannot be cancelled.
  base::FreeTask<> ConfirmAsync(SyncedStorageObject sent, bool isUpload);

  // Hold the result while applying changes. When the last holder releases it, OnRemoteDataAdopted is raised for all
  // changed types at once, so that subscribers see all of the new content.
  std::shared_ptr<void> ReportAdoptedAtEnd();
  void ReportAdopted(StorageType type);
  // Sets the expected overrides. Until ReportAdoptedAtEnd's result is released, they are included whenever a row is
  // applied or merged.
  void ExpectOverrides(ServerOverrides all);

 private:
  // Returns the copy that server data will be merged into. Keeps the readable parts of a damaged copy, since the server
  // may not have them. `label` names the server data in the log.
  base::FreeTask<StorageObjectRef> FindForMergeAsync(Definition definition, std::string label, Token token);
  // WriteAsync and WriteAgreementAsync write the object, and return false if that fails, which is logged with
  // `onFailure`. Call WriteAgreementAsync after the agreed version has changed: it also marks or clears the pending
  // upload.
  base::FreeTask<bool> WriteAsync(Definition definition, StorageObjectRef object, std::string onFailure, Token token);
  base::FreeTask<bool> WriteAgreementAsync(Definition definition, StorageObjectRef object, std::string onFailure,
                                           Token token);
  // Call with the object's lock held. Returns false if no override is expected or it cannot be read.
  bool AddExpectedOverride(IStorageObject& object, const SyncedStorageObject& row);

  StorageCore& core_;
  std::vector<StorageType> adopted_;
  ServerOverrides expected_;
  std::set<std::string> cameWithRow_;  // keys whose override was applied together with the row, and is in the file
  std::weak_ptr<void> applying_;
  StorageSyncOnLoadedRunner onLoadedRunner_;
};

}  // namespace server
