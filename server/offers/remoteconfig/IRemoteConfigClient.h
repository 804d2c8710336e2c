#pragma once
#include <map>
#include <optional>
#include <string>

#include "server/core/calls/INakamaClient.h"

namespace server {

struct RemoteConfigServerEntry {
  std::string Version = {};
  std::optional<std::string> Value = {};  // none: the known version is still the current one
};

struct RemoteConfigFetchResult {
  std::map<std::string, RemoteConfigServerEntry> Entries = {};  // every current key
  std::string RefreshToken = {};  // marks the server's state, as its refresh signals do; may be empty
};

// The calls of the server's service "RemoteConfigs".
class IRemoteConfigClient : public virtual INakamaClient {
 public:
  static constexpr int RefreshScope = 1;  // of the refresh signals that are about these settings
  virtual base::SharedTask<RemoteConfigFetchResult> GetAsync(std::map<std::string, std::string> knownVersions,
                                                             base::CancellationToken token = {}) = 0;
};

}  // namespace server
