#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "base/Record.h"
#include "sdk/core/CompressedFileSystem.h"

namespace server {

struct RemoteConfigCacheEntry {
  std::string Version = {}, Json = {};
  static const base::Record& Fields();
};
using RemoteConfigCacheEntries = std::map<std::string, RemoteConfigCacheEntry>;  // by key

struct RemoteConfigCacheFile {
  int SchemaVersion = 1;
  std::optional<std::string> OwnerUserId = {};  // empty: no owner
  std::optional<std::string> AppVersion = {};   // the version of the game that wrote the file
  std::int64_t FetchedAtUnix = 0;
  RemoteConfigCacheEntries Entries = {};
  static const base::Record& Fields();
};

// Stores the server's settings for a start without a network. A file that is missing or damaged, or has a newer
// SchemaVersion, counts as empty. A failed write is only logged: the next refresh fetches the same changes again. Do
// not overlap calls.
class RemoteConfigCacheStore : public std::enable_shared_from_this<RemoteConfigCacheStore> {
 public:
  RemoteConfigCacheStore(std::shared_ptr<sdk::CompressedFileSystem> files, const std::string& rootFolder);

  base::FreeTask<RemoteConfigCacheFile> LoadAsync(base::CancellationToken token = {});
  base::FreeTask<> SaveAsync(RemoteConfigCacheFile file, base::CancellationToken token = {});
  base::FreeTask<> DeleteAsync();

 private:
  const std::shared_ptr<sdk::CompressedFileSystem> files_;
  const std::string folder_, path_;
};

}  // namespace server
