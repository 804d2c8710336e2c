#include "sdk/core/CompressedFileSystem.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "base/Letters.h"
#include "base/SharedTask.h"
#include "engine/platform/Files.h"
#include "sdk/core/Crypto.h"
#include "sdk/core/LogCategory.h"

namespace sdk {
namespace fs = std::filesystem;
using base::InvalidData;
using base::InvalidOperation;

// Format of a file: version, options, size of the contents (4 bytes, little-endian), checksum, payload.
namespace {
constexpr std::size_t headerSize = 6, checksumSize = 32;
constexpr double keychainSeconds = 10;
constexpr unsigned char version = 1, compressionBits = 0x0F, encrypted = 0x10, hasChecksum = 0x20;
const std::string keyName = "CompressedFileSystem.EncryptionKey";
const std::string checksumLabel = "file-digest:";

std::string Header(std::size_t size, CompressionAlgo compression, bool encrypt) {
  std::string header(1, static_cast<char>(version));
  header += static_cast<char>(static_cast<int>(compression) | (encrypt ? encrypted : 0) | hasChecksum);
  for (int i = 0; i < 4; ++i) header += static_cast<char>(size >> (8 * i));
  return header;
}

struct HeaderData {
  CompressionAlgo compressionAlgo = CompressionAlgo::None;
  bool Encrypt = false, HasChecksum = false;
  std::size_t UncompressedSize = 0;
  std::string_view HeaderBytes;
};
HeaderData ReadHeader(std::string_view file) {
  if (file.size() < headerSize) throw InvalidData("Unexpected end of file while reading header.");
  const auto byte = [file](std::size_t at) { return static_cast<unsigned char>(file[at]); };
  HeaderData header{.compressionAlgo = static_cast<CompressionAlgo>(byte(1) & compressionBits),
                    .Encrypt = (byte(1) & encrypted) != 0,
                    .HasChecksum = (byte(1) & hasChecksum) != 0,
                    .HeaderBytes = file.substr(0, headerSize)};
  for (std::size_t i = 0; i < 4; ++i) header.UncompressedSize |= std::size_t{byte(2 + i)} << (8 * i);
  return header;
}

bool SaysThatItIsEncrypted(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  char start[2];
  return file.read(start, sizeof start) && (start[1] & encrypted);
}

std::string Unencrypted(std::string_view header) {
  std::string changed(header);
  changed[1] = static_cast<char>(changed[1] & ~encrypted);
  return changed;
}

InvalidData WrongChecksum() {
  return InvalidData("File checksum verification failed. The file may be corrupted or tampered.");
}

void CheckPath(const std::string& path) {
  if (base::IsBlank(path)) {
    throw base::ArgumentError("Path cannot be null or whitespace", "path");
  }
}

std::string WithSeparator(const std::string& path) {
  if (path.empty()) return "";
  const std::string full = fs::absolute(path).lexically_normal().string();
  return full.ends_with('/') ? full : full + "/";
}

void RemoveQuietly(const std::string& path) {
  std::error_code ignored;
  fs::remove(path, ignored);
}

// Gives the copy the age of the file. A newer copy would be restored over the file.
void MakeAsOldAs(const std::string& path, const std::string& shadow) {
  std::error_code ignored;
  const auto time = fs::last_write_time(path, ignored);
  fs::last_write_time(shadow, time, ignored);
}

void RemoveCompanions(const std::string& path) {
  RemoveQuietly(path + ".tmp");
  RemoveQuietly(path + ".tmp.bak");
}
}  // namespace

// While a recovery exists, only its own thread writes: log subscribers and the keychain may write files, too.
class CompressedFileSystem::Recovery {
 public:
  explicit Recovery(CompressedFileSystem& files) : files_(files) {
    if (files_.recoverer_ == std::this_thread::get_id()) return;
    alone_ = std::unique_lock(files_.writes_);
    files_.recoverer_ = std::this_thread::get_id();
  }
  ~Recovery() {
    if (alone_) files_.recoverer_ = std::thread::id();
  }
  Recovery(const Recovery&) = delete;
  Recovery& operator=(const Recovery&) = delete;

 private:
  CompressedFileSystem& files_;
  std::unique_lock<std::shared_mutex> alone_;
};

std::shared_lock<std::shared_mutex> CompressedFileSystem::HoldOffRecovery() {
  if (recoverer_ == std::this_thread::get_id()) return {};
  return std::shared_lock(writes_);
}

CompressedFileSystem::CompressedFileSystem(std::shared_ptr<IKeychainService> keychainService)
    : CompressedFileSystem(base::Given(std::move(keychainService), "keychainService"), "", "") {}
CompressedFileSystem::CompressedFileSystem(std::shared_ptr<IKeychainService> keychainService,
                                           const std::string& shadowSource, const std::string& shadowRoot)
    : keychain_(std::move(keychainService)),
      shadowSource_(WithSeparator(shadowSource)),
      shadowRoot_(WithSeparator(shadowRoot)) {
  if (shadowSource_.empty() || shadowSource_ == shadowRoot_) shadowRoot_.clear();
}

std::string CompressedFileSystem::Pack(const std::string& contents, CompressionAlgo compression, bool encrypt) {
  if (contents.size() > 0x7FFFFFFF) throw base::ArgumentError("More than 2 GB of data.", "contents");
  // the algorithm as a reader of the file will see it
  compression = static_cast<CompressionAlgo>(static_cast<int>(compression) & compressionBits);
  const std::string key = encrypt ? EncryptionKey(true) : "";
  std::string payload = Compress(compression, contents);
  if (encrypt) payload = Crypto::Encrypt(payload, key);
  const std::string header = Header(contents.size(), compression, encrypt);
  return header + Digest(header, payload, key) + payload;
}

void CompressedFileSystem::Write(const std::string& path, const std::string& contents, CompressionAlgo compression,
                                 bool encrypt) {
  CheckPath(path);
  const std::string file = Pack(contents, compression, encrypt);
  auto writing = HoldOffRecovery();
  try {
    engine::Files::Write(path, file);  // without a backup, so that deleted content is really gone
  } catch (const std::exception& error) {
    throw base::IoError(error.what());  // the copy is left unchanged: it may be the only good one
  }
  const std::string shadow = GetShadowPath(path);
  if (shadow.empty()) return;
  MakeAsOldAs(path, shadow);  // the old copy, too: after a clock was set back, it would be the newer file
  try {
    fs::create_directories(fs::path(shadow).parent_path());
    engine::Files::Write(shadow, file);
    MakeAsOldAs(path, shadow);
  } catch (const std::exception& error) {
    writing = {};  // a log subscriber may write files, too
    CoreLog().Warn("Shadow copy write failed for {}: {}", path, error.what());
  }
}

// Writes the copy and the file one after the other, so that a crash damages at most one of them.
void CompressedFileSystem::Overwrite(const std::string& path, const std::string& contents,
                                     CompressionAlgo compression) {
  CheckPath(path);
  const std::string file = Pack(contents, compression, false);
  const auto writing = HoldOffRecovery();
  for (const std::string& copy : {GetShadowPath(path), path}) {
    if (!Exists(copy)) continue;
    try {
      engine::Files::Overwrite(copy, file);
    } catch (const std::exception& error) {
      throw base::IoError(error.what());
    }
  }
}

std::string CompressedFileSystem::Read(const std::string& path) {
  CheckPath(path);
  if (!Exists(path)) throw base::FileNotFound("File not found: " + path);
  std::string file;
  try {
    file = engine::Files::Read(path);
  } catch (const std::exception& error) {
    throw base::IoError(error.what());
  }
  if (file.empty()) return "";
  try {
    return Unpack(file);
  } catch (const InvalidData&) {
    // Every file is written with a checksum. If the flag for the checksum is missing, the header is damaged.
    if (file.size() < headerSize || ReadHeader(file).HasChecksum) throw;
    throw WrongChecksum();
  }
}

std::string CompressedFileSystem::Unpack(std::string_view file) {
  const HeaderData header = ReadHeader(file);
  std::string_view payload = file.substr(headerSize);
  std::string key;
  if (header.HasChecksum) {
    if (payload.size() < checksumSize) throw InvalidData("Unexpected end of file while reading checksum.");
    const std::string_view checksum = payload.substr(0, checksumSize);
    payload.remove_prefix(checksumSize);
    // If only the encryption bit is damaged, no key is needed.
    if (header.Encrypt && Crypto::AreEqual(checksum, Digest(Unencrypted(header.HeaderBytes), payload, ""))) {
      throw WrongChecksum();
    }
    if (header.Encrypt) key = EncryptionKey(false);
    if (!Crypto::AreEqual(checksum, Digest(header.HeaderBytes, payload, key))) throw WrongChecksum();
  }
  const auto decompress = [&header](std::string_view packed) {
    return Decompress(header.compressionAlgo, packed, header.UncompressedSize);
  };
  std::string contents;
  if (header.Encrypt) {
    if (key.empty()) key = EncryptionKey(false);
    try {
      contents = decompress(Crypto::Decrypt(payload, key));
    } catch (...) {
      throw InvalidData("Failed to decrypt file. The encryption key may be missing or invalid.",
                        std::current_exception());
    }
  } else {
    contents = decompress(payload);
  }
  // Needed if the checksum flag itself is damaged: in this case, the checksum was not compared.
  if (contents.size() != header.UncompressedSize)
    throw InvalidData("The length of the data differs from the length in the file's header.");
  return contents;
}

std::string CompressedFileSystem::EncryptionKey(bool mayCreate) {
  if (!keychain_) throw InvalidOperation("Encryption not supported as no keychain has been provided");
  if (!keychain_->IsReady()) throw InvalidOperation("Keychain is not ready for encryption.");
  const std::lock_guard lock(keyMutex_);
  std::string key = keychain_->GetString(keyName);
  if (!key.empty()) return key;
  // A new key would make all files that the old one has encrypted unreadable.
  if (keychain_->HasKey(keyName)) throw base::IoError("The encryption key cannot be read from the keychain now.");
  if (!mayCreate) throw InvalidOperation("Encryption key not found in keychain.");
  key = Crypto::ToBase64(Crypto::RandomBytes(32));
  if (!keychain_->SetString(keyName, key)) throw InvalidOperation("Failed to persist encryption key in keychain.");
  return key;
}

std::string CompressedFileSystem::Digest(std::string_view header, std::string_view payload,
                                         const std::string& key) const {
  const std::string covered = std::string(header) + std::string(payload);
  return key.empty() ? Crypto::Sha256(covered) : Crypto::HmacSha256(Crypto::Sha256(checksumLabel + key), covered);
}

bool CompressedFileSystem::Exists(const std::string& path) const {
  std::error_code ignored;
  return fs::is_regular_file(path, ignored);
}

bool CompressedFileSystem::ExistsWithRecovery(const std::string& path) {
  return !base::IsBlank(path) && Exists(RecoverFile(path));
}

void CompressedFileSystem::DeleteIfExists(const std::string& path) {
  if (!DirectoryExists(path)) Delete(path);
}
void CompressedFileSystem::Delete(const std::string& path) {
  if (DirectoryExists(path)) throw base::IoError(path + ": is a folder");
  const auto writing = HoldOffRecovery();
  RemoveCompanions(path);
  if (const std::string shadow = GetShadowPath(path); !shadow.empty()) {
    RemoveCompanions(shadow);
    RemoveQuietly(shadow);
  }
  std::error_code error;
  fs::remove(path, error);
  const bool hasNoFolder = error == std::errc::not_a_directory;
  if (error && !hasNoFolder) throw base::IoError(path + ": " + error.message());
}

std::string CompressedFileSystem::ReadWithRecovery(const std::string& path) {
  CheckPath(path);
  const std::string readable = RecoverFile(path);
  try {
    return Read(readable);
  } catch (const std::exception& error) {
    // Without a keychain nothing was ever encrypted, so the file's flag must be damaged.
    const bool isDamaged = !keychain_ || dynamic_cast<const InvalidData*>(&error) != nullptr;
    const std::string shadow = GetShadowPath(path);
    if (!isDamaged || readable != path || shadow.empty() || !Exists(shadow) || !IsShadowSound(shadow, true)) throw;
    CoreLog().Warn("Primary file is unreadable ({}), restoring its shadow copy: {}", error.what(), path);
    const Recovery recovery(*this);
    return Read(RestoreFromShadow(path, shadow) ? path : shadow);
  }
}

// This release replaces files at once. Other releases moved the old file to ".tmp.bak" first, and were sometimes killed
// before the new file was in place.
void CompressedFileSystem::RecoverFromInterruptedWrite(const std::string& path) {
  if (!Exists(path) && Exists(path + ".tmp.bak")) {
    std::error_code error;
    fs::rename(path + ".tmp.bak", path, error);
    if (error) return CoreLog().Warn("Could not recover {} from its backup: {}", path, error.message());
    CoreLog().Info("Recovered file from interrupted atomic write: {}", path);
  }
  RemoveCompanions(path);
}

static bool HasCompanions(const std::string& path) {
  return !path.empty() && (fs::exists(path + ".tmp") || fs::exists(path + ".tmp.bak"));
}

std::string CompressedFileSystem::RecoverFile(const std::string& path) {
  const std::string shadow = GetShadowPath(path);
  const auto isLost = [&] { return !Exists(path) || fs::file_size(path) == 0; };
  const auto isShadowWanted = [&] {
    if (shadow.empty() || !Exists(shadow)) return false;
    return isLost() || fs::last_write_time(shadow) > fs::last_write_time(path);
  };
  try {
    if (!HasCompanions(path) && !HasCompanions(shadow) && !isShadowWanted()) return path;
    const Recovery recovery(*this);
    RecoverFromInterruptedWrite(path);
    if (!shadow.empty()) RecoverFromInterruptedWrite(shadow);
    if (!isShadowWanted() || !IsShadowSound(shadow, isLost())) return path;
    return RestoreFromShadow(path, shadow) ? path : shadow;
  } catch (const std::exception& error) {
    CoreLog().Warn("Shadow copy check failed for {}, using the primary as is: {}", path, error.what());
    return path;
  }
}

bool CompressedFileSystem::IsShadowSound(const std::string& shadow, bool isLastHope) {
  if (fs::file_size(shadow) == 0) {
    CoreLog().Warn("Shadow copy is empty (truncated), not restoring it: {}", shadow);
    return false;
  }
  try {
    Read(shadow);
  } catch (const InvalidData& error) {
    CoreLog().Warn("Shadow copy is unreadable ({}), not restoring it: {}", error.what(), shadow);
    return false;
  } catch (const std::exception& error) {
    CoreLog().Info(isLastHope ? "Shadow copy could not be checked yet ({}), restoring it unchecked: {}"
                              : "Shadow copy could not be checked yet ({}), not restoring it: {}",
                   error.what(), shadow);
    return isLastHope;
  }
  return true;
}

bool CompressedFileSystem::RestoreFromShadow(const std::string& path, const std::string& shadow) {
  try {
    fs::create_directories(fs::path(path).parent_path());
    engine::Files::Write(path, engine::Files::Read(shadow));
    MakeAsOldAs(path, shadow);  // otherwise each read would restore it again if the copy's time lies ahead
    CoreLog().Info("Restored file from its shadow copy: {}", path);
    return true;
  } catch (const std::exception& error) {
    CoreLog().Warn("Could not restore {} from its shadow copy, reading the shadow directly: {}", path, error.what());
    return false;
  }
}

std::string CompressedFileSystem::GetShadowPath(const std::string& path) const {
  if (shadowRoot_.empty() || base::IsBlank(path)) return "";
  const std::string full = fs::absolute(path).lexically_normal().string();
  if (full + "/" == shadowSource_) return shadowRoot_.substr(0, shadowRoot_.size() - 1);
  if (!full.starts_with(shadowSource_) || full.starts_with(shadowRoot_)) return "";
  return shadowRoot_ + full.substr(shadowSource_.size());
}

base::SharedTask<> CompressedFileSystem::WriteAsync(std::string path, std::string contents, CompressionAlgo compression,
                                                    bool encrypt, base::CancellationToken token) {
  co_await base::OnWorker();
  CheckPath(path);
  // A timeout of the keychain is not a cancellation: Write reports why the keychain fails.
  if (encrypt && keychain_) co_await base::Settled(keychain_->WaitForReady(keychainSeconds, token));
  token.ThrowIfCancelled();
  Write(path, contents, compression, encrypt);
}

bool CompressedFileSystem::NeedsKeychain(const std::vector<std::string>& paths) const {
  return keychain_ && !keychain_->IsReady() && std::ranges::any_of(paths, SaysThatItIsEncrypted);
}
base::SharedTask<std::string> CompressedFileSystem::ReadAsync(std::string path, base::CancellationToken token) {
  co_await base::OnWorker();
  token.ThrowIfCancelled();
  if (NeedsKeychain({path})) co_await keychain_->WaitForReady(keychainSeconds, token);
  co_return Read(path);
}
base::SharedTask<std::string> CompressedFileSystem::ReadWithRecoveryAsync(std::string path,
                                                                          base::CancellationToken token) {
  co_await base::OnWorker();
  token.ThrowIfCancelled();
  if (NeedsKeychain({path, path + ".tmp.bak", GetShadowPath(path)})) {
    co_await keychain_->WaitForReady(keychainSeconds, token);
  }
  co_return ReadWithRecovery(path);
}

void CompressedFileSystem::CreateDirectory(const std::string& path) {
  CheckPath(path);
  std::error_code error;
  fs::create_directories(path, error);
  if (error) throw base::IoError(path + ": " + error.message());
}
bool CompressedFileSystem::DirectoryExists(const std::string& path) const {
  std::error_code ignored;
  return fs::is_directory(path, ignored);
}
void CompressedFileSystem::DeleteDirectory(const std::string& path, bool recursive) {
  const auto remove = [recursive](const std::string& folder) {
    std::error_code error;
    recursive ? void(fs::remove_all(folder, error)) : void(fs::remove(folder, error));
    if (error) throw base::IoError(folder + ": " + error.message());
  };
  CheckPath(path);
  const auto writing = HoldOffRecovery();
  if (const std::string shadow = GetShadowPath(path); DirectoryExists(shadow)) remove(shadow);
  if (!DirectoryExists(path)) throw base::IoError("Directory not found: " + path);
  remove(path);
}
void CompressedFileSystem::DeleteDirectoryIfExists(const std::string& path, bool recursive) {
  if (DirectoryExists(path)) return DeleteDirectory(path, recursive);
  if (const std::string shadow = GetShadowPath(path); DirectoryExists(shadow)) DeleteDirectory(shadow, recursive);
}

}  // namespace sdk
