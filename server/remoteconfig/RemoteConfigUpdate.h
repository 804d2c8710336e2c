#pragma once
#include <map>
#include <string>
#include <vector>

namespace server {

// One of the settings that the server keeps for the player.
struct RemoteConfigValue {
  std::string Key = {}, Version = {};
  std::string Json = {};
};

enum class RemoteConfigUpdateSource { Cache = 0, Server = 1, Cleared = 2 };

struct RemoteConfigUpdate {
  RemoteConfigUpdateSource Source = RemoteConfigUpdateSource::Cache;
  std::vector<std::string> ChangedKeys = {}, RemovedKeys = {};
  std::map<std::string, RemoteConfigValue> Configs = {};  // all of them, after the change
};

}  // namespace server
