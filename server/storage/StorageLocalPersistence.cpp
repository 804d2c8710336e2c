#include "server/storage/StorageLocalPersistence.h"

#include <filesystem>

#include "base/Errors.h"
#include "sdk/core/PersistenceRoots.h"
#include "sdk/core/TextExtensions.h"
#include "server/storage/CloudStorageLogger.h"

namespace server {

StorageLocalPersistence::StorageLocalPersistence(std::shared_ptr<sdk::CompressedFileSystem> files,
                                                 sdk::CompressionAlgo compression,
                                                 std::set<std::string> keysOfAllAccounts)
    : files_(std::move(files)),
      compression_(compression),
      keysOfAllAccounts_(std::move(keysOfAllAccounts)),
      folder_(sdk::PersistenceRoots::Primary() + "/CloudStorage/"),
      folderOfAllAccounts_(sdk::PersistenceRoots::Primary() + "/DeviceStorage/") {
  if (!files_) throw base::ArgumentNullError("compressedFileSystem");
  files_->CreateDirectory(folder_);
  if (!keysOfAllAccounts_.empty()) files_->CreateDirectory(folderOfAllAccounts_);
  for (const std::string& key : keysOfAllAccounts_) BringOver(sdk::ToSha1(key) + ".dat");
}

// Moves objects of all accounts out of the folder in which earlier releases stored them. A sign-out deletes that
// folder, and with it what the player has paid for.
void StorageLocalPersistence::BringOver(const std::string& name) {
  const std::string from = folder_ + name, to = folderOfAllAccounts_ + name;
  if (ExistsAt(to)) return;
  const auto move = [](const std::string& file, const std::string& target) {
    if (file.empty() || !std::filesystem::exists(file)) return;
    std::filesystem::create_directories(std::filesystem::path(target).parent_path());
    std::filesystem::rename(file, target);
  };
  try {
    move(files_->GetShadowPath(from), files_->GetShadowPath(to));
    move(from, to);
  } catch (const std::exception& error) {
    CloudStorageLogger::Service().Error("Could not move {} to {}: {}", from, to, error.what());
  }
}

std::string StorageLocalPersistence::GetLocalPath(const std::string& key) {
  const std::lock_guard lock(mutex_);
  std::string& path = paths_[key];
  if (path.empty()) {
    path = (keysOfAllAccounts_.contains(key) ? folderOfAllAccounts_ : folder_) + sdk::ToSha1(key) + ".dat";
  }
  return path;
}

base::SharedTask<std::string> StorageLocalPersistence::ReadTextAsync(std::string key, base::CancellationToken token) {
  return files_->ReadWithRecoveryAsync(GetLocalPath(key), std::move(token));
}

base::SharedTask<> StorageLocalPersistence::WriteTextAsync(std::string key, std::string text, bool encrypt,
                                                           base::CancellationToken token) {
  // The system or another program may have deleted the folder since the start.
  files_->CreateDirectory(keysOfAllAccounts_.contains(key) ? folderOfAllAccounts_ : folder_);
  return files_->WriteAsync(GetLocalPath(key), std::move(text), compression_, encrypt, std::move(token));
}

std::string StorageLocalPersistence::ReadCompanion(const std::string& name) {
  return ExistsAt(folder_ + name) ? files_->ReadWithRecovery(folder_ + name) : "";
}

void StorageLocalPersistence::WriteCompanion(const std::string& name, const std::string& text) {
  if (text.empty()) return files_->Delete(folder_ + name);
  files_->CreateDirectory(folder_);
  files_->Write(folder_ + name, text);
}

void StorageLocalPersistence::ResetStorageDirectory() {
  std::error_code missing;
  for (const auto& entry : std::filesystem::directory_iterator(folder_, missing)) {
    if (entry.path().filename() != ownerMarker) std::filesystem::remove_all(entry.path());
  }
  files_->DeleteDirectoryIfExists(folder_, true);
  files_->CreateDirectory(folder_);
}

}  // namespace server
