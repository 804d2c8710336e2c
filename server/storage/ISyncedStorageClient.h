#pragma once
#include <map>
#include <optional>

#include "server/core/calls/INakamaClient.h"
#include "server/storage/SyncedStorageSerializer.h"

namespace server {

// A row on the server. `Data` is the object as JSON, without the members that belong to a device; empty if the row has
// no data.
struct SyncedStorageObject {
  std::string Key;
  std::int64_t Sequence = 0;
  std::string Data = {};
  std::int64_t UpdatedAtUnix = 0;  // only compared for equality
};
using ServerRows = std::map<std::string, SyncedStorageObject>;  // by key

// Returns null if there is no such row or it has no data.
inline const SyncedStorageObject* RowWithData(const ServerRows& rows, const std::string& key) {
  const auto row = rows.find(key);
  return row == rows.end() || row->second.Data.empty() ? nullptr : &row->second;
}

// Members that the server wants changed in the device's object. The token acknowledges the change.
struct OverrideObject {
  std::string Key, Token, Data;
};
using ServerOverrides = std::map<std::string, OverrideObject>;  // by key

// Which device may write. The master is the device that may.
enum class SyncLockStatus { Master = 0, NotMaster = 1, Syncing = 2 };
struct SyncStatus {
  SyncLockStatus LockStatus = SyncLockStatus::Master;
  std::string MasterInstallationId;
};

enum class PutObjectStatus { Success = 0, SequenceOutOfOrder = 1, SyncRequired = 2 };
struct PutObjectsAtomicResult {
  PutObjectStatus Status = PutObjectStatus::Success;
  std::optional<server::SyncStatus> SyncStatus = {};
  std::map<std::string, std::int64_t> SequenceMismatches = {};  // the server's sequence numbers, by key
};

enum class SynchronizeStatus {
  AlreadyMaster = 0,
  AlreadyMasterApplyOverrides = 1,
  DeviceBecomingMaster = 2,
  OtherDeviceSyncing = 3,
};
struct ObjectMetadata {
  std::int64_t Sequence = 0;
  bool Override = false;  // the server wants to change members of the object
};
// Another device that is synchronizing the account until the deadline.
struct ActiveSyncData {
  std::string SyncingInstallationId;
  int DeadlineUnix = 0;
};
struct SynchronizeResult {
  SynchronizeStatus Status = SynchronizeStatus::AlreadyMaster;
  std::map<std::string, ObjectMetadata> Metadata = {};  // for all requested keys with a row on the server
  server::ServerOverrides ServerOverrides = {};
  ServerRows Objects = {};
  std::optional<server::ActiveSyncData> ActiveSyncData = {};
};

enum class CompleteSyncStatus { Success = 0, FailureOverrideTokenMismatch = 1, FailureNotSyncing = 2 };
const base::EnumNames& NamesOf(CompleteSyncStatus);
struct CompleteSyncResult {
  CompleteSyncStatus Status = CompleteSyncStatus::Success;
  std::optional<server::SyncStatus> SyncStatus = {};
};

// Calls the server's synced storage. The calls fail with base::RpcError, or with an argument error if an argument is
// missing or the response has an unknown status. Thread-safe.
class ISyncedStorageClient : public virtual INakamaClient {
 public:
  // Stores all rows or none.
  virtual base::FreeTask<PutObjectsAtomicResult> PutObjectsAtomicAsync(std::string installationId,
                                                                       std::vector<SyncedStorageObject> objects,
                                                                       base::CancellationToken token = {}) = 0;
  // Reads rows of the account to which `sessionToken` belongs, or without a token of the signed-in account. Keys
  // without a row are omitted.
  virtual base::FreeTask<ServerRows> GetObjectsAsync(std::vector<std::string> keys, base::CancellationToken token = {},
                                                     std::optional<std::string> sessionToken = {}) = 0;
  // Reads a single row; empty if the server does not have it.
  virtual base::FreeTask<std::optional<SyncedStorageObject>> GetObjectAsync(
      std::string key, base::CancellationToken token = {}, std::optional<std::string> sessionToken = {}) = 0;
  // Like GetObjectsAsync, for use during a synchronization: has a longer deadline.
  virtual base::FreeTask<ServerRows> GetObjectsForSyncAsync(std::vector<std::string> keys,
                                                            base::CancellationToken token = {}) = 0;
  virtual base::FreeTask<SynchronizeResult> SynchronizeAsync(std::string installationId,
                                                             std::vector<std::string> keyScope,
                                                             base::CancellationToken token = {}) = 0;
  virtual base::FreeTask<CompleteSyncResult> CompleteSyncAsync(std::string installationId,
                                                               std::map<std::string, std::string> overrideTokens,
                                                               std::vector<SyncedStorageObject> objects,
                                                               base::CancellationToken token = {}) = 0;
};

}  // namespace server
