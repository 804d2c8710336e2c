#pragma once
#include "server/offers/remoteconfig/IRemoteConfigClient.h"
#include "server/offers/remoteconfig/RemoteConfigCacheStore.h"
#include "server/offers/remoteconfig/RemoteConfigUpdate.h"

namespace server {

// Merges fetched settings into the known ones.
class RemoteConfigMerge {
 public:
  static std::map<std::string, std::string> KnownVersions(const RemoteConfigCacheEntries& cached);
  // Returns exactly the keys that the server has. For keys without a new document the cached one is used.
  static RemoteConfigCacheEntries Apply(const RemoteConfigCacheEntries& cached,
                                        const std::map<std::string, RemoteConfigServerEntry>& served);
  static RemoteConfigSnapshot ToSnapshot(const RemoteConfigCacheEntries& entries);
  // Compares versions, not documents.
  static RemoteConfigUpdate Diff(RemoteConfigUpdateSource source, const RemoteConfigSnapshot& before,
                                 const RemoteConfigSnapshot& now);
};

}  // namespace server
