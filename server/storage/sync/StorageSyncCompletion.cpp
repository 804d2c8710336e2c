#include "server/storage/sync/StorageSyncCompletion.h"

#include <algorithm>

#include "server/storage/CloudStorageLogger.h"
#include "server/storage/sync/StorageRemoteFailures.h"

namespace server {
using base::FreeTask;
using base::SharedTask;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

// Returns the texts to upload, including unsaved changes; empty if OnBeforeSave fails. OnBeforeSave is called only for
// live objects: other objects have not been through OnLoaded, and their class would mark old data as up to date.
static std::optional<SyncedStorageSerializer::Forms> FormsToSend(const std::string& key, IStorageObject& object,
                                                                 bool isLive) {
  try {
    const std::lock_guard lock(object.Content());
    if (isLive) object.OnBeforeSave();
    return SyncedStorageSerializer::Serialize(object);
  } catch (...) {
    if (MustPass(std::current_exception())) throw;
    Log().Exception(std::current_exception(), "Failed to prepare object for sync: " + key);
    return {};
  }
}

static bool CanRead(StorageType type, const std::string& data) {
  try {
    SyncedStorageSerializer::Deserialize(type, data);
    return true;
  } catch (const base::InvalidData&) {
    return false;
  }
}

// Returns the sequence number for replacing the server's row.
std::int64_t StorageSyncCompletion::NextNumber(const StorageObjectDefinition& definition, std::int64_t known,
                                               const ServerRows& serverRows) {
  // An upload under way may have the known number, and must not replace this one. An object that was created without
  // loading has no number yet; 0 would mark an old row.
  const std::int64_t next = std::max<std::int64_t>(known + (core_.inDoubt.MayArrive(definition.Key) ? 1 : 0), 1);
  // If the file could not be written, its number is too low, and other devices would take the upload for an older
  // version. Keep the low number if this build cannot read the row: in this case the local copy is indeed older.
  const auto row = serverRows.find(definition.Key);
  const bool isBelow = row != serverRows.end() && next <= row->second.Sequence;
  return isBelow && CanRead(definition.Type, row->second.Data) ? row->second.Sequence + 1 : next;
}

FreeTask<StorageObjectRef> StorageSyncCompletion::FindToSendAsync(StorageObjectDefinition definition, Token token) {
  const auto finding = co_await base::Settled(applier_.ReadCopyAsync(definition, token));
  if (finding.Failure()) {
    if (MustPass(finding.Failure())) std::rethrow_exception(finding.Failure());
    Log().Exception(finding.Failure(), "Failed to prepare object for sync: " + definition.Key);
    co_return nullptr;
  }
  if (!finding.Result() && core_.files.Exists(definition.Key)) {
    Log().Exception("Failed to prepare object for sync: {}: its file is empty", definition.Key);
  }
  co_return finding.Result();
}

FreeTask<StorageSyncCompletion::OwnRows> StorageSyncCompletion::PrepareOwnRowsAsync(ServerRows serverRows,
                                                                                    Token token) {
  OwnRows own;
  for (const std::string& key : core_.types.KeyScope()) {
    if (core_.held.Contains(key)) {
      own.unread.push_back(key);
      continue;
    }
    const StorageObjectDefinition definition = *core_.types.Find(key);
    const StorageObjectRef local = co_await FindToSendAsync(definition, token);
    if (!local && !core_.files.Exists(key)) {
      Log().Info("No local copy of {}; not sending a default in CompleteSync.", key);
      continue;
    }
    const bool isLive = local && core_.cache.Find(definition.Type) == local;
    const auto forms = local ? FormsToSend(key, *local, isLive) : std::nullopt;
    if (!forms) {
      own.unread.push_back(key);
      continue;
    }
    own.rows.push_back({key, NextNumber(definition, forms->Sequence, serverRows), forms->Remote});
    if (isLive) own.live.push_back(local);
  }
  co_return own;
}

FreeTask<std::vector<SyncedStorageObject>> StorageSyncCompletion::ReturnedRowsAsync(ServerRows others,
                                                                                    std::vector<std::string> unread,
                                                                                    StorageAccount account,
                                                                                    Token token) {
  std::erase_if(unread, [&](const std::string& key) { return others.contains(key); });
  if (!unread.empty()) others.merge(co_await core_.FetchRowsAsync(unread, account, token));
  std::vector<SyncedStorageObject> returned;
  for (const auto& [key, row] : others) {
    if (!core_.types.IsSynced(key) || row.Data.empty()) continue;
    Log().Warn("Remote data for {} was not applied locally; sending it back unchanged instead of a default object.",
               key);
    returned.push_back({key, row.Sequence, row.Data});
  }
  co_return returned;
}

FreeTask<> StorageSyncCompletion::CompleteSynchronizationAsync(ServerOverrides overrides, ServerRows serverRows,
                                                               StorageAccount account, Token token) {
  std::map<std::string, std::string> tokens;
  for (const auto& [key, over] : overrides) {
    if (core_.types.IsSynced(key)) tokens[key] = over.Token;
  }
  OwnRows own = co_await PrepareOwnRowsAsync(serverRows, token);
  for (const SyncedStorageObject& row : own.rows) serverRows.erase(row.Key);
  std::vector<SyncedStorageObject> all = co_await ReturnedRowsAsync(std::move(serverRows), own.unread, account, token);
  all.insert(all.begin(), own.rows.begin(), own.rows.end());

  // Write the files first: after a kill, an older file would look newer than the upload.
  co_await core_.early.SaveAsync(std::move(own.live));
  // Throws before anything is recorded if the client is not ready.
  ISyncedStorageClient& client = core_.ClientFor(account);
  const auto doubtful = core_.inDoubt.Record(account.InDoubtGeneration, own.rows);
  const SharedTask<CompleteSyncResult> completing =
      client.CompleteSyncAsync(core_.InstallationId(), tokens, all, token);
  co_await core_.early.SettledAsync(completing, token);
  if (const std::exception_ptr error = completing.Failure()) {
    if (!StorageRemoteFailures::IsOutcomeUnknown(error)) core_.inDoubt.Withdraw(doubtful);
    std::rethrow_exception(error);
  }
  const CompleteSyncStatus status = completing.Result().Status;
  if (status != CompleteSyncStatus::Success) {  // also returned if the request was repeated on its way
    throw base::InvalidOperation("Complete sync failed with status: " + base::NameOf(status));
  }
  for (const SyncedStorageObject& row : own.rows) co_await applier_.ConfirmAsync(row, false);
}

}  // namespace server
