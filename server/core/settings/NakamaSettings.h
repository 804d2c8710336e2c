#pragma once
#include <functional>
#include <memory>
#include <string>

#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// Loads the settings of the server client: the build's settings, the keys of "settings/ServerKeys.json", which is never
// committed, and the environment that a tester had chosen before the program started. Main thread only.
class NakamaSettings {
 public:
  static std::shared_ptr<const NakamaSettingsAsset> Load();  // null if the build has no such settings
  // The same, with the tester's latest choice.
  static std::shared_ptr<const NakamaSettingsAsset> LoadAsOfNextStart();

  // For driven runs: uses the server at `host`, whatever a tester has chosen, and applies `change` to the settings.
  static void Pretend(const std::string& host, std::function<void(NakamaSettingsAsset&)> change = {});
};

}  // namespace server
