/*
 * Keeps the synced storage of each account in memory and answers the calls that read, write and
 * synchronize it. A device has to become the master by a synchronize call and then a complete call
 * before its writes are accepted, and the sequence numbers of its writes must then follow the
 * stored ones. Handlers and test methods work on the same accounts under one mutex, so a row, an
 * override or a lock that a test sets counts from the next call on.
 */
#include "tests/server/support/StandInStorage.h"

#include "base/Time.h"
#include "server/core/calls/JsonStruct.h"
#include "server/wire/synced_storage.pb.h"

namespace api = nakama::api;
using PutResp = api::SyncedStoragePutObjectsAtomicResp;
using SyncResp = api::SyncedStorageSynchronizeResp;
using CompleteResp = api::SyncedStorageCompleteSyncResp;

static std::int64_t Now() { return base::Date::UtcNow().UnixSeconds(); }

StandInStorage::StandInStorage(std::shared_ptr<StandInServer> server) : server_(std::move(server)) {
  AddWrites();
  AddSync();
}

std::optional<StandInStorage::Row> StandInStorage::Find(const std::string& userId, const std::string& key) const {
  const std::lock_guard lock(mutex_);
  const auto account = accounts_.find(userId);
  if (account == accounts_.end()) return {};
  const auto row = account->second.rows.find(key);
  return row == account->second.rows.end() ? std::nullopt : std::optional(row->second);
}
void StandInStorage::Put(const std::string& userId, const std::string& key, Row row) {
  const std::lock_guard lock(mutex_);
  accounts_[userId].rows[key] = std::move(row);
}
void StandInStorage::Override(const std::string& userId, const std::string& key, std::string data) {
  const std::lock_guard lock(mutex_);
  // A new override replaces the earlier one of the key and gets a new token. A device that has
  // only seen the old token fails to complete and must synchronize again.
  accounts_[userId].overrides[key] = {"override" + std::to_string(++lastToken_), std::move(data)};
}
void StandInStorage::Lock(const std::string& userId, const std::string& installationId, double seconds) {
  const std::lock_guard lock(mutex_);
  accounts_[userId].syncing = installationId;
  // Time counts in whole seconds, and fractions are cut off. A lock of 0.5 seconds ends at the
  // current second and thus has run out already.
  accounts_[userId].syncingUntil = Now() + static_cast<std::int64_t>(seconds);
}

void StandInStorage::BackUp() {
  const std::lock_guard lock(mutex_);
  // Copies rows, overrides, master and lock alike. The token counter is not part of it, so tokens
  // stay unique after a restore.
  backup_ = accounts_;
}
void StandInStorage::ComeBack() {
  const std::lock_guard lock(mutex_);
  // Without an earlier BackUp this leaves no accounts at all.
  accounts_ = backup_;
}

static std::string DataOf(const api::SyncedStorageObject& object) {
  // Missing data becomes an empty text, and Fill leaves the field out again for an empty text.
  return object.has_data() ? server::JsonFromStruct(object.data()) : "";
}
static void Fill(api::SyncedStorageObject& object, const std::string& key, const StandInStorage::Row& row) {
  object.set_key(key);
  object.set_sequence(row.sequence);
  if (!row.data.empty()) *object.mutable_data() = server::StructFromJson(row.data);
  object.set_updated_at_unix(row.updatedAt);
}

void StandInStorage::AddWrites() {
  server_->On<api::SyncedStorageGetObjectsReq, api::SyncedStorageGetObjectsResp>(
      get, [this](const api::SyncedStorageGetObjectsReq& request, auto& caller) {
        const std::lock_guard lock(mutex_);
        // The account is created on first use, with no rows and no master.
        const Account& account = accounts_[caller.userId];
        api::SyncedStorageGetObjectsResp answer;
        for (const std::string& key : request.keys()) {
          const auto row = account.rows.find(key);
          if (row != account.rows.end()) Fill((*answer.mutable_objects())[key], key, row->second);
        }
        return answer;
      });
  server_->On<api::SyncedStoragePutObjectsAtomicReq, PutResp>(
      put, [this](const api::SyncedStoragePutObjectsAtomicReq& request, auto& caller) {
        const std::lock_guard lock(mutex_);
        Account& account = accounts_[caller.userId];
        PutResp answer;
        // An unfinished synchronization blocks writes from every device, even the one that
        // synchronizes, until it is completed or its time is up.
        const bool isLocked = !account.syncing.empty() && account.syncingUntil > Now();
        if (account.master != request.installation_id() || isLocked) {
          answer.set_status(PutResp::SYNC_REQUIRED);
          return answer;
        }
        // All objects are checked before the first one is stored, so a single mismatch leaves
        // every row as it was. The answer names the stored number of each key that did not fit.
        for (const api::SyncedStorageObject& object : request.objects()) {
          const auto row = account.rows.find(object.key());
          const std::int64_t stored = row == account.rows.end() ? 0 : row->second.sequence;
          const bool isSame = row != account.rows.end() && row->second.isFromSync && object.sequence() == stored;
          // If 4 is stored, 5 is accepted, and 4 only for a row that came from a synchronization.
          // A missing row counts as 0, so its first number is 1.
          if (object.sequence() != stored + 1 && !isSame)
            (*answer.mutable_sequence_mismatches())[object.key()] = stored;
        }
        if (answer.sequence_mismatches_size() > 0) {
          answer.set_status(PutResp::SEQUENCE_OUT_OF_ORDER);
          return answer;
        }
        for (const api::SyncedStorageObject& object : request.objects()) {
          // The omitted last field makes isFromSync false, so a number can be used again only once
          // after a synchronization.
          account.rows[object.key()] = {object.sequence(), DataOf(object), Now()};
        }
        return answer;
      });
}

void StandInStorage::AddSync() {
  server_->On<api::SyncedStorageSynchronizeReq, SyncResp>(
      synchronize, [this](const api::SyncedStorageSynchronizeReq& request, auto& caller) {
        const std::lock_guard lock(mutex_);
        Account& account = accounts_[caller.userId];
        const std::string& device = request.installation_id();
        SyncResp answer;
        // Filled before the status is decided, so each of the answers below carries the stored
        // numbers.
        for (const std::string& key : request.key_scope().keys()) {
          const auto row = account.rows.find(key);
          if (row != account.rows.end()) (*answer.mutable_metadata())[key].set_sequence(row->second.sequence);
        }
        const auto fill = [&](auto& overrides) {
          for (const auto& [key, wish] : account.overrides) {
            api::SyncedStorageOverrideObject& one = overrides[key];
            one.set_key(key);
            one.set_token(wish.token);
            *one.mutable_data() = server::StructFromJson(wish.data);
          }
        };
        // Only another device is turned away, and only until the deadline. The device that holds
        // the lock may start over, which renews it.
        if (!account.syncing.empty() && account.syncing != device && account.syncingUntil > Now()) {
          answer.set_sync_status(SyncResp::OTHER_DEVICE_SYNCING);
          auto& active = *answer.mutable_other_device_syncing_data()->mutable_active_sync_data();
          active.set_syncing_installation_id(account.syncing);
          active.set_deadline_unix(static_cast<int>(account.syncingUntil));
          return answer;
        }
        // The master has nothing to do if there are no overrides and no synchronization was left
        // unfinished. No lock is taken then, and its writes go on.
        if (account.master == device && account.syncing.empty() && account.overrides.empty()) return answer;

        constexpr int lockSeconds = 30;
        account.syncing = device;
        account.syncingUntil = Now() + lockSeconds;
        // Kept for the complete call, which deletes the rows of these keys.
        account.scope = {request.key_scope().keys().begin(), request.key_scope().keys().end()};
        // The master gets only the overrides, whereas a new master also gets the stored rows of
        // its scope.
        if (account.master == device) {
          answer.set_sync_status(SyncResp::ALREADY_MASTER_APPLY_OVERRIDES);
          fill(*answer.mutable_already_master_apply_overrides_data()->mutable_server_overrides());
          return answer;
        }
        answer.set_sync_status(SyncResp::DEVICE_BECOMING_MASTER);
        auto& data = *answer.mutable_device_becoming_master_data();
        for (const std::string& key : account.scope) {
          const auto row = account.rows.find(key);
          if (row != account.rows.end()) Fill((*data.mutable_objects())[key], key, row->second);
        }
        fill(*data.mutable_server_overrides());
        return answer;
      });

  // Rows that are not sent get deleted.
  server_->On<api::SyncedStorageCompleteSyncReq, CompleteResp>(
      complete, [this](const api::SyncedStorageCompleteSyncReq& request, auto& caller) {
        const std::lock_guard lock(mutex_);
        Account& account = accounts_[caller.userId];
        CompleteResp answer;
        // A lock that has run out fails here even if no other device has asked since.
        if (account.syncing != request.installation_id() || account.syncingUntil <= Now()) {
          answer.set_status(CompleteResp::FAILURE_NOT_SYNCING);
          return answer;
        }
        // Every override must be acknowledged with its current token. One that was added after the
        // synchronize call fails the completion, and the rows, overrides and lock stay unchanged.
        for (const auto& [key, wish] : account.overrides) {
          const auto token = request.override_tokens().find(key);
          if (token != request.override_tokens().end() && token->second == wish.token) continue;
          answer.set_status(CompleteResp::FAILURE_OVERRIDE_TOKEN_MISMATCH);
          return answer;
        }
        account.overrides.clear();
        for (const std::string& key : account.scope) account.rows.erase(key);
        for (const api::SyncedStorageObject& object : request.objects()) {
          // The numbers are taken as sent, without the check that a put makes. The last field
          // allows the next put to repeat them.
          account.rows[object.key()] = {object.sequence(), DataOf(object), Now(), true};
        }
        // Makes the device the master and removes the lock in one step, after which its puts are
        // accepted.
        account.master = std::exchange(account.syncing, "");
        return answer;
      });
}
