#include "server/storage/StorageCore.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/ReaderWriterLockExecutor.h"
#include "server/core/calls/ReadyClient.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/StorageObjectNotes.h"

namespace server {

static StorageNeeds Checked(StorageNeeds needs) {
  const std::pair<const void*, const char*> all[] = {{needs.api.get(), "apiService"},
                                                     {needs.client.get(), "client"},
                                                     {needs.identity.get(), "identityService"},
                                                     {needs.files.get(), "compressedFileSystem"},
                                                     {needs.types.get(), "storageTypeRegistry"},
                                                     {needs.trackers.get(), "trackerRegistry"}};
  for (const auto& [need, name] : all) {
    if (!need) throw base::ArgumentNullError(name);
  }
  return needs;
}

void RaiseLater(const TypesEvent& event, std::vector<StorageType> types, const char* onFailure) {
  const auto raise = [](auto handlers, auto all, const char* text) -> base::SharedTask<> {
    co_await base::OnWorker();
    for (const auto& handler : handlers) {
      try {
        handler(all);
      } catch (...) {
        CloudStorageLogger::Service().Exception(std::current_exception(), text);
      }
    }
  };
  const auto outside = base::OutsideAllFlows();
  const auto handlers = event.Handlers();
  if (!handlers.empty()) sdk::Forget(raise(handlers, std::move(types), onFailure));
}

StorageCore::StorageCore(StorageNeeds given)
    : needs(Checked(std::move(given))),
      files(needs.files, settings.compression, types.KeysOfAllAccounts()),
      held(files),
      inDoubt(files, types) {}

std::shared_ptr<IConflictResolver> StorageCore::Resolver() {
  const std::lock_guard lock(mutex_);
  if (!resolver_) resolver_ = needs.types->ConflictResolver();
  if (!resolver_) resolver_ = std::make_shared<RemoteConflictResolver>();
  return resolver_;
}
std::shared_ptr<IConflictResolver> StorageCore::CurrentResolver() const {
  const std::lock_guard lock(mutex_);
  return resolver_;
}
void StorageCore::ForgetResolver() {
  const std::lock_guard lock(mutex_);
  resolver_ = nullptr;
}

ISyncedStorageClient& StorageCore::Client() const {
  if (needs.client->IsReady()) return *needs.client;
  ThrowNotReady(typeid(ISyncedStorageClient));
}

ISyncedStorageClient& StorageCore::ClientFor(const StorageAccount& account) const {
  if (UserId() != account.UserId) throw AccountChanged();
  return Client();
}

base::FreeTask<ServerRows> StorageCore::FetchRowsAsync(std::vector<std::string> keys, StorageAccount account,
                                                       base::CancellationToken token) {
  const base::SharedTask<ServerRows> reading = ClientFor(account).GetObjectsForSyncAsync(std::move(keys), token);
  co_await early.SettledAsync(reading, token);
  co_return reading.Result();
}

bool StorageCore::IsOnServer(const std::string& key, IStorageObject& object) {
  return !inDoubt.Contains(key) && StorageAncestorHash::LocalUnchanged(object);
}
void StorageCore::MarkPendingUpload(const std::string& key) {
  if (types.IsSynced(key)) owed.Mark(key);
}
void StorageCore::ClearPendingUpload(const std::string& key) {
  owed.Clear(key);
  tracker.ClearWriteTimeout(key);
  inDoubt.Clear(key);
}

void StorageCore::CountAdoption(IStorageObject& object) { object.Notes().Adoption = ++adoptions; }
void StorageCore::ReportRemoteAdopted(std::vector<StorageType> all) {
  if (!all.empty()) RaiseLater(onRemoteDataAdopted, std::move(all), "OnRemoteDataAdopted subscriber threw");
}

base::FreeTask<> StorageCore::WriteLocalAsync(const Definition& definition, StorageObjectRef object,
                                              base::CancellationToken token) {
  const std::string text = SyncedStorageSerializer::Serialize(*object).Local;
  co_await files.WriteTextAsync(definition.Key, text, definition.Encryption, token);
  written.Set(definition.Key, text);
}

base::FreeTask<> StorageCore::WriteServerCopyAsync(const Definition& definition, StorageObjectRef object,
                                                   base::CancellationToken token) {
  co_await WriteLocalAsync(definition, object, token);
  ClearPendingUpload(definition.Key);
  // A write that still arrives counts as a new change, since this device has given it up.
  inDoubt.ForgetLate(definition.Key);
  if (!StorageAncestorHash::LocalUnchanged(*object)) MarkPendingUpload(definition.Key);
}

void StorageCore::ReportUnsaved(const std::string& key, const std::exception_ptr& failure) {
  const std::string reason = base::Describe(failure);
  {
    const std::lock_guard lock(mutex_);
    if (std::exchange(unsaved_[key], reason) == reason) return;
  }
  CloudStorageLogger::Service().Exception(failure, "Failed to save to local storage for " + key);
  tracker.NotifyCriticalError("FailedToSaveLocal", base::MessageOf(failure), reason, false);
}
void StorageCore::NoteSaved(const std::string& key) {
  const std::lock_guard lock(mutex_);
  unsaved_.erase(key);
}

bool MustPass(const std::exception_ptr& error) {
  return base::As<base::Cancelled>(error) || base::As<sdk::ReentrantLockException>(error);
}

}  // namespace server
