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
  std::shared_ptr<IIdentityService> identity;
  std::shared_ptr<ISyncedStorageClient> client;
  std::shared_ptr<sdk::IConnectivityService> connectivity = nullptr;  // may be none
  std::shared_ptr<StorageTrackerRegistry> trackers = std::make_shared<StorageTrackerRegistry>();
  std::string ownerPreference = "nakama.storage.userId";  // has the account whose data is on the device
};

// The account changed while something was done for the one before.
struct AccountChanged : base::Cancelled {
  AccountChanged() : Cancelled({}, "The account changed.") {}
};

// On whose behalf a flush or a synchronization runs, from its beginning to its end.
struct StorageAccount {
  std::string UserId;
  int InDoubtGeneration = 0;
};

// Tells the subscribers of now, on a background thread: they may load, which takes the storage's lock. What one of them
// throws is logged with this text.
using TypesEvent = base::SharedEvent<void(std::vector<StorageType>)>;
void RaiseLater(const TypesEvent& event, std::vector<StorageType> types, const char* onFailure);

// What all parts of the storage work with. The service owns it; each part of it looks after its own threads.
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
  std::int64_t syncAttempt = 0;    // the synchronization under way; with the storage's lock held
  std::atomic<int> adoptions = 0;  // counts how often a live instance got the server's content
  TypesEvent onRemoteDataAdopted{"OnRemoteDataAdopted"};

  std::string UserId() const { return needs.api->UserId(); }
  std::string InstallationId() const { return needs.identity->GetInstallationId(); }
  StorageAccount Account() const { return {UserId(), inDoubt.Generation()}; }

  // The one of this account, whom the registry has made.
  std::shared_ptr<IConflictResolver> Resolver();
  std::shared_ptr<IConflictResolver> CurrentResolver() const;  // none until somebody needed it
  void ForgetResolver();

  // For each single call. Throws when it is not ready, and AccountChanged when somebody else is signed in.
  ISyncedStorageClient& Client() const;
  ISyncedStorageClient& ClientFor(const StorageAccount& account) const;

  // With the object cache off, the live instances last for one piece of work: called when the next one begins.
  void DropUncached();

  bool IsOnServer(const std::string& key, IStorageObject& object);  // exactly this, for certain
  void MarkPendingUpload(const std::string& key);                   // of keys that the server has
  void ClearPendingUpload(const std::string& key);

  // The object gets the server's content, with its lock held. A save that was wanted before is over; what the game
  // changes from now on is not.
  void CountAdoption(IStorageObject& object);
  // Tells of such objects. With the storage's lock held; who hears of it comes later.
  void ReportRemoteAdopted(std::vector<StorageType> all);

  // The object's file. The second one is for a server's row, which takes the place of what the device had: only what
  // OnLoaded has made of it is still to be sent.
  base::SharedTask<> WriteLocalAsync(const Definition& definition, StorageObjectRef object,
                                     base::CancellationToken token = {});
  base::SharedTask<> WriteServerCopyAsync(const Definition& definition, StorageObjectRef object,
                                          base::CancellationToken token = {});

  // A disk may stay full for hours, and whoever saves tries again every few seconds: the same failure is told once,
  // until the object's file is written.
  void ReportUnsaved(const std::string& key, const std::exception_ptr& failure);
  void NoteSaved(const std::string& key);

 private:
  mutable std::mutex mutex_;
  std::shared_ptr<IConflictResolver> resolver_;
  std::map<std::string, std::string> unsaved_;  // by key, why
};

// Whether a failure is nobody's to handle: let it pass.
bool MustPass(const std::exception_ptr& error);

}  // namespace server
