#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace server {

// One setting that the server has for the player.
struct RemoteConfigValue {
  std::string Key = {}, Version = {};
  std::string Json = {};
};

// All settings at one moment, by key. Immutable; a change creates a new snapshot.
using RemoteConfigSnapshot = std::shared_ptr<const std::map<std::string, RemoteConfigValue>>;

enum class RemoteConfigUpdateSource { Cache = 0, Server = 1, Cleared = 2 };

struct RemoteConfigUpdate {
  RemoteConfigUpdateSource Source = RemoteConfigUpdateSource::Cache;
  std::vector<std::string> ChangedKeys = {}, RemovedKeys = {};  // sorted; new keys are among the changed ones
  RemoteConfigSnapshot Configs = {};  // the settings after the change; an empty map if there are none
};

}  // namespace server
