#include "server/storage/sync/StorageHeldRows.h"

#include <nlohmann/json.hpp>

#include "base/Errors.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/StorageAncestorHash.h"

namespace server {
using Lock = std::lock_guard<std::recursive_mutex>;

bool StorageHeldRows::LocalNeverSawIt(std::int64_t rowSequence, const StorageObjectRef& local) {
  return rowSequence == 0 && local && !StorageAncestorHash::HasAgreed(*local);
}

bool StorageHeldRows::MustHold(std::int64_t rowSequence, const StorageObjectRef& local) {
  return !local || !StorageAncestorHash::KnowsServer(*local) || LocalNeverSawIt(rowSequence, local);
}

std::set<std::string>& StorageHeldRows::Keys() {
  if (keys_) return *keys_;
  keys_.emplace();
  try {
    const std::string text = files_.ReadHeldRows();
    const auto keys = text.empty() ? nlohmann::json() : nlohmann::json::parse(text);
    // Throws if an entry is not a text: in this case the record is lost.
    if (!keys.is_null()) keys_ = keys.get<std::set<std::string>>();
  } catch (...) {
    isLost_ = true;
    CloudStorageLogger::Service().Exception(std::current_exception(), "Failed to read the held storage rows");
  }
  return *keys_;
}

void StorageHeldRows::Write() {
  isWriteOwed_ = true;
  const std::vector<std::string> keys(Keys().begin(), Keys().end());
  files_.WriteHeldRows(keys.empty() ? "" : base::JsonOf(keys));
  isWriteOwed_ = false;
}

void StorageHeldRows::WriteQuietly() {
  try {
    Write();
  } catch (...) {
    CloudStorageLogger::Service().Exception(std::current_exception(), "Failed to write the held storage rows");
  }
}

void StorageHeldRows::Load() {
  const Lock lock(mutex_);
  Keys();
}
bool StorageHeldRows::Contains(const std::string& key) {
  const Lock lock(mutex_);
  return Keys().contains(key);
}
std::set<std::string> StorageHeldRows::Snapshot() {
  const Lock lock(mutex_);
  return Keys();
}

bool StorageHeldRows::Hold(const std::string& key) {
  const Lock lock(mutex_);
  const bool isNew = Keys().insert(key).second;
  if (!isNew && !isWriteOwed_) return false;
  try {
    Write();
  } catch (...) {
    throw base::InvalidOperation(
        "Failed to record the hold of " + key + "; a restart could push its local copy over the server's legacy row.",
        std::current_exception());
  }
  return isNew;
}

void StorageHeldRows::Release(const std::string& key) {
  const Lock lock(mutex_);
  if (Keys().erase(key) > 0) WriteQuietly();
}

std::vector<std::string> StorageHeldRows::KeysWithoutRowIn(const ServerRows& rows) {
  std::vector<std::string> keys;
  for (const std::string& key : Snapshot()) {
    if (!RowWithData(rows, key)) keys.push_back(key);
  }
  return keys;
}
void StorageHeldRows::ReleaseThoseWithoutRowIn(const ServerRows& rows) {
  for (const std::string& key : KeysWithoutRowIn(rows)) Release(key);
}

void StorageHeldRows::ForgetAll() {
  const Lock lock(mutex_);
  keys_.emplace();
  isLost_ = false;
  WriteQuietly();
}

bool StorageHeldRows::RecordLost() {
  const Lock lock(mutex_);
  Keys();
  return isLost_;
}
void StorageHeldRows::MarkRecordRebuilt() {
  const Lock lock(mutex_);
  if (std::exchange(isLost_, false)) WriteQuietly();
}

}  // namespace server
