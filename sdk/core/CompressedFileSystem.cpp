#include "sdk/core/CompressedFileSystem.h"

#include <filesystem>

#include "base/Letters.h"
#include "base/Task.h"
#include "engine/platform/Files.h"
#include "sdk/core/Crypto.h"
#include "sdk/core/LogCategory.h"

namespace sdk {
namespace fs = std::filesystem;
using base::InvalidData;
using base::InvalidOperation;

// A file: version, options, size of the contents (4 bytes, the lowest first), checksum, payload.
namespace {
constexpr std::size_t headerSize = 6, checksumSize = 32;
constexpr unsigned char version = 1, compressionBits = 0x0F, encrypted = 0x10, hasChecksum = 0x20;
const std::string keyName = "CompressedFileSystem.EncryptionKey";
const std::string checksumLabel = "file-digest:";

std::string Header(std::size_t size, CompressionAlgo compression, bool encrypt) {
  std::string header(1, static_cast<char>(version));
  header += static_cast<char>(static_cast<int>(compression) | (encrypt ? encrypted : 0) | hasChecksum);
  for (int i = 0; i < 4; ++i) header += static_cast<char>(size >> (8 * i));
  return header;
}

std::size_t SizeIn(std::string_view header) {
  std::size_t size = 0;
  for (std::size_t i = 0; i < 4; ++i) size |= std::size_t{static_cast<unsigned char>(header[2 + i])} << (8 * i);
  return size;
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

void RemoveCompanions(const std::string& path) {
  RemoveQuietly(path + ".tmp");
  RemoveQuietly(path + ".bak");
}
}  // namespace

CompressedFileSystem::CompressedFileSystem(std::shared_ptr<IKeychainService> keychain, const std::string& shadowSource,
                                           const std::string& shadowRoot)
    : keychain_(std::move(keychain)),
      shadowSource_(WithSeparator(shadowSource)),
      shadowRoot_(WithSeparator(shadowRoot)) {
  if (shadowSource_.empty() || shadowSource_ == shadowRoot_) shadowRoot_.clear();
}

std::string CompressedFileSystem::Pack(const std::string& contents, CompressionAlgo compression, bool encrypt) {
  if (contents.size() > 0x7FFFFFFF) throw base::ArgumentError("More than 2 GB of data.", "contents");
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
  const std::string shadow = GetShadowPath(path);
  bool isCopied = false;
  if (!shadow.empty()) {
    try {
      fs::create_directories(fs::path(shadow).parent_path());
      engine::Files::Write(shadow, file);
      isCopied = true;
    } catch (const std::exception& error) {
      CoreLog().Warn("Shadow copy write failed for {}: {}", path, error.what());
    }
  }
  try {
    engine::Files::Write(path, file);  // without a backup: what was deleted from a file is gone
  } catch (const std::exception& error) {
    if (isCopied) RemoveQuietly(shadow);  // it is newer than the file, and would be restored over it
    throw base::IoError(error.what());
  }
}

// One after the other, so that a crash damages one at the most.
void CompressedFileSystem::Overwrite(const std::string& path, const std::string& contents) {
  CheckPath(path);
  const std::string file = Pack(contents, CompressionAlgo::None, false);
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
  if (file.size() < headerSize) throw InvalidData("Unexpected end of file while reading header.");
  const std::string_view all = file, header = all.substr(0, headerSize);
  const auto options = static_cast<unsigned char>(file[1]);
  const bool isEncrypted = options & encrypted;
  std::string_view payload = all.substr(headerSize);
  std::string key;
  if (options & hasChecksum) {
    if (payload.size() < checksumSize) throw InvalidData("Unexpected end of file while reading checksum.");
    const std::string_view checksum = payload.substr(0, checksumSize);
    payload.remove_prefix(checksumSize);
    // When only the bit for encryption is damaged there is no key to ask for.
    if (isEncrypted && Crypto::AreEqual(checksum, Digest(Unencrypted(header), payload, ""))) throw WrongChecksum();
    if (isEncrypted) key = EncryptionKey(false);
    if (!Crypto::AreEqual(checksum, Digest(header, payload, key))) throw WrongChecksum();
  }
  const std::size_t size = SizeIn(header);
  std::string decrypted;
  if (isEncrypted) {
    if (key.empty()) key = EncryptionKey(false);
    try {
      decrypted = Crypto::Decrypt(payload, key);
    } catch (...) {
      throw InvalidData("Failed to decrypt file. The encryption key may be missing or invalid.",
                        std::current_exception());
    }
    payload = decrypted;
  }
  std::string contents = Decompress(static_cast<CompressionAlgo>(options & compressionBits), payload, size);
  // Without this, a damaged checksum flag would turn the check off.
  if (contents.size() != size) throw InvalidData("The file does not have the length that it says.");
  return contents;
}

std::string CompressedFileSystem::EncryptionKey(bool mayCreate) {
  if (!keychain_) throw InvalidOperation("Encryption not supported as no keychain has been provided");
  if (!keychain_->IsReady()) throw InvalidOperation("Keychain is not ready for encryption.");
  const std::lock_guard lock(keyMutex_);
  std::string key = keychain_->GetString(keyName);
  if (!key.empty()) return key;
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

void CompressedFileSystem::Delete(const std::string& path) {
  RemoveCompanions(path);
  if (const std::string shadow = GetShadowPath(path); !shadow.empty()) {
    RemoveCompanions(shadow);
    RemoveQuietly(shadow);
  }
  std::error_code error;
  fs::remove(path, error);
  if (error) throw base::IoError(path + ": " + error.message());
}

std::string CompressedFileSystem::ReadWithRecovery(const std::string& path) {
  CheckPath(path);
  const std::string readable = RecoverFile(path);
  try {
    return Read(readable);
  } catch (const std::exception& error) {
    // Without a keychain nothing was ever encrypted, whatever the file says.
    const bool isDamaged = !keychain_ || dynamic_cast<const InvalidData*>(&error) != nullptr;
    const std::string shadow = GetShadowPath(path);
    if (!isDamaged || readable != path || shadow.empty() || !Exists(shadow) || !IsShadowSound(shadow)) throw;
    CoreLog().Warn("Primary file is unreadable ({}), restoring its shadow copy: {}", error.what(), path);
    return Read(RestoreFromShadow(path, shadow) ? path : shadow);
  }
}

std::string CompressedFileSystem::RecoverFile(const std::string& path) {
  const std::string shadow = GetShadowPath(path);
  if (shadow.empty() || !Exists(shadow)) return path;
  try {
    const bool present = Exists(path) && fs::file_size(path) > 0;
    if (present && fs::last_write_time(shadow) <= fs::last_write_time(path)) return path;
    if (!IsShadowSound(shadow)) return path;
    return RestoreFromShadow(path, shadow) ? path : shadow;
  } catch (const std::exception& error) {
    CoreLog().Warn("Shadow copy check failed for {}, using the primary as is: {}", path, error.what());
    return path;
  }
}

bool CompressedFileSystem::IsShadowSound(const std::string& shadow) {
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
    CoreLog().Info("Shadow copy could not be checked yet ({}), restoring it unchecked: {}", error.what(), shadow);
  }
  return true;
}

bool CompressedFileSystem::RestoreFromShadow(const std::string& path, const std::string& shadow) {
  try {
    fs::create_directories(fs::path(path).parent_path());
    engine::Files::Write(path, engine::Files::Read(shadow));
    CoreLog().Info("Restored file from its shadow copy: {}", path);
    return true;
  } catch (const std::exception& error) {
    CoreLog().Warn("Could not restore {} from its shadow copy, reading the shadow directly: {}", path, error.what());
    return false;
  }
}

std::string CompressedFileSystem::GetShadowPath(const std::string& path) const {
  if (shadowRoot_.empty() || path.empty()) return "";
  const std::string full = fs::absolute(path).lexically_normal().string();
  if (full + "/" == shadowSource_) return shadowRoot_.substr(0, shadowRoot_.size() - 1);
  if (!full.starts_with(shadowSource_) || full.starts_with(shadowRoot_)) return "";
  return shadowRoot_ + full.substr(shadowSource_.size());
}

base::SharedTask<> CompressedFileSystem::WriteAsync(std::string path, std::string contents, CompressionAlgo compression,
                                                    bool encrypt, base::CancellationToken token) {
  if (encrypt && keychain_) co_await keychain_->WaitForReady(10, token);
  co_await base::OnWorker();
  token.ThrowIfCancelled();
  Write(path, contents, compression, encrypt);
}
base::SharedTask<std::string> CompressedFileSystem::ReadAsync(std::string path, base::CancellationToken token) {
  co_await base::OnWorker();
  token.ThrowIfCancelled();
  co_return Read(path);
}
base::SharedTask<std::string> CompressedFileSystem::ReadWithRecoveryAsync(std::string path,
                                                                          base::CancellationToken token) {
  if (keychain_) co_await keychain_->WaitForReady(10, token);
  co_await base::OnWorker();
  token.ThrowIfCancelled();
  co_return ReadWithRecovery(path);
}

void CompressedFileSystem::CreateDirectory(const std::string& path) { fs::create_directories(path); }
bool CompressedFileSystem::DirectoryExists(const std::string& path) const { return fs::is_directory(path); }
void CompressedFileSystem::DeleteDirectory(const std::string& path) {
  if (const std::string shadow = GetShadowPath(path); !shadow.empty()) fs::remove_all(shadow);
  fs::remove_all(path);
}

}  // namespace sdk
