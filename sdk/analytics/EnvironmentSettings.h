#pragma once
#include <string>

#include "base/Record.h"

namespace sdk {

enum class Server { Tech, Staging, Dev };  // for players, for tests of a release, for developers
const base::EnumNames& NamesOf(Server);

// Which servers the SDK talks to. Developers choose it on the debug screens; it stays between starts, and counts from
// the next one.
struct EnvironmentSettings {
  static bool IsDevelopmentBuild();
  static Server GetAnalyticsServer();  // Staging in such a build until something is chosen
  static void SaveAnalyticsServer(Server server);
  static std::string GetAnalyticsURL(const std::string& pattern);       // "https://{0}.host/path", with its name
  static std::string GetLowerCaseEnvironmentFromServer(Server server);  // "production", "sandbox" or "unknown"

  // Which of its two marks each event has, see AnalyticsRefactorRemoteConfig. It asks the tuning until something is
  // chosen.
  static bool UsesRefactoredModule();
  static void SaveUsesRefactoredModule(bool uses);

  // A computer through which all events go; empty for none.
  static std::string GetProxyServer();
  static void SaveProxyServer(const std::string& host);
};

}  // namespace sdk
