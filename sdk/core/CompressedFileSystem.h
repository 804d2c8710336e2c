#pragma once
#include <atomic>
#include <memory>
#include <mutex>
#include <optional>
#include <shared_mutex>
#include <string>
#include <thread>
#include <vector>

#include "base/Monitor.h"
#include "base/SharedTask.h"
#include "sdk/core/Compression.h"
#include "sdk/core/IKeychainService.h"

namespace sdk {

// Stores data on the device. Notices damage, except in a file that has become empty. A crash leaves the old or the new
// content. Files may be compressed, and encrypted with a key from the keychain. Other users of the system cannot read
// them.
//
// With a shadow root, every file below the source root has a copy there. The functions "with recovery" restore a
// damaged or missing file from its copy. Errors are exceptions of base/Errors.h. Contents are bytes or UTF-8 text.
// Thread-safe, but two threads must not use the same path at the same time.
class CompressedFileSystem : public std::enable_shared_from_this<CompressedFileSystem> {
 public:
  CompressedFileSystem() : CompressedFileSystem(nullptr, "", "") {}  // cannot encrypt
  explicit CompressedFileSystem(std::shared_ptr<IKeychainService> keychainService);
  // `keychainService` may be null, and the roots empty.
  CompressedFileSystem(std::shared_ptr<IKeychainService> keychainService, const std::string& shadowSource,
                       const std::string& shadowRoot);

  // The folder must exist.
  void Write(const std::string& path, const std::string& contents, CompressionAlgo compression = CompressionAlgo::None,
             bool encrypt = false);
  // For a full disk: writes into the existing file. Throws if the new content is longer than the old. Does nothing if
  // there is no file. A crash may damage the file.
  void Overwrite(const std::string& path, const std::string& contents,
                 CompressionAlgo compression = CompressionAlgo::None);
  std::string Read(const std::string& path);
  std::string ReadWithRecovery(const std::string& path);
  bool Exists(const std::string& path) const;
  bool ExistsWithRecovery(const std::string& path);
  // Also delete the copy. Do nothing if there is no file. For a folder, Delete throws IoError.
  void Delete(const std::string& path);
  void DeleteIfExists(const std::string& path);

  // Work on a background thread, and wait for the keychain if the file is encrypted. If the keychain takes too long,
  // writing fails. Reading is then cancelled instead, since a failure would mean that the file is damaged. The token
  // can cancel the call only before the file is read or written.
  base::SharedTask<> WriteAsync(std::string path, std::string contents,
                                CompressionAlgo compression = CompressionAlgo::None, bool encrypt = false,
                                base::CancellationToken token = {});
  base::SharedTask<std::string> ReadAsync(std::string path, base::CancellationToken token = {});
  base::SharedTask<std::string> ReadWithRecoveryAsync(std::string path, base::CancellationToken token = {});

  void CreateDirectory(const std::string& path);
  bool DirectoryExists(const std::string& path) const;
  // Also delete the copies. A folder that is not empty needs `recursive`. DeleteDirectory throws IoError if the folder
  // is missing.
  void DeleteDirectory(const std::string& path, bool recursive);
  void DeleteDirectoryIfExists(const std::string& path, bool recursive);

  std::string GetShadowPath(const std::string& path) const;  // empty if files at this path get no copy

 private:
  class Recovery;
  std::shared_lock<std::shared_mutex> HoldOffRecovery();
  // Returns the bytes to write into the file. Unpack returns the contents again.
  std::string Pack(const std::string& contents, CompressionAlgo compression, bool encrypt);
  std::string Unpack(std::string_view file);
  std::string EncryptionKey(bool mayCreate);
  bool NeedsKeychain(const std::vector<std::string>& paths) const;
  std::string Digest(std::string_view header, std::string_view payload, const std::string& key) const;
  void RecoverFromInterruptedWrite(const std::string& path);
  std::string RecoverFile(const std::string& path);  // returns the path to read
  // `isLastHope`: the file itself is missing or damaged. Only then, a copy counts as sound if it cannot be checked now,
  // for example without its key.
  bool IsShadowSound(const std::string& shadow, bool isLastHope);
  bool RestoreFromShadow(const std::string& path, const std::string& shadow);

  std::shared_ptr<IKeychainService> keychain_;
  base::Monitor keyMutex_;
  std::shared_mutex writes_;                // shared by all writes; recovery waits for them
  std::atomic<std::thread::id> recoverer_;  // the thread that recovers files
  std::string shadowSource_, shadowRoot_;   // with a closing separator; without copies, shadowRoot_ is empty
};

}  // namespace sdk
