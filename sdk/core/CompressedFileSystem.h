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

// Keeps data on the device so that damage is always noticed and a crash leaves the old or the new content. Files may be
// compressed, and encrypted with a key that lies in the keychain. Only the owner can read them.
//
// With a shadow root every file below the source root has a copy there, from which the reading functions "with
// recovery" restore a damaged or missing one. Errors are exceptions of base/Errors.h. From any thread, but one at a
// time for each path. Contents are bytes or UTF-8 text.
class CompressedFileSystem : public std::enable_shared_from_this<CompressedFileSystem> {
 public:
  CompressedFileSystem() : CompressedFileSystem(nullptr, "", "") {}  // cannot encrypt
  explicit CompressedFileSystem(std::shared_ptr<IKeychainService> keychainService);
  // It may do without a keychain, and without shadows.
  CompressedFileSystem(std::shared_ptr<IKeychainService> keychainService, const std::string& shadowSource,
                       const std::string& shadowRoot);

  // The folder must exist.
  void Write(const std::string& path, const std::string& contents, CompressionAlgo compression = CompressionAlgo::None,
             bool encrypt = false);
  // The same on a full disk, for less than what is there now.
  void Overwrite(const std::string& path, const std::string& contents,
                 CompressionAlgo compression = CompressionAlgo::None);
  std::string Read(const std::string& path);
  std::string ReadWithRecovery(const std::string& path);
  bool Exists(const std::string& path) const;
  bool ExistsWithRecovery(const std::string& path);
  // With its copy. Harmless when there is none. IoError for a folder, which DeleteIfExists leaves alone.
  void Delete(const std::string& path);
  void DeleteIfExists(const std::string& path);

  // The same on a background thread, which waits for the keychain when the file is encrypted. When that takes too long
  // a write fails, and reading ends cancelled: the file is not damaged. The token counts until the work there begins.
  base::SharedTask<> WriteAsync(std::string path, std::string contents,
                                CompressionAlgo compression = CompressionAlgo::None, bool encrypt = false,
                                base::CancellationToken token = {});
  base::SharedTask<std::string> ReadAsync(std::string path, base::CancellationToken token = {});
  base::SharedTask<std::string> ReadWithRecoveryAsync(std::string path, base::CancellationToken token = {});

  void CreateDirectory(const std::string& path);
  bool DirectoryExists(const std::string& path) const;
  // With its copies. One that has something in it is deleted only with all of it. IoError when there is none.
  void DeleteDirectory(const std::string& path, bool recursive);
  void DeleteDirectoryIfExists(const std::string& path, bool recursive);

  std::string GetShadowPath(const std::string& path) const;  // empty when the file has no copy

 private:
  class Recovery;
  std::shared_lock<std::shared_mutex> HoldOffRecovery();
  std::string Pack(const std::string& contents, CompressionAlgo compression, bool encrypt);  // as it is in the file
  std::string Unpack(std::string_view file);
  std::string EncryptionKey(bool mayCreate);
  bool NeedsKeychain(const std::vector<std::string>& paths) const;
  std::string Digest(std::string_view header, std::string_view payload, const std::string& key) const;
  void RecoverFromInterruptedWrite(const std::string& path);
  std::string RecoverFile(const std::string& path);  // the path to read
  // One that cannot be checked now, as without its key, counts as sound only when the file itself is lost.
  bool IsShadowSound(const std::string& shadow, bool isLastHope);
  bool RestoreFromShadow(const std::string& path, const std::string& shadow);

  std::shared_ptr<IKeychainService> keychain_;
  base::Monitor keyMutex_;
  std::shared_mutex writes_;                // shared by all writes; recovery waits for them
  std::atomic<std::thread::id> recoverer_;  // the thread that has it alone
  std::string shadowSource_, shadowRoot_;   // with a closing separator; empty without copies
};

}  // namespace sdk
