#include "server/storage/StorageMarks.h"

#include "server/storage/StorageAncestorHash.h"

namespace server {
using Lock = std::lock_guard<std::mutex>;

StorageObjectCache::Object StorageObjectCache::Find(StorageType type) const {
  const Lock lock(mutex_);
  const auto found = objects_.find(type);
  return found == objects_.end() ? nullptr : found->second;
}
StorageObjectCache::Object StorageObjectCache::Set(StorageType type, Object object) {
  const Lock lock(mutex_);
  Object before = std::exchange(objects_[type], object);
  if (!object) objects_.erase(type);
  if (!before || before == object) return before;
  std::erase_if(replaced_, [](const auto& one) { return one.expired(); });
  replaced_.insert(before);
  return before;
}
std::vector<StorageType> StorageObjectCache::Types() const {
  const Lock lock(mutex_);
  std::vector<StorageType> types;
  for (const auto& [type, object] : objects_) types.push_back(type);
  return types;
}
void StorageObjectCache::Clear() {
  const Lock lock(mutex_);
  objects_.clear();
}
void StorageObjectCache::SetAllAsDeleted() {
  const Lock lock(mutex_);
  for (const auto& [type, object] : objects_) object->SetAsDeleted();
  for (const auto& replaced : std::exchange(replaced_, {})) {
    if (const Object object = replaced.lock()) object->SetAsDeleted();
  }
}

void StorageDirtyTracker::SetDirty(StorageType type) {
  const Lock lock(mutex_);
  dirty_.insert_or_assign(type, ++last_);
}
bool StorageDirtyTracker::IsDirty(StorageType type) const {
  const Lock lock(mutex_);
  return dirty_.contains(type);
}
StorageDirtyTracker::Versions StorageDirtyTracker::Snapshot() const {
  const Lock lock(mutex_);
  return dirty_;
}
void StorageDirtyTracker::ClearDirty(StorageType type) {
  const Lock lock(mutex_);
  dirty_.erase(type);
}
void StorageDirtyTracker::ClearDirtyIfUnchanged(StorageType type, int version) {
  const Lock lock(mutex_);
  const auto found = dirty_.find(type);
  if (found != dirty_.end() && found->second == version) dirty_.erase(found);
}
void StorageDirtyTracker::ClearAll() {
  const Lock lock(mutex_);
  dirty_.clear();
}

void StoragePendingUploadLedger::Mark(const std::string& key) {
  if (key.empty()) return;
  const Lock lock(mutex_);
  keys_.insert(key);
}
void StoragePendingUploadLedger::Clear(const std::string& key) {
  const Lock lock(mutex_);
  keys_.erase(key);
}
void StoragePendingUploadLedger::ClearAll() {
  const Lock lock(mutex_);
  keys_.clear();
}
std::set<std::string> StoragePendingUploadLedger::Snapshot() const {
  const Lock lock(mutex_);
  return keys_;
}

void StorageWriteHashCache::Set(const std::string& key, const std::string& text) {
  if (key.empty() || text.empty()) return;
  hashes_.Set(key, StorageAncestorHash::ComputeJsonHash(text));
  const Lock lock(mutex_);
  versions_[key] = ++last_;
}
bool StorageWriteHashCache::IsSame(const std::string& key, const std::string& text) {
  const std::optional<std::string> hash = TryGet(key);
  return hash && *hash == StorageAncestorHash::ComputeJsonHash(text);
}
void StorageWriteHashCache::Clear() {
  hashes_.Clear();
  const Lock lock(mutex_);
  versions_.clear();
  cleared_ = ++last_;
}
int StorageWriteHashCache::LocalContentVersion(const std::string& key) const {
  const Lock lock(mutex_);
  const auto found = versions_.find(key);
  return found == versions_.end() ? cleared_ : found->second;
}

}  // namespace server
