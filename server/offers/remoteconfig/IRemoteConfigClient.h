#pragma once
#include <map>
#include <optional>
#include <string>

#include "server/core/calls/INakamaClient.h"

namespace server {

struct RemoteConfigServerEntry {
  std::string Version = {};
  std::optional<std::string> Value = {};  // empty: the known version is still current
};

struct RemoteConfigFetchResult {
  std::map<std::string, RemoteConfigServerEntry> Entries = {};  // has every current key
  // Identifies the server's state; the server's refresh signals carry the same value; may be empty.
  std::string RefreshToken = {};
};

// Calls the server's service "RemoteConfigs".
class IRemoteConfigClient : public virtual INakamaClient {
 public:
  static constexpr int RefreshScope = 1;  // the scope of the refresh signals for these settings
  virtual base::FreeTask<RemoteConfigFetchResult> GetAsync(std::map<std::string, std::string> knownVersions,
                                                           base::CancellationToken token = {}) = 0;
};

}  // namespace server
