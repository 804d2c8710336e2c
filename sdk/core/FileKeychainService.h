#pragma once
#include <map>
#include <memory>
#include <mutex>

#include "sdk/core/CompressedFileSystem.h"
#include "sdk/core/IKeychainService.h"

namespace sdk {

// The keychain of devices without their own: a file that only its owner can read, with the values in clear text. A
// damaged file is moved aside, never overwritten.
class FileKeychainService : public IKeychainService {
 public:
  explicit FileKeychainService(std::shared_ptr<CompressedFileSystem> files,
                               CompressionAlgo compression = CompressionAlgo::None)
      : FileKeychainService(std::move(files), DefaultPath(), compression) {}
  FileKeychainService(std::shared_ptr<CompressedFileSystem> files, std::string path,
                      CompressionAlgo compression = CompressionAlgo::None);
  static std::string DefaultPath();

  base::SharedTask<> WaitForReady(double, base::CancellationToken) override { return base::AllOf({}); }
  bool IsReady() const override { return true; }
  bool HasKey(const std::string& key) const override;
  std::string GetString(const std::string& key, const std::string& otherwise = "") const override;
  bool SetString(const std::string& key, const std::string& value) override;
  bool DeleteKey(const std::string& key) override;

  // Moves all values to another keychain, where they replace older ones. False if that fails: keep using this one.
  bool MoveTo(IKeychainService& other);

 private:
  using Values = std::map<std::string, std::string>;
  void Load();
  void Quarantine();  // moves the damaged file aside, and also its copy, from which the file would be restored
  static std::string TextOf(const Values& values);
  bool Save(Values values);  // writes the file first, then replaces `values_`; logs only the first of several failures

  const std::shared_ptr<CompressedFileSystem> files_;
  const std::string path_;
  const CompressionAlgo compression_;
  mutable std::recursive_mutex mutex_;  // recursive: a log subscriber may use this keychain
  Values values_;
  bool isFailing_ = false;
};

}  // namespace sdk
