#pragma once
#include <string>

#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// The server that a tester has chosen on this device. Applies from the next start of the program. Main thread only.
class NakamaDebuggerEnvironmentOverrides {
 public:
  static void CommitFromDebugger(NakamaEnvironment environment);  // production means the build's own choice
  static void CommitCustomFromDebugger(const std::string& name);  // empty: the build's own choice

  // Reads the tester's choice. Call at the start of the program, before the settings are loaded.
  static void ApplyPersistedEnvironmentEarly();

  static void ApplyOfThisStart(NakamaSettingsAsset& settings);  // sets the server that was chosen before this start
  static void ApplyOfNextStart(NakamaSettingsAsset& settings);  // sets the server that was chosen last
};

}  // namespace server
