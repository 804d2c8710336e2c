#pragma once
#include <map>
#include <mutex>
#include <optional>

#include "server/storage/ISyncedStorageClient.h"
#include "server/storage/StorageDefinitions.h"
#include "server/storage/StorageLocalPersistence.h"

namespace server {

// Remembers the uploads whose answer did not come, also over a kill: when the server turns out to have such a row, it
// is this device's own and no conflict. From any thread.
class StorageInDoubtWrites {
 public:
  StorageInDoubtWrites(StorageLocalPersistence& files, const StorageDefinitions& types)
      : files_(files), types_(types) {}

  using Rows = std::vector<SyncedStorageObject>;

  void Load();  // from the file, unless it is; whatever else is called first does so, too

  // Taken when an upload begins, and given back with its rows: what was sent before a wipe is not recorded after it.
  int Generation() const;
  // Before they are sent. Gives those that were not in doubt already, to be withdrawn when the server has certainly not
  // taken them.
  Rows Record(int generation, const Rows& rows);
  void Withdraw(const Rows& rows);

  // The hash of the own write that the server's copy is; empty when it is none. Whoever goes on comparing gets that of
  // the copy, too, if it was needed.
  std::string MatchOwnWrite(const std::string& key, IStorageObject& remote, std::string* remoteHash = nullptr);
  bool Contains(const std::string& key);
  // Whether an upload may still arrive and replace what the server has, also one that this device has given up since.
  bool MayArrive(const std::string& key);
  // An earlier run may have sent the key's copy, and could not note that.
  void Suspect(const std::string& key);
  void Clear(const std::string& key);  // it may still arrive, and is known again for some minutes
  // The server has taken this row: from now on it is what both have. An upload ends those before it, which the server
  // refuses then; after a synchronization they may still arrive.
  void Confirm(const SyncedStorageObject& row, bool isUpload);
  void ForgetLate(const std::string& key);  // what arrives is not known any more
  void ForgetAll();

 private:
  struct Attempt {
    std::int64_t Sequence = 0;  // the lowest one
    std::vector<std::string> Hashes = {};
    static const base::Record& Fields();
  };
  std::map<std::string, Attempt>& Attempts();  // both with the lock held
  void Persist();

  StorageLocalPersistence& files_;
  const StorageDefinitions& types_;
  mutable std::recursive_mutex mutex_;                      // whoever hears a log line may ask, too
  std::optional<std::map<std::string, Attempt>> attempts_;  // by key
  struct Late {
    std::vector<std::string> hashes = {};
    double until = 0;
    bool isPassed = false;  // the server has a higher number by now
  };
  std::map<std::string, Late> late_;  // by key
  int generation_ = 0;
};

}  // namespace server
