#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace server {

// One of the settings that the server keeps for the player.
struct RemoteConfigValue {
  std::string Key = {}, Version = {};
  std::string Json = {};
};

// All of them at one moment, by key; never changed, only replaced.
using RemoteConfigSnapshot = std::shared_ptr<const std::map<std::string, RemoteConfigValue>>;

enum class RemoteConfigUpdateSource { Cache = 0, Server = 1, Cleared = 2 };

struct RemoteConfigUpdate {
  RemoteConfigUpdateSource Source = RemoteConfigUpdateSource::Cache;
  std::vector<std::string> ChangedKeys = {}, RemovedKeys = {};  // sorted
  RemoteConfigSnapshot Configs = {};                            // after the change
};

}  // namespace server
