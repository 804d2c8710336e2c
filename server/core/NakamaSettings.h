#pragma once
#include <functional>
#include <memory>
#include <string>

#include "server/core/NakamaSettingsAsset.h"

namespace server {

// Loads the settings of the server client: those made with the build, the keys of "settings/ServerKeys.json", which is
// in no repository, and the environment that a tester has chosen on this device. Main thread.
class NakamaSettings {
 public:
  static std::shared_ptr<const NakamaSettingsAsset> Load();  // none when the build has no such settings
  static NakamaEnvironmentDefinition EnvironmentDefinition(const NakamaSettingsAsset& settings);  // the active one

  // For driven runs: the server is there, whatever anybody has chosen, and the settings are changed so.
  static void Pretend(const std::string& host, std::function<void(NakamaSettingsAsset&)> change = {});

  // A tester's choice, from the next start on. An empty name, or production, is that of the build.
  static void CommitFromDebugger(NakamaEnvironment environment);
  static void CommitCustomFromDebugger(const std::string& name);
};

}  // namespace server
