#pragma once
#include <functional>
#include <mutex>
#include <optional>
#include <set>
#include <vector>

#include "server/storage/ISyncedStorageClient.h"
#include "server/storage/StorageLocalPersistence.h"

namespace server {

// The keys whose row on the server is in a form that this build cannot read, while this device never had it. Both
// copies are left alone until a build reads the row. Kept in a file, so that a restart does not overwrite the row. From
// any thread.
class StorageHeldRows {
 public:
  explicit StorageHeldRows(StorageLocalPersistence& files) : files_(files) {}

  // A row of the old kind, and a local copy that never knew it.
  static bool LocalNeverSawIt(std::int64_t rowSequence, const StorageObjectRef& local);
  // Whether one that cannot be read is held: what began on this device without it must not replace it.
  static bool MustHold(std::int64_t rowSequence, const StorageObjectRef& local);

  void Load();  // from the file, unless it is; whatever else is called first does so, too
  bool Contains(const std::string& key);
  bool IsEmpty() { return Snapshot().empty(); }
  std::set<std::string> Snapshot();
  bool Hold(const std::string& key);  // true when it is new; throws when that cannot be written down
  void Release(const std::string& key);
  std::vector<std::string> KeysWithoutRowIn(const ServerRows& rows);
  // Of rows or overrides by key, those that are held, and the others. What is about to be released counts as free.
  template <class T>
  std::map<std::string, T> Only(std::map<std::string, T> entries, const std::set<std::string>& releasing = {}) {
    const std::lock_guard lock(mutex_);
    std::erase_if(entries, [&](const auto& entry) { return !IsHeld(entry.first, releasing); });
    return entries;
  }
  template <class T>
  std::map<std::string, T> Without(std::map<std::string, T> entries, const std::set<std::string>& releasing = {}) {
    const std::lock_guard lock(mutex_);
    std::erase_if(entries, [&](const auto& entry) { return IsHeld(entry.first, releasing); });
    return entries;
  }
  void ReleaseThoseWithoutRowIn(const ServerRows& rows);
  void ForgetAll();

  // The file was unreadable, so holds may be missing until a synchronization has looked at all rows.
  bool RecordLost();
  void MarkRecordRebuilt();

 private:
  std::set<std::string>& Keys();  // these four with the lock held
  bool IsHeld(const std::string& key, const std::set<std::string>& releasing) {
    return Keys().contains(key) && !releasing.contains(key);
  }
  void Write();
  void WriteQuietly();

  StorageLocalPersistence& files_;
  std::recursive_mutex mutex_;  // whoever hears a log line may ask, too
  std::optional<std::set<std::string>> keys_;
  bool isLost_ = false, isWriteOwed_ = false;
};

}  // namespace server
