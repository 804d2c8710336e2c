#pragma once
#include <functional>
#include <memory>
#include <string>

#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// Loads the settings of the server client: those made with the build, the keys of "settings/ServerKeys.json", which is
// in no repository, and the environment that a tester had chosen when the program started. Main thread.
class NakamaSettings {
 public:
  static std::shared_ptr<const NakamaSettingsAsset> Load();  // none when the build has no such settings
  // The same with what a tester has chosen since the program started.
  static std::shared_ptr<const NakamaSettingsAsset> LoadAsOfNextStart();

  // For driven runs: the server is there, whatever anybody has chosen, and the settings are changed so.
  static void Pretend(const std::string& host, std::function<void(NakamaSettingsAsset&)> change = {});
};

}  // namespace server
