#pragma once
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "sdk/core/LruCache.h"
#include "server/storage/StorageObject.h"

namespace server {

// The live instances, one for each class. Thread-safe, like all classes of this file.
class StorageObjectCache {
 public:
  using Object = std::shared_ptr<IStorageObject>;
  Object Find(StorageType type) const;          // null if it is not loaded
  Object Set(StorageType type, Object object);  // null removes the instance; returns the previous one
  std::vector<StorageType> Types() const;
  void Clear();
  void SetAllAsDeleted();  // includes instances that were replaced

 private:
  mutable std::mutex mutex_;
  std::map<StorageType, Object> objects_;
  std::set<std::weak_ptr<IStorageObject>, std::owner_less<>> replaced_;
};

// The classes with unwritten changes. Each mark gets a new version. After a write, only marks with the version from
// before the write are cleared, so that changes made during the write are not forgotten.
class StorageDirtyTracker {
 public:
  using Versions = std::map<StorageType, int>;
  void SetDirty(StorageType type);
  bool IsDirty(StorageType type) const;
  Versions Snapshot() const;
  void ClearDirty(StorageType type);
  void ClearDirtyIfUnchanged(StorageType type, int version);
  void ClearAll();

 private:
  mutable std::mutex mutex_;
  Versions dirty_;
  int last_ = 0;
};

// The keys with changes that the server does not have yet.
class StoragePendingUploadLedger {
 public:
  void Mark(const std::string& key);
  void Clear(const std::string& key);
  void ClearAll();
  bool IsEmpty() const { return Snapshot().empty(); }
  bool Contains(const std::string& key) const { return Snapshot().contains(key); }
  std::set<std::string> Snapshot() const;

 private:
  mutable std::mutex mutex_;
  std::set<std::string> keys_;
};

// The hash of the text in the file, for the keys read or written most recently. Avoids writing the same text twice.
class StorageWriteHashCache {
 public:
  std::optional<std::string> TryGet(const std::string& key) { return hashes_.TryGet(key); }
  void Set(const std::string& key, const std::string& text);  // does nothing if the key or the text is empty
  bool IsSame(const std::string& key, const std::string& text);
  int LocalContentVersion(const std::string& key) const;  // changes with each Set and Clear
  void Clear();

 private:
  sdk::LruCache<std::string, std::string> hashes_{128};
  mutable std::mutex mutex_;
  std::map<std::string, int> versions_;
  int last_ = 0, cleared_ = 0;
};

}  // namespace server
