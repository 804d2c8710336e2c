#pragma once
#include "server/offers/remoteconfig/IRemoteConfigClient.h"
#include "server/offers/remoteconfig/RemoteConfigCacheStore.h"
#include "server/offers/remoteconfig/RemoteConfigUpdate.h"

namespace server {

// What a fetch makes of the settings that are known already.
class RemoteConfigMerge {
 public:
  static std::map<std::string, std::string> KnownVersions(const RemoteConfigCacheEntries& cached);
  // Exactly the keys that the server has; for one it did not send again the cached document.
  static RemoteConfigCacheEntries Apply(const RemoteConfigCacheEntries& cached,
                                        const std::map<std::string, RemoteConfigServerEntry>& served);
  static RemoteConfigSnapshot ToSnapshot(const RemoteConfigCacheEntries& entries);
  // Versions decide what has changed, documents are not compared.
  static RemoteConfigUpdate Diff(RemoteConfigUpdateSource source, const RemoteConfigSnapshot& before,
                                 const RemoteConfigSnapshot& now);
};

}  // namespace server
