#include "server/storage/sync/StorageConflictSnapshot.h"

#include "sdk/core/ReaderWriterLockExecutor.h"

namespace server {
using base::CancellationToken;
using base::FreeTask;
using base::SharedTask;

StorageConflictSnapshot::StorageConflictSnapshot(const StorageDefinitions& types, ServerRows remoteRows,
                                                 ReadLocal readLocal, const IConflictResolver::Conflicts& offered)
    : types_(types), remoteRows_(std::move(remoteRows)), readLocal_(std::move(readLocal)) {
  for (const ConflictInfo& one : offered) {
    const base::SharedCompletion<StorageCopies> known;
    known.TrySucceed({one.Key, one.LocalObject, one.RemoteObject, one.RemoteSequence, one.RemoteUpdatedAtUnix});
    copies_[one.Key] = known.Task();
  }
}

SharedTask<StorageCopies> StorageConflictSnapshot::GetCopiesAsync(StorageType type, CancellationToken token) {
  const std::lock_guard lock(gate_);
  if (isClosed_) {
    return base::FailedTask<StorageCopies>(
        std::make_exception_ptr(base::InvalidOperation("The decision that this snapshot belongs to has ended.")));
  }
  const StorageObjectDefinition* definition = types_.Find(type);
  if (!definition) {
    return base::FailedTask<StorageCopies>(
        std::make_exception_ptr(base::InvalidOperation("No key registered for type " + type.Name())));
  }
  SharedTask<StorageCopies>& copies = copies_[definition->Key];
  if (!copies || (copies.HasEnded() && !copies.HasSucceeded())) {
    copies = ReadAsync(*definition, std::move(token));
    started_.push_back(copies);
  }
  return copies;
}

FreeTask<StorageCopies> StorageConflictSnapshot::ReadAsync(StorageObjectDefinition definition,
                                                           CancellationToken token) {
  StorageCopies copies{.Key = definition.Key};
  copies.Local = co_await readLocal_(definition, token);
  const SyncedStorageObject* row = RowWithData(remoteRows_, definition.Key);
  if (!row) co_return copies;
  copies.RemoteSequence = row->Sequence;
  copies.RemoteUpdatedAtUnix = row->UpdatedAtUnix;
  try {
    copies.Remote = SyncedStorageSerializer::Deserialize(definition.Type, row->Data);
    copies.Remote->SetSequence(row->Sequence);
  } catch (const base::InvalidData&) {  // the row is held; other objects can still be decided
  }
  co_return copies;
}

FreeTask<> StorageConflictSnapshot::CloseAsync() {
  std::vector<SharedTask<StorageCopies>> started;
  {
    const std::lock_guard lock(gate_);
    isClosed_ = true;
    started = started_;
  }
  std::exception_ptr reentrant;
  for (const SharedTask<StorageCopies>& one : started) {
    co_await base::Settled(one);
    for (const std::exception_ptr& error : base::EnumerateExceptions(one.Failure())) {
      if (!reentrant && base::As<sdk::ReentrantLockException>(error)) reentrant = error;
    }
  }
  if (reentrant) std::rethrow_exception(reentrant);
}

}  // namespace server
