#pragma once
#include <functional>
#include <mutex>
#include <optional>
#include <set>
#include <vector>

#include "server/storage/ISyncedStorageClient.h"
#include "server/storage/StorageLocalPersistence.h"

namespace server {

// The keys whose row on the server cannot be read by this build, while the device has no copy, or one that was created
// without knowing the row. Row and copy are left unchanged until a build can read the row. Stored in a file, so that a
// restart does not overwrite the row. Thread-safe.
class StorageHeldRows {
 public:
  explicit StorageHeldRows(StorageLocalPersistence& files) : files_(files) {}

  // Whether the row is an old one without a sequence number, and the local copy was created without knowing it.
  static bool LocalNeverSawIt(std::int64_t rowSequence, const StorageObjectRef& local);
  // Whether an unreadable row must be held. A local copy that was created without knowing the row must not replace it.
  static bool MustHold(std::int64_t rowSequence, const StorageObjectRef& local);

  void Load();  // reads the file, unless an earlier call has read it; all other functions call Load
  bool Contains(const std::string& key);
  bool IsEmpty() { return Snapshot().empty(); }
  std::set<std::string> Snapshot();
  bool Hold(const std::string& key);  // returns whether the key is new; throws if the file cannot be written
  void Release(const std::string& key);
  std::vector<std::string> KeysWithoutRowIn(const ServerRows& rows);
  // `Only` returns the entries whose keys are held, and `Without` returns all other entries. Keys in `releasing` count
  // as not held.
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

  // Whether the file was unreadable. Keys may be missing until a synchronization has checked all rows.
  bool RecordLost();
  void MarkRecordRebuilt();

 private:
  std::set<std::string>& Keys();  // call the private functions with the lock held
  bool IsHeld(const std::string& key, const std::set<std::string>& releasing) {
    return Keys().contains(key) && !releasing.contains(key);
  }
  void Write();
  void WriteQuietly();

  StorageLocalPersistence& files_;
  std::recursive_mutex mutex_;  // recursive, since a subscriber of the log may call this class
  std::optional<std::set<std::string>> keys_;
  bool isLost_ = false, isWriteOwed_ = false;
};

}  // namespace server
