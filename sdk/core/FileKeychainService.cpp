#include "sdk/core/FileKeychainService.h"

#include <filesystem>
#include <mutex>

#include "base/Letters.h"
#include "base/Record.h"
#include "base/Time.h"
#include "engine/platform/Files.h"
#include "sdk/core/LogCategory.h"

namespace sdk {
namespace {
struct KeychainFile {
  std::vector<std::string> keys;
  std::vector<std::string> values;
  static const base::Record& Fields();
};
RECORD_FIELDS(KeychainFile, keys, values)
}  // namespace

std::string FileKeychainService::DefaultPath() { return engine::Files::PlayerFolder() + "/keychain.dat"; }

FileKeychainService::FileKeychainService(std::shared_ptr<CompressedFileSystem> files, std::string path,
                                         CompressionAlgo compression)
    : files_(base::Given(std::move(files), "fileSystem")), path_(std::move(path)), compression_(compression) {
  if (base::IsBlank(path_)) throw base::ArgumentError("Path cannot be null or whitespace", "filePath");
  Load();
}

void FileKeychainService::Load() {
  if (!files_->ExistsWithRecovery(path_)) return;
  const char* report = "Failed to load keychain at {}; quarantining the corrupted file.";
  const auto setAside = [&] {
    CoreLog().Exception(std::current_exception(), report, path_);
    Quarantine();
  };
  try {
    const std::string text = files_->ReadWithRecovery(path_);
    if (text.empty()) {
      CoreLog().Error("Keychain at {} is empty; quarantining the file rather than regenerating it.", path_);
      return Quarantine();
    }
    report = "Failed to parse keychain at {}; quarantining the corrupted file.";
    KeychainFile file;
    if (base::Trim(text) == "null") return;
    if (!base::FromJson(text, file)) throw base::InvalidData("The keychain is no JSON object.");
    if (file.keys.size() != file.values.size()) {
      throw base::InvalidData(base::Format("Keychain payload corrupted: keys.Count={0} != values.Count={1}.",
                                           file.keys.size(), file.values.size()));
    }
    for (std::size_t i = 0; i < file.keys.size(); ++i) values_[file.keys[i]] = file.values[i];
  } catch (const base::InvalidData&) {
    setAside();
  } catch (const base::InvalidOperation&) {  // the file claims to be encrypted, which it never is
    setAside();
  }
}

void FileKeychainService::Quarantine() {
  const base::Date now = base::Date::UtcNow();
  std::string time;
  for (const char c : now.ToText()) {
    if (c >= '0' && c <= '9') time += c;
  }
  time += base::Format("{:03}", now.Ticks() / 10000 % 1000);
  for (const std::string& file : {files_->GetShadowPath(path_), path_}) {
    if (!files_->Exists(file)) continue;
    std::string aside = file + ".corrupt-" + time;
    while (std::filesystem::exists(aside)) aside += "+";
    std::error_code error;
    std::filesystem::rename(file, aside, error);
    if (error) CoreLog().Error("Failed to quarantine corrupted keychain at {}: {}", file, error.message());
  }
}

bool FileKeychainService::HasKey(const std::string& key) const {
  const std::lock_guard lock(mutex_);
  return values_.contains(key);
}

std::string FileKeychainService::GetString(const std::string& key, const std::string& otherwise) const {
  const std::lock_guard lock(mutex_);
  const auto found = values_.find(key);
  return found == values_.end() ? otherwise : found->second;
}

bool FileKeychainService::SetString(const std::string& key, const std::string& value) {
  const std::lock_guard lock(mutex_);
  Values values = values_;
  values[key] = value;
  return Save(std::move(values));
}

bool FileKeychainService::DeleteKey(const std::string& key) {
  const std::lock_guard lock(mutex_);
  Values values = values_;
  if (values.erase(key) == 0 || Save(values)) return true;
  // If the disk is full, overwrites the old file in place. With the old values, a player who has signed out would be
  // signed in again. The other values, such as the key of all encrypted files, must stay.
  try {
    files_->Overwrite(path_, TextOf(values), compression_);
  } catch (...) {
    CoreLog().Exception(std::current_exception(), "Failed to delete from the keychain");
    return false;
  }
  values_ = std::move(values);
  return true;
}

bool FileKeychainService::MoveTo(IKeychainService& other) {
  const std::lock_guard lock(mutex_);
  for (const auto& [key, value] : values_) {
    if (!other.SetString(key, value) || other.GetString(key) != value) return false;
  }
  return values_.empty() || Save({});
}

std::string FileKeychainService::TextOf(const Values& values) {
  KeychainFile file;
  for (const auto& [key, value] : values) {
    file.keys.push_back(key);
    file.values.push_back(value);
  }
  return base::ToJson(file);
}

bool FileKeychainService::Save(Values values) {
  try {
    files_->Write(path_, TextOf(values), compression_);
  } catch (...) {
    if (!std::exchange(isFailing_, true)) {
      CoreLog().Exception(std::current_exception(), "Failed to save the keychain");
    }
    return false;
  }
  isFailing_ = false;
  values_ = std::move(values);
  return true;
}

}  // namespace sdk
