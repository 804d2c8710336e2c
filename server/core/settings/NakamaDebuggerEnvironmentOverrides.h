#pragma once
#include <string>

#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// The server that a tester has chosen on this device. It counts from the next start of the program on. Main thread.
class NakamaDebuggerEnvironmentOverrides {
 public:
  static void CommitFromDebugger(NakamaEnvironment environment);  // production is that of the build
  static void CommitCustomFromDebugger(const std::string& name);  // an empty name, too

  // At the start of the program, before anybody loads the settings.
  static void ApplyPersistedEnvironmentEarly();

  static void ApplyOfThisStart(NakamaSettingsAsset& settings);
  static void ApplyOfNextStart(NakamaSettingsAsset& settings);
};

}  // namespace server
