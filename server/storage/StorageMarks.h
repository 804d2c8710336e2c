#pragma once
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "sdk/core/LruCache.h"
#include "server/storage/StorageObject.h"

namespace server {

// The live instances, one of each class. From any thread, like all of this file.
class StorageObjectCache {
 public:
  using Object = std::shared_ptr<IStorageObject>;
  Object Find(StorageType type) const;          // none when it is not loaded
  Object Set(StorageType type, Object object);  // none takes it out; gives the one before
  std::vector<StorageType> Types() const;
  void Clear();
  void Release();          // the next ones are others, but whoever has one of these may go on with it
  void SetAllAsDeleted();  // also those that were released or replaced

 private:
  void KeepReleased(const Object& object);  // with the lock held
  mutable std::mutex mutex_;
  std::map<StorageType, Object> objects_;
  std::set<std::weak_ptr<IStorageObject>, std::owner_less<>> released_;
};

// What was changed and is not written yet. A mark counts up, so that one made during a write outlives it.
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

// The keys of which the server lacks something that this device has.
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

// The hash of what was written last for each of the latest keys, to write nothing twice.
class StorageWriteHashCache {
 public:
  std::optional<std::string> TryGet(const std::string& key) { return hashes_.TryGet(key); }
  void Set(const std::string& key, const std::string& text);  // without either, nothing
  bool IsSame(const std::string& key, const std::string& text);
  int LocalContentVersion(const std::string& key) const;  // another one after each write
  void Clear();

 private:
  sdk::LruCache<std::string, std::string> hashes_{128};
  mutable std::mutex mutex_;
  std::map<std::string, int> versions_;
  int last_ = 0, cleared_ = 0;
};

}  // namespace server
