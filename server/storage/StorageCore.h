#pragma once
#include "sdk/identity/IIdentityService.h"
#include "server/core/INakamaApiService.h"
#include "server/storage/CloudStorageSettings.h"
#include "server/storage/IStorageService.h"
#include "server/storage/ISyncedStorageClient.h"
#include "server/storage/StorageDefinitions.h"
#include "server/storage/StorageEarlySaves.h"
#include "server/storage/StorageMarks.h"
#include "server/storage/StorageTrackerRegistry.h"
#include "server/storage/sync/StorageConflictNotificationQueue.h"
#include "server/storage/sync/StorageHeldRows.h"
#include "server/storage/sync/StorageInDoubtWrites.h"

namespace sdk {
class IConnectivityService;
}

namespace server {

struct StorageNeeds {
  CloudStorageSettingsAsset settings = {};
  std::shared_ptr<const IStorageTypeRegistry> types;
  std::shared_ptr<sdk::CompressedFileSystem> files;
  std::shared_ptr<INakamaApiService> api;
  std::shared_ptr<sdk::IIdentityService> identity;
  std::shared_ptr<ISyncedStorageClient> client;
  std::shared_ptr<sdk::IConnectivityService> connectivity = nullptr;  // may be null
  std::shared_ptr<StorageTrackerRegistry> trackers = std::make_shared<StorageTrackerRegistry>();
  // The preference with the id of the account that owns the data on the device.
  std::string ownerPreference = "nakama.storage.userId";
};

// Thrown by work for an account that is no longer signed in.
struct AccountChanged : base::Cancelled {
  AccountChanged() : Cancelled({}, "The account changed.") {}
};

// The account that a flush or a synchronization runs for, from its start to its end.
struct StorageAccount {
  std::string UserId;
  int InDoubtGeneration = 0;
};

// Calls the current subscribers on a background thread, since they may load objects, which takes the storage's lock.
// Exceptions are logged with `onFailure`.
using TypesEvent = base::SharedEvent<void(std::vector<StorageType>)>;
void RaiseLater(const TypesEvent& event, std::vector<StorageType> types, const char* onFailure);

// The state shared by all parts of the storage. Owned by StorageService. Each member is thread-safe by itself, except
// `syncAttempt`.
struct StorageCore {
  using Definition = StorageObjectDefinition;
  explicit StorageCore(StorageNeeds needs);

  const StorageNeeds needs;
  const CloudStorageSettingsAsset& settings = needs.settings;
  const StorageDefinitions types{*needs.types};
  StorageLocalPersistence files;
  StorageObjectCache cache;
  StorageDirtyTracker dirty;
  StoragePendingUploadLedger owed;
  StorageWriteHashCache written;
  StorageHeldRows held;
  StorageInDoubtWrites inDoubt;
  StorageEarlySaves early{*this};
  StorageTrackerRegistry& tracker = *needs.trackers;
  std::atomic<bool> isSynced = false;
  StorageConflictNotificationQueue notices{isSynced, [this] { return CurrentResolver(); }};
  std::int64_t syncAttempt = 0;    // the running synchronization, or 0; guarded by the storage's lock
  std::atomic<int> adoptions = 0;  // how often live instances have received the server's content
  TypesEvent onRemoteDataAdopted{"OnRemoteDataAdopted"};

  std::string UserId() const { return needs.api->UserId(); }
  std::string InstallationId() const { return needs.identity->GetInstallationId(); }
  StorageAccount Account() const { return {UserId(), inDoubt.Generation()}; }

  // Returns the object that decides conflicts with the server's copies. Each account gets a new one from the registry
  // of types, at the first call.
  std::shared_ptr<IConflictResolver> Resolver();
  std::shared_ptr<IConflictResolver> CurrentResolver() const;  // null before that call
  void ForgetResolver();

  // Call for each request. Both throw if the client is not ready; ClientFor throws AccountChanged if the account is no
  // longer signed in.
  ISyncedStorageClient& Client() const;
  ISyncedStorageClient& ClientFor(const StorageAccount& account) const;

  // Reads these rows for a synchronization. Call with the storage's lock held.
  base::FreeTask<ServerRows> FetchRowsAsync(std::vector<std::string> keys, StorageAccount account,
                                            base::CancellationToken token);

  // Whether the server certainly has exactly this content.
  bool IsOnServer(const std::string& key, IStorageObject& object);
  void MarkPendingUpload(const std::string& key);  // ignores keys that are not synchronized
  void ClearPendingUpload(const std::string& key);

  // Call with the object's lock held when it has received the server's content. Cancels saves that were requested
  // before; later changes by the game are saved.
  void CountAdoption(IStorageObject& object);
  // Raises onRemoteDataAdopted for these types. Call with the storage's lock held; subscribers are called later.
  void ReportRemoteAdopted(std::vector<StorageType> all);

  // WriteLocalAsync and WriteServerCopyAsync write the object's file. WriteServerCopyAsync is for a server's row that
  // replaces the device's data: only changes made by OnLoaded remain to be uploaded.
  base::FreeTask<> WriteLocalAsync(const Definition& definition, StorageObjectRef object,
                                   base::CancellationToken token = {});
  base::FreeTask<> WriteServerCopyAsync(const Definition& definition, StorageObjectRef object,
                                        base::CancellationToken token = {});

  // Logs a failed write and tells the trackers, unless the object's last write has failed for the same reason: a full
  // disk may make callers retry every few seconds.
  void ReportUnsaved(const std::string& key, const std::exception_ptr& failure);
  void NoteSaved(const std::string& key);

 private:
  mutable std::mutex mutex_;
  std::shared_ptr<IConflictResolver> resolver_;
  std::map<std::string, std::string> unsaved_;  // the reason, by key
};

// Returns true for cancellations and for ReentrantLockException, but not for failures that they have caused. The
// storage must pass these two on to its caller instead of handling them.
bool MustPass(const std::exception_ptr& error);

}  // namespace server
