#include "server/storage/sync/StorageSyncContentApplier.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Letters.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/FailedToSaveLocalError.h"
#include "server/storage/StorageObjectNotes.h"

namespace server {
using base::FreeTask;
using Serializer = SyncedStorageSerializer;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

// ---- the device's copies ----

// Returns the saved content without calling OnLoaded, whose changes would disturb a comparison.
FreeTask<StorageObjectRef> StorageSyncContentApplier::ReadCopyAsync(Definition definition, Token token, Damage damage) {
  const StorageObjectRef live = core_.cache.Find(definition.Type);
  if (live && !StorageObjectNotes::IsUntouchedDefault(*live)) co_return live;
  if (!core_.files.Exists(definition.Key)) co_return nullptr;
  const std::string text = co_await core_.files.ReadTextAsync(definition.Key, token);
  if (base::IsBlank(text)) co_return nullptr;
  const StorageObjectRef saved = Serializer::DeserializeLocalSave(definition.Type, text, damage);
  co_return live ? live : saved;
}

// Returns false for a failing disk, which may return the file later.
static bool IsDamage(const std::exception_ptr& failure) {
  return !MustPass(failure) && !base::As<base::IoError>(failure) && !base::As<base::TimeoutError>(failure);
}

FreeTask<StorageObjectRef> StorageSyncContentApplier::FindLocalAsync(Definition definition, Token token) {
  const auto reading = co_await base::Settled(ReadCopyAsync(definition, token));
  if (!reading.Failure() || !IsDamage(reading.Failure())) co_return reading.Result();
  Log().Exception(reading.Failure(), "Failed to load local data for " + definition.Key + ", will try remote");
  co_return nullptr;
}

static void WarnOfDamage(const std::string& key, const std::string& label, const std::string& error) {
  Log().Warn("Failed to merge {} for {} with potentially corrupted local data. Retrying with {} only. Error: {}", label,
             key, label, error);
}

FreeTask<StorageObjectRef> StorageSyncContentApplier::FindForMergeAsync(Definition definition, std::string label,
                                                                        Token token) {
  const auto reading = co_await base::Settled(ReadCopyAsync(definition, token, Damage::IsLeftOut));
  if (!reading.Failure() || !IsDamage(reading.Failure())) co_return reading.Result();
  WarnOfDamage(definition.Key, label, base::MessageOf(reading.Failure()));
  co_return nullptr;
}

FreeTask<StorageObjectRef> StorageSyncContentApplier::FindReadableAsync(Definition definition, Token token) {
  const auto reading = co_await base::Settled(ReadCopyAsync(definition, token));
  const std::exception_ptr failure = reading.Failure();
  if (!failure || MustPass(failure)) co_return reading.Result();
  if (IsDamage(failure)) {
    Log().Warn(
        "Cannot deserialize local data for {} during conflict gathering; deferring to resilient merge. Error: {}",
        definition.Key, base::MessageOf(failure));
  } else {
    Log().Exception(failure, "Error preparing conflict for " + definition.Key);
  }
  co_return nullptr;
}

FreeTask<bool> StorageSyncContentApplier::IsInFileAsync(Definition definition, StorageObjectRef object, Token token) {
  if (!core_.files.Exists(definition.Key)) co_return false;
  const auto reading = co_await base::Settled(core_.files.ReadTextAsync(definition.Key, token));
  if (MustPass(reading.Failure())) std::rethrow_exception(reading.Failure());
  if (reading.Failure() || base::IsBlank(reading.Result())) co_return false;
  try {
    const StorageObjectRef saved = Serializer::DeserializeLocalSave(definition.Type, reading.Result());
    if (!saved) co_return false;
    const std::lock_guard lock(object->Content());
    co_return StorageAncestorHash::Compute(*saved) == StorageAncestorHash::Compute(*object);
  } catch (const base::InvalidData&) {
    co_return false;
  }
}

// ---- applying the server's data ----

std::shared_ptr<void> StorageSyncContentApplier::ReportAdoptedAtEnd() {
  if (!applying_.expired()) return applying_.lock();
  const std::shared_ptr<void> applying(nullptr, [this](void*) {
    ExpectOverrides({});
    core_.ReportRemoteAdopted(std::exchange(adopted_, {}));
  });
  applying_ = applying;
  return applying;
}

void StorageSyncContentApplier::ReportAdopted(StorageType type) {
  if (std::ranges::find(adopted_, type) == adopted_.end()) adopted_.push_back(type);
}

void StorageSyncContentApplier::ExpectOverrides(ServerOverrides all) {
  expected_ = std::move(all);
  cameWithRow_.clear();
}

// Returns null if the payload cannot be read.
static StorageObjectRef TryDeserializeAndMergeResilient(IStorageObject& local, const std::string& payload,
                                                        const std::string& key, const std::string& label) {
  try {
    return Serializer::DeserializeAndMerge(local, payload);
  } catch (const base::InvalidData& error) {
    WarnOfDamage(key, label, error.what());
  }
  try {
    return Serializer::DeserializeAndMerge(local.Type(), "", payload);
  } catch (const base::InvalidData& error) {
    Log().Warn("{} for {} is corrupted and cannot be deserialized. Preserving local data. Error: {}", label, key,
               error.what());
    return nullptr;
  }
}

// If a row counted as applied without being in the file, the next start would upload the old copy. The cause is omitted
// here, since it was logged and a synchronization would take it for a network failure.
static FailedToSaveLocalError NotWritten(const StorageObjectDefinition& definition) {
  return {"The synchronized version of " + definition.Key + " could not be written.", definition, nullptr};
}

// Applies an expected override to the object. The server's row stays the agreed version, since the server does not know
// yet that the override was applied. Another device may be the one that reports it.
bool StorageSyncContentApplier::AddExpectedOverride(IStorageObject& object, const SyncedStorageObject& row) {
  const auto over = expected_.find(row.Key);
  if (over == expected_.end() || over->second.Data.empty()) return false;
  const std::string& wish = over->second.Data;
  try {
    const StorageObjectRef agreed = Serializer::Deserialize(object.Type(), row.Data);
    const StorageObjectRef fresh = Serializer::DeserializeAndMerge(object, wish);
    fresh->Notes().AncestorOverrideHash = StorageAncestorHash::Compute(*Serializer::DeserializeAndMerge(*agreed, wish));
    const bool isNews = StorageAncestorHash::Compute(*fresh) != StorageAncestorHash::Compute(object);
    fresh->AncestorSequence = StorageAncestorHash::AgreedSequence(object);
    fresh->SetSequence(object.Sequence() + (isNews ? 1 : 0));
    Serializer::RefreshCachedInstance(object, *fresh);
    return true;
  } catch (const base::InvalidData&) {  // reported by ProcessServerOverrideAsync
    return false;
  }
}

FreeTask<bool> StorageSyncContentApplier::ApplyRemoteChangeAsync(Definition definition, SyncedStorageObject row,
                                                                 std::string onlyWhile, Token token) {
  const std::string& key = definition.Key;
  StorageObjectRef object = core_.cache.Find(definition.Type);
  const bool isLive = object != nullptr;
  if (!isLive) {
    const auto finding = co_await base::Settled(FindForMergeAsync(definition, "remote data", token));
    const std::exception_ptr failure = finding.Failure();
    if (failure && !MustPass(failure)) {
      Log().Warn("Cannot read local data for {}; applying the remote row in its place. Error: {}", key,
                 base::MessageOf(failure));
    } else {
      object = finding.Result();
    }
  }
  const bool isFirst = !object;
  if (isFirst) object = definition.Type.Create();
  bool hasOverride = false;
  {
    const std::lock_guard lock(object->Content());
    const std::string before = StorageAncestorHash::Compute(*object);
    if (!onlyWhile.empty() && before != onlyWhile) co_return false;
    const StorageObjectRef merged = TryDeserializeAndMergeResilient(*object, row.Data, key, "remote data");
    if (!merged) {
      Log().Warn("Could not deserialize remote object for key {}", key);
      co_return false;
    }
    merged->SetSequence(row.Sequence + 1);
    const StorageObjectRef fresh = onLoadedRunner_.Run(isFirst ? "" : before, merged, key).Row;
    // The agreed version is the server's content, without the changes by OnLoaded. Until these are uploaded, further
    // changes by the player cause no conflict.
    StorageAncestorHash::Agree(*fresh,
                               StorageAncestorHash::Compute(*Serializer::Deserialize(definition.Type, row.Data)));
    Serializer::RefreshCachedInstance(*object, *fresh);
    hasOverride = AddExpectedOverride(*object, row);
    core_.CountAdoption(*object);
    core_.dirty.ClearDirty(definition.Type);  // with the lock held, so that a mark for the game's next change stays
  }
  object->Notes().Replace(LoadSource::Server);
  // Holders of the object see the content even if the file cannot be written.
  if (isLive) ReportAdopted(definition.Type);
  const std::string failure = "Failed to apply remote changes for " + key;
  if (!co_await WriteAgreementAsync(definition, object, failure, token)) throw NotWritten(definition);
  if (hasOverride) cameWithRow_.insert(key);
  if (!isLive) ReportAdopted(definition.Type);
  co_return true;
}

FreeTask<bool> StorageSyncContentApplier::ApplyLocalWithRemoteSequenceAsync(
    Definition definition, StorageObjectRef local, SyncedStorageObject row, std::int64_t sequence,
    StorageObjectRef merged, std::string onlyWhile, Token token) {
  const std::string& key = definition.Key;
  bool isSame = false, hasOverride = false;
  {
    const std::lock_guard lock(local->Content());
    if (!onlyWhile.empty() && StorageAncestorHash::Compute(*local) != onlyWhile) co_return false;
    if (merged) {
      merged->InstallationId = local->InstallationId;
      Serializer::RefreshCachedInstance(*local, *merged);
    }
    const std::string agreed = StorageAncestorHash::Compute(*Serializer::Deserialize(definition.Type, row.Data));
    // For the same row, keep the old agreement: the server still waits for its override.
    if (merged || agreed != local->AncestorHash) StorageAncestorHash::Agree(*local, agreed);
    local->AncestorSequence = row.Sequence;
    local->SetSequence(sequence);
    hasOverride = merged && AddExpectedOverride(*local, row);
    if (hasOverride) core_.CountAdoption(*local);
    isSame = StorageAncestorHash::LocalUnchanged(*local);
    if (isSame) core_.dirty.ClearDirty(definition.Type);
  }
  local->Notes().Replace(isSame || hasOverride ? LoadSource::Server : LoadSource::Local);
  if (hasOverride) ReportAdopted(definition.Type);
  const std::string failure = "Failed to apply local with remote sequence for " + key;
  if (!co_await WriteAgreementAsync(definition, local, failure, token)) throw NotWritten(definition);
  if (hasOverride) cameWithRow_.insert(key);
  Log().Debug("Applied local data with remote sequence for {}", key);
  co_return true;
}

FreeTask<> StorageSyncContentApplier::PassEmptyRowAsync(Definition definition, std::int64_t rowSequence, Token token) {
  const StorageObjectRef local = co_await FindReadableAsync(definition, token);
  if (!local) co_return;
  {
    const std::lock_guard lock(local->Content());
    StorageAncestorHash::Agree(*local, "");  // the server no longer has the agreed version
    local->SetSequence(std::max(rowSequence + 1, local->Sequence()));
  }
  const std::string failure = "Failed to apply local with remote sequence for " + definition.Key;
  co_await WriteAgreementAsync(definition, local, failure, token);
}

// Returns a copy of the object with the override's members; null if they cannot be read.
static StorageObjectRef WithOverride(IStorageObject& object, const std::string& wish, const std::string& key,
                                     bool isFirst) {
  const std::lock_guard lock(object.Content());
  const StorageObjectRef fresh = TryDeserializeAndMergeResilient(object, wish, key, "server override");
  if (!fresh) return nullptr;
  const std::string hash = StorageAncestorHash::Compute(*fresh);
  // The sequence number must not grow if the override changes nothing, or if the copy does not know the server: it
  // would look newer than another device's upload.
  const bool isNews =
      isFirst || (StorageAncestorHash::KnowsServer(object) && hash != StorageAncestorHash::Compute(object));
  // If the copy had no changes of its own, it still has none.
  if (StorageAncestorHash::LocalUnchanged(object)) StorageAncestorHash::Agree(*fresh, hash);
  fresh->AncestorSequence = StorageAncestorHash::AgreedSequence(object);
  fresh->SetSequence(object.Sequence() + (isNews ? 1 : 0));
  return fresh;
}

FreeTask<bool> StorageSyncContentApplier::ProcessServerOverrideAsync(Definition definition, OverrideObject over,
                                                                     Token token) {
  const std::string& key = definition.Key;
  if (cameWithRow_.contains(key)) co_return true;  // do not apply it again, since the game may have changed the object
  const std::string onFailure = "Failed to apply server override for " + key;
  StorageObjectRef object = core_.cache.Find(definition.Type);
  if (!object) {
    const auto finding = co_await base::Settled(FindForMergeAsync(definition, "server override", token));
    const std::exception_ptr failure = finding.Failure();
    if (failure && !MustPass(failure)) Log().Exception(failure, onFailure);
    object = finding.Result();  // throws if the disk fails, so that the server sends the override again
  }
  const bool isFirst = !object;
  if (isFirst) object = definition.Type.Create();
  const StorageObjectRef fresh = WithOverride(*object, over.Data, key, isFirst);
  if (!fresh) {
    Log().Warn("Could not deserialize object for key {}, cannot apply server override", key);
    co_return false;
  }
  // Write the file first: after the synchronization the server forgets the override.
  if (!co_await WriteAsync(definition, fresh, onFailure, token)) throw NotWritten(definition);
  {
    const std::lock_guard lock(object->Content());  // the game may have changed the object in the meantime
    const StorageObjectRef latest = WithOverride(*object, over.Data, key, isFirst);
    Serializer::RefreshCachedInstance(*object, latest ? *latest : *fresh);
    core_.CountAdoption(*object);
  }
  object->Notes().Replace(LoadSource::Server);
  core_.MarkPendingUpload(key);
  ReportAdopted(definition.Type);
  co_return true;
}

// ---- accepted uploads ----

FreeTask<> StorageSyncContentApplier::ConfirmAsync(SyncedStorageObject sent, bool isUpload) {
  const StorageObjectDefinition* definition = core_.types.Find(sent.Key);
  if (!definition) co_return;
  StorageObjectRef object = core_.cache.Find(definition->Type);
  if (!object) object = co_await FindLocalAsync(*definition, {});
  if (!object || object->IsDeleted()) co_return core_.ClearPendingUpload(sent.Key);
  core_.tracker.ClearWriteTimeout(sent.Key);
  {
    const std::lock_guard lock(object->Content());
    StorageAncestorHash::Agree(*object, StorageAncestorHash::Compute(sent.Data));
    object->SetSequence(sent.Sequence + 1);
  }
  const std::string failure =
      (isUpload ? "Failed to update local storage with new sequence for " : "Failed to update local storage for ") +
      sent.Key;
  const bool isWritten = co_await WriteAgreementAsync(*definition, object, failure, {});
  if (!isWritten) co_return;
  core_.inDoubt.Confirm(sent, isUpload);
}

// The pending upload is cleared only after the file was written, so that its record survives a kill.
FreeTask<bool> StorageSyncContentApplier::WriteAgreementAsync(Definition definition, StorageObjectRef object,
                                                              std::string onFailure, Token token) {
  core_.MarkPendingUpload(definition.Key);
  if (!co_await WriteAsync(definition, object, std::move(onFailure), token)) {
    const bool isLive = core_.cache.Find(definition.Type) == object;
    if (isLive) core_.dirty.SetDirty(definition.Type);  // written by the next save
    co_return false;
  }
  if (StorageAncestorHash::LocalUnchanged(*object)) core_.ClearPendingUpload(definition.Key);
  co_return true;
}

FreeTask<bool> StorageSyncContentApplier::WriteAsync(Definition definition, StorageObjectRef object,
                                                     std::string onFailure, Token token) {
  const auto writing = co_await base::Settled(core_.WriteLocalAsync(definition, object, token));
  if (!writing.Failure()) co_return true;
  if (MustPass(writing.Failure())) std::rethrow_exception(writing.Failure());
  Log().Exception(writing.Failure(), onFailure);
  co_return false;
}

}  // namespace server
