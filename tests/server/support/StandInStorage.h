#pragma once
#include <map>
#include <mutex>
#include <optional>
#include <string>

#include "tests/server/support/StandInServer.h"

// The synced storage of the stand-in server. Has the rows, the master and the overrides of each account. As strict as a
// real server may be.
class StandInStorage {
 public:
  explicit StandInStorage(std::shared_ptr<StandInServer> server);
  ~StandInStorage() { server_->End(); }

  struct Row {
    std::int64_t sequence = 0;
    std::string data;  // JSON
    std::int64_t updatedAt = 0;
    bool isFromSync = false;  // the next write may use the same number again
  };
  std::optional<Row> Find(const std::string& userId, const std::string& key) const;
  // Sequence 0 stands for a row of an earlier release.
  void Put(const std::string& userId, const std::string& key, Row row);
  void Override(const std::string& userId, const std::string& key, std::string data);
  void Lock(const std::string& userId, const std::string& installationId, double seconds);
  void BackUp();
  void ComeBack();  // restores the state of BackUp

  static constexpr const char *put = "nakama.api.SyncedStorage/SyncedStoragePutObjectsAtomic",
                              *get = "nakama.api.SyncedStorage/SyncedStorageGetObjects",
                              *synchronize = "nakama.api.SyncedStorage/SyncedStorageSynchronize",
                              *complete = "nakama.api.SyncedStorage/SyncedStorageCompleteSync";

 private:
  struct Wish {
    std::string token, data;
  };
  struct Account {
    std::map<std::string, Row> rows;
    std::map<std::string, Wish> overrides;
    std::string master, syncing;  // installation ids
    std::int64_t syncingUntil = 0;
    std::vector<std::string> scope;  // the keys of the synchronization under way
  };
  void AddWrites();
  void AddSync();

  const std::shared_ptr<StandInServer> server_;
  mutable std::mutex mutex_;
  std::map<std::string, Account> accounts_, backup_;
  int lastToken_ = 0;
};
