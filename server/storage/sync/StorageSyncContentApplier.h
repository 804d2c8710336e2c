#pragma once
#include <set>

#include "server/storage/StorageCore.h"
#include "server/storage/sync/StorageSyncOnLoadedRunner.h"

namespace server {

// Carries out on the device what was agreed with the server: in the live instance, whose holders see it at once, and in
// the file. A change that the game makes meanwhile is never lost. Called with the storage's lock held.
class StorageSyncContentApplier {
 public:
  using Definition = StorageObjectDefinition;
  using Token = base::CancellationToken;
  using Damage = SyncedStorageSerializer::Damage;
  explicit StorageSyncContentApplier(StorageCore& core) : core_(core) {}

  // The copy of this device, live or as its file has it; none when the player has made nothing yet. The second one
  // counts a damaged one as none, too.
  base::SharedTask<StorageObjectRef> ReadCopyAsync(Definition definition, Token token, Damage damage = Damage::Throws);
  base::SharedTask<StorageObjectRef> FindLocalAsync(Definition definition, Token token);
  // The same to compare it with the server's row: also one that only cannot be read now counts as none.
  base::SharedTask<StorageObjectRef> FindReadableAsync(Definition definition, Token token);

  // Whether its content is what a start after a kill would find.
  base::SharedTask<bool> IsInFileAsync(Definition definition, StorageObjectRef object, Token token);

  // The server's row becomes the content. With `onlyWhile`, the hash of a content, it is false, and nothing has
  // happened, when that is not the content any more; so it is when the row cannot be read. Throws
  // FailedToSaveLocalError when the file cannot be written.
  base::SharedTask<bool> ApplyRemoteChangeAsync(Definition definition, SyncedStorageObject row, std::string onlyWhile,
                                                Token token);
  // The content stays, or becomes the merged one, and is sent with that number past the server's row. `onlyWhile` is as
  // above. Throws FailedToSaveLocalError, too.
  base::SharedTask<bool> ApplyLocalWithRemoteSequenceAsync(Definition definition, StorageObjectRef local,
                                                           SyncedStorageObject row, std::int64_t sequence,
                                                           StorageObjectRef merged, std::string onlyWhile, Token token);
  // The server has a row without content: the device's copy is sent past it.
  base::SharedTask<> PassEmptyRowAsync(Definition definition, std::int64_t rowSequence, Token token);
  // Members that the server wants changed, unless they came with the row. False when they cannot be read; throws when
  // the file cannot be read or written now. Then nothing has happened.
  base::SharedTask<bool> ProcessServerOverrideAsync(Definition definition, OverrideObject over, Token token);

  // The server has taken a row of ours: the next one has the next number, and what has changed since then stays owed.
  // It is too late to cancel that.
  base::SharedTask<> ConfirmAsync(SyncedStorageObject sent, bool isUpload);

  // Held by whoever applies something. When nobody does any more, it tells of all that has got the server's content, so
  // that whoever hears of it sees all of it.
  std::shared_ptr<void> ReportAdoptedAtEnd();
  void ReportAdopted(StorageType type);
  // Until then, what becomes of a row that is taken or merged has the server's wish in it from the first moment.
  void ExpectOverrides(ServerOverrides all);

 private:
  // The copy that something of the server, named by the label, is to change: what can be read of it, as the server may
  // lack some of that.
  base::SharedTask<StorageObjectRef> FindForMergeAsync(Definition definition, std::string label, Token token);
  // False when that failed, which is logged with this text. The second one after an agreement with the server: what it
  // lacks of the object is owed.
  base::SharedTask<bool> WriteAsync(Definition definition, StorageObjectRef object, std::string onFailure, Token token);
  base::SharedTask<bool> WriteAgreementAsync(Definition definition, StorageObjectRef object, std::string onFailure,
                                             Token token);
  // With the object's lock held. False when none is expected, or it cannot be read.
  bool AddExpectedOverride(IStorageObject& object, const SyncedStorageObject& row);

  StorageCore& core_;
  std::vector<StorageType> adopted_;
  ServerOverrides expected_;
  std::set<std::string> cameWithRow_;  // keys of those that are carried out, also in the file
  std::weak_ptr<void> applying_;
  StorageSyncOnLoadedRunner onLoadedRunner_;
};

}  // namespace server
