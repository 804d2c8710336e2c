/*
 * Turns the operations of the synced storage into gRPC calls, and the answers into the client's
 * own types. Arguments are checked before a request is built; CallAsync of the base class then
 * sends it with the user's metadata and one of three deadlines. The helpers in the unnamed
 * namespace convert both ways: object data is a protobuf Struct in the messages and JSON text in
 * the client. A refusal by the server comes back as a status in the result, while a status number
 * that the client does not know throws.
 */
#include "server/storage/GrpcSyncedStorageClient.h"

#include <limits>

#include "base/Errors.h"
#include "server/core/calls/JsonStruct.h"
#include "server/wire/synced_storage.pb.h"

namespace server {
namespace api = nakama::api;
using base::CancellationToken;
using base::FreeTask;
ENUM_NAMES(CompleteSyncStatus, Success, FailureOverrideTokenMismatch, FailureNotSyncing)

namespace {
template <class Request, class Response>
constexpr Method<Request, Response> Call(const char* name) {
  return {"nakama.api.SyncedStorage", name};
}
constexpr auto put = Call<api::SyncedStoragePutObjectsAtomicReq, api::SyncedStoragePutObjectsAtomicResp>(
    "SyncedStoragePutObjectsAtomic");
constexpr auto get = Call<api::SyncedStorageGetObjectsReq, api::SyncedStorageGetObjectsResp>("SyncedStorageGetObjects");
constexpr auto synchronize =
    Call<api::SyncedStorageSynchronizeReq, api::SyncedStorageSynchronizeResp>("SyncedStorageSynchronize");
constexpr auto complete =
    Call<api::SyncedStorageCompleteSyncReq, api::SyncedStorageCompleteSyncResp>("SyncedStorageCompleteSync");

// Converts a number of the protocol to the client's enumeration, which has the same values.
template <class Status>
Status MapStatus(int number, Status last, const char* unknown) {
  // Only the range is checked, so the values must run from 0 to `last` without gaps. If `last` is
  // 2, then 0, 1 and 2 pass, and -1 and 3 throw. When an enumeration gets a further value at its
  // end, the callers must pass that one as `last`.
  if (number >= 0 && number <= static_cast<int>(last)) return static_cast<Status>(number);
  throw base::ArgumentRangeError(unknown, "status", std::to_string(number));
}

template <class Response>
std::optional<SyncStatus> ToSyncStatus(const Response& response) {
  // Protobuf returns a default message for a field that is not set. Without this check, a missing
  // status would look like lock status 0 with no master installation.
  if (!response.has_sync_status()) return {};
  const api::SyncStatus& status = response.sync_status();
  return SyncStatus{MapStatus(status.lock_status(), SyncLockStatus::Syncing, "Unknown lock status"),
                    status.master_installation_id()};
}

ServerRows MapRows(const google::protobuf::Map<std::string, api::SyncedStorageObject>& objects) {
  ServerRows rows;
  for (const auto& [key, row] : objects) {
    // The key is stored in the row as well, so that a row taken out of the map, as in
    // GetObjectAsync, still tells which object it is. has_data keeps a row without data apart from
    // one whose data is an object with no fields.
    rows[key] = {key, row.sequence(), row.has_data() ? JsonFromStruct(row.data()) : "", row.updated_at_unix()};
  }
  return rows;
}

ServerOverrides MapOverrides(const google::protobuf::Map<std::string, api::SyncedStorageOverrideObject>& objects) {
  ServerOverrides overrides;
  for (const auto& [key, one] : objects) {
    overrides[key] = {key, one.token(), one.has_data() ? JsonFromStruct(one.data()) : ""};
  }
  return overrides;
}

template <class Request>
void AddRows(Request& request, const std::vector<SyncedStorageObject>& objects) {
  // Rows are appended in the given order, and two objects with the same key become two rows.
  for (const SyncedStorageObject& object : objects) {
    api::SyncedStorageObject& row = *request.add_objects();
    row.set_key(object.Key);
    row.set_sequence(object.Sequence);
    // Without data the field stays unset, since mutable_data alone would already create a Struct
    // and send it as data.
    if (!object.Data.empty()) *row.mutable_data() = StructFromJson(object.Data);
  }
}

void RequireInstallation(const std::string& id) {
  if (id.empty()) throw base::ArgumentError("Installation ID cannot be null or empty", "installationId");
}

double Seconds(int milliseconds) {
  // Dividing by 1000.0 keeps fractions: 250 becomes 0.25, where an integer division would give 0.
  // Zero and negative numbers become infinity, which means no deadline.
  return milliseconds > 0 ? milliseconds / 1000.0 : std::numeric_limits<double>::infinity();
}
}  // namespace

GrpcSyncedStorageClient::GrpcSyncedStorageClient(int shortDeadlineMs, int longDeadlineMs, int syncDeadlineMs)
    : short_(Seconds(shortDeadlineMs)), long_(Seconds(longDeadlineMs)), sync_(Seconds(syncDeadlineMs)) {}

FreeTask<PutObjectsAtomicResult> GrpcSyncedStorageClient::PutObjectsAtomicAsync(
    std::string installationId, std::vector<SyncedStorageObject> objects, CancellationToken token) {
  RequireInstallation(installationId);
  if (objects.empty()) throw base::ArgumentNullError("Objects", "Objects can not be empty");
  api::SyncedStoragePutObjectsAtomicReq request;
  request.set_installation_id(installationId);
  AddRows(request, objects);
  const auto answer = co_await CallAsync(put, request, GetUserMetadata(), token, short_);
  // A rejected write is an ordinary result: the caller must look at Status and, where sequences
  // differ, at the mismatches. An unknown status throws only after the server has answered, so the
  // exception does not prove that nothing was stored.
  co_return {.Status = MapStatus(answer.status(), PutObjectStatus::SyncRequired, "Unknown put object status"),
             .SyncStatus = ToSyncStatus(answer),
             .SequenceMismatches = {answer.sequence_mismatches().begin(), answer.sequence_mismatches().end()}};
}

FreeTask<ServerRows> GrpcSyncedStorageClient::GetObjectsAsync(std::vector<std::string> keys, CancellationToken token,
                                                              std::optional<std::string> sessionToken) {
  return ReadAsync(std::move(keys), std::move(token), std::move(sessionToken), long_);
}
FreeTask<std::optional<SyncedStorageObject>> GrpcSyncedStorageClient::GetObjectAsync(
    std::string key, CancellationToken token, std::optional<std::string> sessionToken) {
  if (key.empty()) throw base::ArgumentNullError("key", "Key cannot be null or empty");
  const ServerRows rows = co_await GetObjectsAsync({key}, token, sessionToken);
  const auto row = rows.find(key);
  // A key that the answer lacks gives nullopt, not an error.
  co_return row == rows.end() ? std::nullopt : std::optional(row->second);
}
FreeTask<ServerRows> GrpcSyncedStorageClient::GetObjectsForSyncAsync(std::vector<std::string> keys,
                                                                     CancellationToken token) {
  // The same read as GetObjectsAsync, but with the deadline of a synchronization and without a
  // session token.
  return ReadAsync(std::move(keys), std::move(token), {}, sync_);
}

FreeTask<ServerRows> GrpcSyncedStorageClient::ReadAsync(std::vector<std::string> keys, CancellationToken token,
                                                        std::optional<std::string> sessionToken, double deadline) {
  // Checked here for all reads, because the public methods pass their keys on unchecked.
  if (keys.empty()) throw base::ArgumentNullError("keys", "Keys can not be empty");
  api::SyncedStorageGetObjectsReq request;
  request.mutable_keys()->Add(keys.begin(), keys.end());
  const auto answer = co_await CallAsync(get, request, GetUserMetadata(sessionToken), token, deadline);
  co_return MapRows(answer.objects());
}

FreeTask<SynchronizeResult> GrpcSyncedStorageClient::SynchronizeAsync(std::string installationId,
                                                                      std::vector<std::string> keyScope,
                                                                      CancellationToken token) {
  RequireInstallation(installationId);
  if (keyScope.empty()) throw base::ArgumentError("Key scope must hold at least one key", "keyScope");
  api::SyncedStorageSynchronizeReq request;
  request.set_installation_id(installationId);
  request.mutable_key_scope()->mutable_keys()->Add(keyScope.begin(), keyScope.end());
  const auto answer = co_await CallAsync(synchronize, request, GetUserMetadata(), token, sync_);
  // The status is converted first, so an unknown number throws before any other part of the answer
  // is used.
  SynchronizeResult result{
      .Status = MapStatus(answer.sync_status(), SynchronizeStatus::OtherDeviceSyncing, "Unknown synchronize status")};
  // The metadata is copied whatever the status is. The switch below then reads only the part of
  // the answer that belongs to the status, and the other members of the result keep their
  // defaults.
  for (const auto& [key, metadata] : answer.metadata()) {
    result.Metadata[key] = {metadata.sequence(), metadata.override()};
  }
  switch (result.Status) {
    case SynchronizeStatus::AlreadyMaster:
      break;
    case SynchronizeStatus::AlreadyMasterApplyOverrides:
      result.ServerOverrides = MapOverrides(answer.already_master_apply_overrides_data().server_overrides());
      break;
    case SynchronizeStatus::DeviceBecomingMaster:
      result.Objects = MapRows(answer.device_becoming_master_data().objects());
      result.ServerOverrides = MapOverrides(answer.device_becoming_master_data().server_overrides());
      break;
    case SynchronizeStatus::OtherDeviceSyncing:
      // The server may leave out who is synchronizing; ActiveSyncData then keeps its default.
      if (!answer.other_device_syncing_data().has_active_sync_data()) break;
      // Declared directly in the switch, which compiles only because no label follows. A case
      // added below needs braces around this one, and a break at its end.
      const auto& other = answer.other_device_syncing_data().active_sync_data();
      result.ActiveSyncData = {other.syncing_installation_id(), other.deadline_unix()};
  }
  co_return result;
}

FreeTask<CompleteSyncResult> GrpcSyncedStorageClient::CompleteSyncAsync(
    std::string installationId, std::map<std::string, std::string> overrideTokens,
    std::vector<SyncedStorageObject> objects, CancellationToken token) {
  // Only the installation is checked. Unlike PutObjectsAtomicAsync, this call accepts an empty
  // list of objects, and also an empty map of tokens, and sends the request all the same.
  RequireInstallation(installationId);
  api::SyncedStorageCompleteSyncReq request;
  request.set_installation_id(installationId);
  request.mutable_override_tokens()->insert(overrideTokens.begin(), overrideTokens.end());
  AddRows(request, objects);
  const auto answer = co_await CallAsync(complete, request, GetUserMetadata(), token, sync_);
  // A token mismatch or a synchronization that is not running arrives as a status, so a call that
  // returns normally has not necessarily completed anything.
  co_return {MapStatus(answer.status(), CompleteSyncStatus::FailureNotSyncing, "Unknown complete sync status"),
             ToSyncStatus(answer)};
}

}  // namespace server
