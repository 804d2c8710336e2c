#pragma once
#include <map>
#include <mutex>
#include <optional>

#include "server/storage/ISyncedStorageClient.h"
#include "server/storage/StorageDefinitions.h"
#include "server/storage/StorageLocalPersistence.h"

namespace server {

// Remembers uploads without an answer, even if the program is killed. If the server later has such a row, it is this
// device's own upload and not a conflict. Thread-safe.
class StorageInDoubtWrites {
 public:
  StorageInDoubtWrites(StorageLocalPersistence& files, const StorageDefinitions& types)
      : files_(files), types_(types) {}

  using Rows = std::vector<SyncedStorageObject>;

  void Load();  // reads the file once; other calls do so when they need it

  // Returns a number that changes with each ForgetAll. Read it when an upload begins, and pass it to Record, which
  // ignores uploads that began before the latest ForgetAll.
  int Generation() const;
  // Call before the rows are sent. Returns the newly recorded ones; pass them to Withdraw if the server has certainly
  // not accepted them.
  Rows Record(int generation, const Rows& rows);
  void Withdraw(const Rows& rows);

  // Returns the hash of the own upload that equals the server's copy; empty if there is none. Sets `remoteHash` to the
  // hash of the server's copy if it was computed.
  std::string MatchOwnWrite(const std::string& key, IStorageObject& remote, std::string* remoteHash = nullptr);
  bool Contains(const std::string& key);
  // Whether an earlier upload may still arrive and replace the server's row, including uploads that this device has
  // given up.
  bool MayArrive(const std::string& key);
  // Makes MayArrive true for up to ten minutes. Call if an earlier run of the program may have uploaded the key without
  // recording it.
  void Suspect(const std::string& key);
  // Removes the record of the key's uploads. They may still arrive, and are recognized for ten more minutes.
  void Clear(const std::string& key);
  // Call when the server has accepted this row. After an upload, earlier uploads are forgotten, since the server
  // refuses them now. After a synchronization, they are still recognized for up to ten minutes.
  void Confirm(const SyncedStorageObject& row, bool isUpload);
  void ForgetLate(const std::string& key);  // late uploads are no longer recognized
  void ForgetAll();

 private:
  struct Attempt {
    std::int64_t Sequence = 0;  // the lowest sequence number of the recorded uploads
    std::vector<std::string> Hashes = {};
    static const base::Record& Fields();
  };
  std::map<std::string, Attempt>& Attempts();  // call Attempts and Persist with the lock held
  void Persist();

  StorageLocalPersistence& files_;
  const StorageDefinitions& types_;
  mutable std::recursive_mutex mutex_;  // recursive, since a subscriber of the log may call this class
  std::optional<std::map<std::string, Attempt>> attempts_;  // by key
  struct Late {
    std::vector<std::string> hashes = {};
    double until = 0;
    bool isPassed = false;  // the server has a row with a higher sequence number by now
  };
  std::map<std::string, Late> late_;  // by key
  int generation_ = 0;
};

}  // namespace server
