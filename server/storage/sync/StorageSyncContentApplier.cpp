#include "server/storage/sync/StorageSyncContentApplier.h"

#include <algorithm>

#include "server/storage/CloudStorageLogger.h"
#include "server/storage/StorageObjectNotes.h"

namespace server {
using base::SharedTask;
using Serializer = SyncedStorageSerializer;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

SharedTask<StorageObjectRef> StorageSyncContentApplier::FindLocalAsync(Definition definition, Token token) {
  const StorageObjectRef live = core_.cache.Find(definition.Type);
  if (!live) return loader_.ReadLocalAsync(std::move(definition), std::move(token));
  const base::SharedCompletion<StorageObjectRef> found;
  found.TrySucceed(StorageObjectNotes::IsUntouchedDefault(*live) ? nullptr : live);
  return found.Task();
}

SharedTask<StorageObjectRef> StorageSyncContentApplier::FindReadableAsync(Definition definition, Token token) {
  const SharedTask<StorageObjectRef> finding = FindLocalAsync(definition, token);
  co_await base::Settled(finding).Anywhere();
  if (!finding.Failure()) co_return finding.Result();
  if (MustPass(finding.Failure())) std::rethrow_exception(finding.Failure());
  Log().Warn("Cannot read local data for {}; applying the remote row in its place. Error: {}", definition.Key,
             base::MessageOf(finding.Failure()));
  co_return nullptr;
}

// None when the payload cannot be read.
static StorageObjectRef Merge(IStorageObject& local, const std::string& remote, const std::string& key) {
  const Serializer::Forms mine = Serializer::Serialize(local);
  try {
    return Serializer::DeserializeAndMerge(local.Type(), mine.Local, remote);
  } catch (const base::InvalidData& error) {
    Log().Warn("The server's data for {} cannot be read. Preserving local data. Error: {}", key, error.what());
    return nullptr;
  }
}

static void Migrate(IStorageObject& fresh, const std::string& key) {
  try {
    fresh.OnLoaded();
  } catch (...) {
    Log().Exception(std::current_exception(), "OnLoaded failed on the server row synced for " + key);
  }
}

// Whoever takes a row for settled that is not in the file sends the old copy after the next start.
static base::InvalidOperation NotWritten(const std::string& key) {
  return base::InvalidOperation("What was agreed with the server about " + key + " could not be written.");
}

SharedTask<bool> StorageSyncContentApplier::TakeRowAsync(Definition definition, SyncedStorageObject row,
                                                         std::string onlyWhile, bool mustWrite, Token token) {
  const std::string& key = definition.Key;
  StorageObjectRef object = core_.cache.Find(definition.Type);
  if (!object) object = co_await FindReadableAsync(definition, token).Anywhere();
  if (!object) object = definition.Type.Create();
  {
    const std::lock_guard lock(object->Content());
    if (!onlyWhile.empty() && StorageAncestorHash::Compute(*object) != onlyWhile) co_return false;
    const StorageObjectRef fresh = Merge(*object, row.Data, key);
    if (!fresh) co_return false;
    // The agreement is what the server has, not what this device makes of it.
    fresh->AncestorHash = StorageAncestorHash::Compute(*Serializer::Deserialize(definition.Type, row.Data));
    Migrate(*fresh, key);
    fresh->SetSequence(row.Sequence + 1);
    fresh->AncestorSequence = 0;
    Serializer::RefreshCachedInstance(*object, *fresh);
  }
  object->Notes().Replace(LoadSource::Server);
  core_.dirty.ClearDirty(definition.Type);
  core_.adopted.insert(definition.Type);
  const bool isWritten = co_await WriteAgreementAsync(definition, object, token).Anywhere();
  if (!isWritten && mustWrite) throw NotWritten(key);
  co_return true;
}

SharedTask<> StorageSyncContentApplier::KeepLocalAsync(Definition definition, StorageObjectRef local,
                                                       StorageObjectRef remote, std::int64_t sequence,
                                                       StorageObjectRef merged, Token token) {
  {
    const std::lock_guard lock(local->Content());
    if (merged) {
      merged->InstallationId = local->InstallationId;
      Serializer::RefreshCachedInstance(*local, *merged);
    }
    local->AncestorHash = StorageAncestorHash::Compute(*remote);
    local->AncestorSequence = remote->Sequence();
    local->SetSequence(sequence);
  }
  if (!co_await WriteAgreementAsync(definition, local, token).Anywhere()) throw NotWritten(definition.Key);
}

SharedTask<> StorageSyncContentApplier::ApplyOverrideAsync(Definition definition, OverrideObject over, Token token) {
  StorageObjectRef object = core_.cache.Find(definition.Type);
  if (!object) object = co_await loader_.ReadLocalAsync(definition, token).Anywhere();
  if (!object) object = StorageObjectLoader::CreateDefaultObject(definition.Type);
  {
    const std::lock_guard lock(object->Content());
    const bool hasNoOwnChange = StorageAncestorHash::LocalUnchanged(*object);
    const StorageObjectRef fresh = Merge(*object, over.Data, definition.Key);
    if (!fresh) co_return;
    const std::string hash = StorageAncestorHash::Compute(*fresh);
    // Carried out again, it would put this copy ahead of what another device has written since.
    const bool isNews = hash != StorageAncestorHash::Compute(*object);
    if (hasNoOwnChange) fresh->AncestorHash = hash;  // and still has none
    fresh->AncestorSequence = StorageAncestorHash::AgreedSequence(*object);
    fresh->SetSequence(object->Sequence() + (isNews ? 1 : 0));
    Serializer::RefreshCachedInstance(*object, *fresh);
  }
  core_.MarkPendingUpload(definition.Key);
  core_.adopted.insert(definition.Type);
  co_await WriteAsync(definition, object, token).Anywhere();
}

SharedTask<> StorageSyncContentApplier::ConfirmAsync(SyncedStorageObject sent, bool isUpload, Token token) {
  const StorageObjectDefinition* definition = core_.types.Find(sent.Key);
  if (!definition) co_return;
  StorageObjectRef object = core_.cache.Find(definition->Type);
  if (!object) object = co_await loader_.ReadLocalAsync(*definition, token).Anywhere();
  if (!object || object->IsDeleted()) co_return core_.ClearPendingUpload(sent.Key);
  {
    const std::lock_guard lock(object->Content());
    object->AncestorHash = StorageAncestorHash::Compute(sent.Data);
    object->SetSequence(isUpload ? sent.Sequence + 1 : std::max(object->Sequence(), sent.Sequence));
    object->AncestorSequence = object->Sequence() > sent.Sequence + 1 ? sent.Sequence : 0;
  }
  const bool isWritten = co_await WriteAgreementAsync(*definition, object, token).Anywhere();
  if (!isWritten) co_return;
  core_.inDoubt.Clear(sent.Key);
  if (isUpload) core_.inDoubt.ForgetLate(sent.Key);
  core_.tracker.ClearWriteTimeout(sent.Key);
}

// A kill before it is in the file must find what is known of the uploads, so that is forgotten last.
SharedTask<bool> StorageSyncContentApplier::WriteAgreementAsync(Definition definition, StorageObjectRef object,
                                                                Token token) {
  core_.MarkPendingUpload(definition.Key);
  if (!co_await WriteAsync(definition, object, token).Anywhere()) co_return false;
  if (StorageAncestorHash::LocalUnchanged(*object)) core_.ClearPendingUpload(definition.Key);
  co_return true;
}

// False: the next flush writes it.
SharedTask<bool> StorageSyncContentApplier::WriteAsync(Definition definition, StorageObjectRef object, Token token) {
  const SharedTask<> writing = core_.WriteLocalAsync(definition, object, token);
  co_await base::Settled(writing).Anywhere();
  if (!writing.Failure()) co_return true;
  if (MustPass(writing.Failure())) std::rethrow_exception(writing.Failure());
  Log().Exception(writing.Failure(), "Failed to update local storage for " + definition.Key);
  co_return false;
}

}  // namespace server
