#pragma once
#include "server/offers/remoteconfig/IRemoteConfigClient.h"
#include "server/offers/remoteconfig/RemoteConfigCacheStore.h"
#include "server/offers/remoteconfig/RemoteConfigUpdate.h"

namespace server {

// Merges fetched settings into the known ones.
class RemoteConfigMerge {
 public:
  static std::map<std::string, std::string> KnownVersions(const RemoteConfigCacheEntries& cached);
  // Returns the settings that the server has now. A key without a new document keeps its cached document; if there is
  // none, the key is left out.
  static RemoteConfigCacheEntries Apply(const RemoteConfigCacheEntries& cached,
                                        const std::map<std::string, RemoteConfigServerEntry>& served);
  static RemoteConfigSnapshot ToSnapshot(const RemoteConfigCacheEntries& entries);
  // Compares versions, not documents.
  static RemoteConfigUpdate Diff(RemoteConfigUpdateSource source, const RemoteConfigSnapshot& before,
                                 const RemoteConfigSnapshot& now);
};

}  // namespace server
