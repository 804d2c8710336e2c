#pragma once
#include <map>
#include <mutex>
#include <set>

#include "sdk/core/CompressedFileSystem.h"

namespace server {

// The files of the storage: one for each key, named by the key's hash, and three companion files. A damaged or missing
// file is restored from its backup. Thread-safe, but do not overlap calls for the same file.
class StorageLocalPersistence {
 public:
  StorageLocalPersistence(std::shared_ptr<sdk::CompressedFileSystem> files, sdk::CompressionAlgo compression,
                          std::set<std::string> keysOfAllAccounts);

  // The files of objects. Encrypted files need the keychain.
  bool Exists(const std::string& key) { return ExistsAt(GetLocalPath(key)); }
  base::SharedTask<std::string> ReadTextAsync(std::string key, base::CancellationToken token = {});
  base::SharedTask<> WriteTextAsync(std::string key, std::string text, bool encrypt,
                                    base::CancellationToken token = {});
  std::string GetLocalPath(const std::string& key);

  // The companion files: the owner of the data, the uploads of unknown outcome, and the rows that this build cannot
  // read. An empty text means no file.
  std::string ReadOwnerMarker() { return ReadCompanion(ownerMarker); }
  void WriteOwnerMarker(const std::string& userId) { WriteCompanion(ownerMarker, userId); }
  std::string ReadInDoubtWrites() { return ReadCompanion(inDoubtWrites); }
  void WriteInDoubtWrites(const std::string& json) { WriteCompanion(inDoubtWrites, json); }
  std::string ReadHeldRows() { return ReadCompanion(heldRows); }
  void WriteHeldRows(const std::string& json) { WriteCompanion(heldRows, json); }

  // Deletes all files, the owner marker last. Objects whose key is in `keysOfAllAccounts` keep their files.
  void ResetStorageDirectory();

 private:
  static constexpr const char *ownerMarker = ".owner", *inDoubtWrites = ".indoubt", *heldRows = ".heldrows";
  std::string ReadCompanion(const std::string& name);
  void WriteCompanion(const std::string& name, const std::string& text);
  void BringOver(const std::string& name);
  bool ExistsAt(const std::string& path) { return files_->ExistsWithRecovery(path); }

  const std::shared_ptr<sdk::CompressedFileSystem> files_;
  const sdk::CompressionAlgo compression_;
  const std::set<std::string> keysOfAllAccounts_;
  const std::string folder_, folderOfAllAccounts_;
  std::mutex mutex_;
  std::map<std::string, std::string> paths_;  // by key
};

}  // namespace server
