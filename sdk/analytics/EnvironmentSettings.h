#pragma once
#include <string>

#include "base/Record.h"

namespace sdk {

enum class Server { Tech, Staging, Dev };  // for players, for tests of a release, for developers
const base::EnumNames& NamesOf(Server);

// Where the SDK sends analytics events. Developers choose on the debug screens; the choice is stored and applies from
// the next start.
struct EnvironmentSettings {
  static bool IsDevelopmentBuild();
  static Server GetAnalyticsServer();  // Staging in development builds until the developer chooses
  static void SaveAnalyticsServer(Server server);
  // Fills in the server's name: "https://{0}.host/path".
  static std::string GetAnalyticsURL(const std::string& pattern);

  // Whether events are marked as sent by the refactored analytics module, see AnalyticsRefactorRemoteConfig. Follows
  // the tuning until the developer chooses.
  static bool UsesRefactoredModule();
  static void SaveUsesRefactoredModule(bool uses);

  // The host of a proxy for all events; empty for none.
  static std::string GetProxyServer();
  static void SaveProxyServer(const std::string& host);

  // ---- for callers outside this game ----
  // "production" for Tech, "sandbox" for Staging and Dev.
  static std::string GetLowerCaseEnvironmentFromServer(Server server);
};

}  // namespace sdk
