/*
 * Keeps the fetched settings and their owner in one compressed JSON file. A file that is missing,
 * unreadable, malformed or of a newer schema loads as a default record, so callers need no
 * separate error path. The catch blocks log what went wrong and let just a cancellation through.
 * Each operation first leaves the calling thread, then touches the file.
 */
#include "server/offers/remoteconfig/RemoteConfigCacheStore.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Letters.h"
#include "server/offers/remoteconfig/RemoteConfigLogger.h"

namespace server {
RECORD_FIELDS(RemoteConfigCacheEntry, Version, Json)
RECORD_FIELDS(RemoteConfigCacheFile, SchemaVersion, OwnerUserId, AppVersion, FetchedAtUnix, Entries)

static constexpr int newestSchema = 1;

// Returns whether version and owner can be read. Without them the file cannot be used.
static bool HasSoundHead(const std::string& json) {
  // A document that lacks both members passes, since all_of tests the members that are present.
  int version = 0;
  std::optional<std::string> owner;
  return std::ranges::all_of(base::JsonMembers(json), [&](const auto& member) {
    if (member.first == "SchemaVersion") return base::FromJsonValue(member.second, version);
    return member.first != "OwnerUserId" || base::FromJsonValue(member.second, owner);
  });
}

static RemoteConfigCacheFile Deserialize(const std::string& json) {
  RemoteConfigCacheFile file;
  // A bare null counts as empty and is not reported as damage.
  if (base::Trim(json) == "null") return file;
  if (!HasSoundHead(json) || !base::FromJson(json, file)) {
    const std::string slip = base::JsonSlip(json);
    RemoteConfigLog().Warn("Remote config cache is corrupt; starting empty: {}",
                           slip.empty() ? "the JSON has no version or no owner" : "the JSON is invalid at " + slip);
    return {};
  }
  // With newestSchema 1, a file of version 0 or 1 is kept and one of version 2 is dropped.
  if (file.SchemaVersion <= newestSchema) return file;
  RemoteConfigLog().Warn(
      "Remote config cache schema v{} is newer than this build (v{}); dropping it. The next refresh refetches every "
      "value.",
      file.SchemaVersion, newestSchema);
  return {};
}

RemoteConfigCacheStore::RemoteConfigCacheStore(std::shared_ptr<sdk::CompressedFileSystem> files,
                                               const std::string& rootFolder)
    : files_(std::move(files)), folder_(rootFolder + "/RemoteConfig"), path_(folder_ + "/cache.dat") {
  if (!files_) throw base::ArgumentNullError("fileSystem");
  // An empty root would otherwise give the path "/RemoteConfig/cache.dat", at the top of the file
  // system.
  if (rootFolder.empty()) throw base::ArgumentError("A cache root directory is required.", "rootDirectory");
}

base::FreeTask<RemoteConfigCacheFile> RemoteConfigCacheStore::LoadAsync(base::CancellationToken token) {
  co_await base::Delay(0, token);  // continues off the main thread, which must not wait for files
  try {
    if (!files_->ExistsWithRecovery(path_)) co_return RemoteConfigCacheFile();
    // Awaited inside the try, so that a failed read reaches the catch below.
    co_return Deserialize(co_await files_->ReadWithRecoveryAsync(path_, token));
  } catch (...) {
    // Rethrown before the warning: a cancelled load must not pass for an empty cache.
    token.ThrowIfCancelled();
    RemoteConfigLog().Warn("Remote config cache could not be read; starting empty: {}",
                           base::Describe(std::current_exception()));
  }
  co_return RemoteConfigCacheFile();
}

base::FreeTask<> RemoteConfigCacheStore::SaveAsync(RemoteConfigCacheFile file, base::CancellationToken token) {
  co_await base::Delay(0, token);
  try {
    files_->CreateDirectory(folder_);
    co_await files_->WriteAsync(path_, base::ToJson(file), sdk::CompressionAlgo::GZip, true, token);
  } catch (...) {
    // The caller learns of a cancellation, but of no other failed write.
    token.ThrowIfCancelled();
    RemoteConfigLog().Warn("Remote config cache write failed; values will be refetched next session: {}",
                           base::Describe(std::current_exception()));
  }
}

base::FreeTask<> RemoteConfigCacheStore::DeleteAsync() {
  co_await base::Delay(0);
  // Failures end here, so a caller that holds a lock can release it afterwards.
  try {
    files_->Delete(path_);
  } catch (...) {
    RemoteConfigLog().Warn("Remote config cache could not be deleted: {}", base::Describe(std::current_exception()));
  }
}

}  // namespace server
