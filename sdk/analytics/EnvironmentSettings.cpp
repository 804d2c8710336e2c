#include "sdk/analytics/EnvironmentSettings.h"

#include "sdk/analytics/AnalyticsConfig.h"
#include "sdk/core/Blackboard.h"
#include "sdk/core/PlatformUtils.h"
#include "sdk/facade/RemoteTuning.h"

namespace sdk {
ENUM_NAMES(Server, Tech, Staging, Dev)

static const std::string serverKey = "AnalyticsServer", refactoredKey = "AnalyticsRefactored", proxyKey = "ProxyServer";

bool EnvironmentSettings::IsDevelopmentBuild() { return PlatformUtils::InstallMode() == "DeveloperBuild"; }

Server EnvironmentSettings::GetAnalyticsServer() {
  const Server usual = IsDevelopmentBuild() ? Server::Staging : Server::Tech;
  const int chosen = Blackboard::Get<int>(serverKey, static_cast<int>(usual));
  return chosen >= 0 && chosen <= static_cast<int>(Server::Dev) ? static_cast<Server>(chosen) : Server::Tech;
}
void EnvironmentSettings::SaveAnalyticsServer(Server server) {
  Blackboard::SetPersistent(serverKey, static_cast<int>(server));
}

std::string EnvironmentSettings::GetAnalyticsURL(const std::string& pattern) {
  return pattern.empty() ? "" : base::Format(pattern, base::NameOf(GetAnalyticsServer()));
}
std::string EnvironmentSettings::GetLowerCaseEnvironmentFromServer(Server server) {
  if (server == Server::Tech) return "production";
  return server == Server::Staging || server == Server::Dev ? "sandbox" : "unknown";
}

bool EnvironmentSettings::UsesRefactoredModule() {
  return Blackboard::Get(refactoredKey, RemoteTuning::Item<AnalyticsRefactorRemoteConfig>().useRefactoredModule);
}
void EnvironmentSettings::SaveUsesRefactoredModule(bool uses) { Blackboard::SetPersistent(refactoredKey, uses); }

std::string EnvironmentSettings::GetProxyServer() { return Blackboard::Get<std::string>(proxyKey); }
void EnvironmentSettings::SaveProxyServer(const std::string& host) { Blackboard::SetPersistent(proxyKey, host); }

}  // namespace sdk
