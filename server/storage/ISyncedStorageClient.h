#pragma once
#include <map>
#include <optional>

#include "server/core/calls/INakamaClient.h"
#include "server/storage/SyncedStorageSerializer.h"

namespace server {

// A row of the server. Its data is the object without what belongs to a device, as JSON; empty when it has none.
struct SyncedStorageObject {
  std::string Key;
  std::int64_t Sequence = 0;
  std::string Data = {};
  std::int64_t UpdatedAtUnix = 0;  // only compared
};
using ServerRows = std::map<std::string, SyncedStorageObject>;  // by key

// None when there is no such row, or one without data.
inline const SyncedStorageObject* RowWithData(const ServerRows& rows, const std::string& key) {
  const auto row = rows.find(key);
  return row == rows.end() || row->second.Data.empty() ? nullptr : &row->second;
}

// Members that the server wants in place of the device's own, acknowledged with the token.
struct OverrideObject {
  std::string Key, Token, Data;
};
using ServerOverrides = std::map<std::string, OverrideObject>;  // by key

// Who may write; the master is the device that does.
enum class SyncLockStatus { Master = 0, NotMaster = 1, Syncing = 2 };
struct SyncStatus {
  SyncLockStatus LockStatus = SyncLockStatus::Master;
  std::string MasterInstallationId;
};

enum class PutObjectStatus { Success = 0, SequenceOutOfOrder = 1, SyncRequired = 2 };
struct PutObjectsAtomicResult {
  PutObjectStatus Status = PutObjectStatus::Success;
  std::optional<server::SyncStatus> SyncStatus = {};
  std::map<std::string, std::int64_t> SequenceMismatches = {};  // what the server has, by key
};

enum class SynchronizeStatus {
  AlreadyMaster = 0,
  AlreadyMasterApplyOverrides = 1,
  DeviceBecomingMaster = 2,
  OtherDeviceSyncing = 3,
};
struct ObjectMetadata {
  std::int64_t Sequence = 0;
  bool Override = false;  // the server wants it changed
};
// Another device that holds the account until then.
struct ActiveSyncData {
  std::string SyncingInstallationId;
  int DeadlineUnix = 0;
};
struct SynchronizeResult {
  SynchronizeStatus Status = SynchronizeStatus::AlreadyMaster;
  std::map<std::string, ObjectMetadata> Metadata = {};  // of all rows that the server has, by key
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

// The server's side of the synced storage. A call fails with base::RpcError, or with an argument error before anything
// is sent. From any thread.
class ISyncedStorageClient : public virtual INakamaClient {
 public:
  // All rows or none.
  virtual base::SharedTask<PutObjectsAtomicResult> PutObjectsAtomicAsync(std::string installationId,
                                                                         std::vector<SyncedStorageObject> objects,
                                                                         base::CancellationToken token = {}) = 0;
  // Of the account of that session, or of the current one. Keys without a row are missing.
  virtual base::SharedTask<ServerRows> GetObjectsAsync(std::vector<std::string> keys,
                                                       base::CancellationToken token = {},
                                                       std::optional<std::string> sessionToken = {}) = 0;
  // One of them; none when the server has no row.
  virtual base::SharedTask<std::optional<SyncedStorageObject>> GetObjectAsync(
      std::string key, base::CancellationToken token = {}, std::optional<std::string> sessionToken = {}) = 0;
  // The same as part of a synchronization, with its deadline.
  virtual base::SharedTask<ServerRows> GetObjectsForSyncAsync(std::vector<std::string> keys,
                                                              base::CancellationToken token = {}) = 0;
  virtual base::SharedTask<SynchronizeResult> SynchronizeAsync(std::string installationId,
                                                               std::vector<std::string> keyScope,
                                                               base::CancellationToken token = {}) = 0;
  virtual base::SharedTask<CompleteSyncResult> CompleteSyncAsync(std::string installationId,
                                                                 std::map<std::string, std::string> overrideTokens,
                                                                 std::vector<SyncedStorageObject> objects,
                                                                 base::CancellationToken token = {}) = 0;
};

}  // namespace server
