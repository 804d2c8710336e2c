/*
 * Picks the server to connect to and brings the server settings into their current form.
 * ApplyServerConfig migrates old settings once and then has the hosts resolved, on which
 * EnvironmentDefinition relies when it tests whether a custom environment is complete. The setters
 * change only the choice, so the next call of EnvironmentDefinition follows it.
 */
#include "server/core/settings/NakamaSettingsAsset.h"

#include <algorithm>

#include "base/Letters.h"
#include "server/core/settings/NakamaServerConfigMigration.h"
#include "server/core/settings/NakamaServerHosts.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
// The record of NakamaSettingsAsset leaves out ServerConfigMigrationNotes, which ApplyServerConfig
// fills at run time.
ENUM_NAMES(PresenceMode, Heartbeat, Stream)
ENUM_NAMES(StickyIdPreviousDeviceIdMode, Auto, LegacyIdOnly, Always)
RECORD_FIELDS(NakamaCustomEnvironmentDefinition, name, host, serverKey, cloudProjectNumber, key, useFullUrl)
RECORD_FIELDS(NakamaSettingsAsset, environment, serverName, customEnvironmentPrefix, serverConfigVersion, devServer,
              prodServer, customEnvironments, activeCustomEnvironmentName, useStickyId, enableProfiler, enableTraceLogs,
              autoAuth, updateCheckResolverClass, accountConflictResolverClass, legacyDeviceMigratorClass,
              stickyIdPreviousDeviceIdMode, updateCheckOncePerVersion, updateCheckCacheTtlMinutes, maxAuthRetries,
              authRetryBaseDelayMs, authRetryMaxDelayMs, initTimeoutMs, mergeDecisionTimeoutMs,
              platformAccountCheckEnabled, platformAccountCheckTimeoutMs, platformAccountChangeResolverClass,
              platformAccountDecisionTimeoutMs, playerProfileCacheCapacity, playerProfileCacheTtlSeconds,
              persistOwnPlayerProfile, enableFcm, enableAutoPresence, presenceMode, sendOfflineWhenBackgrounded)

NakamaEnvironmentDefinition NakamaSettingsAsset::EnvironmentDefinition() const {
  const auto custom =
      std::ranges::find(customEnvironments, activeCustomEnvironmentName, &NakamaCustomEnvironmentDefinition::name);
  // An empty name means no choice, even if some custom environment has no name itself. The check
  // for end() also protects the access below.
  const bool isActive = !activeCustomEnvironmentName.empty() && custom != customEnvironments.end();
  // An active environment without a host or server key falls through to the fixed ones.
  if (isActive && !custom->IsEmpty()) return custom->ToDefinition();
  return environment == NakamaEnvironment::Production ? prodServer : devServer;
}

void NakamaSettingsAsset::SetEnvironment(NakamaEnvironment value) {
  // A complete custom environment takes precedence over `environment`, so the new value would have
  // no effect while one is active.
  activeCustomEnvironmentName.clear();
  environment = value;
  NakamaLogger::Server().Info("Environment changed to: {}", base::NameOf(value));
}

void NakamaSettingsAsset::SetActiveCustomEnvironment(const std::string& name) {
  // The name is not checked: with an unknown one, EnvironmentDefinition keeps using the fixed
  // environment.
  activeCustomEnvironmentName = name;
  if (name.empty()) {
    NakamaLogger::Server().Info("Active custom environment cleared, reverting to Development/Production");
  } else {
    NakamaLogger::Server().Info("Active custom environment changed to: {}", name);
  }
}

static bool HasServerConfig(const NakamaSettingsAsset& settings) {
  // A full URL flag counts even without a host, as it is a setting of its own.
  const auto isSet = [](const auto& server) { return !base::IsBlank(server.host) || server.useFullUrl; };
  const auto isCustomSet = [&](const auto& custom) { return isSet(custom) || !base::IsBlank(custom.key); };
  return !base::IsBlank(settings.serverName) || !base::IsBlank(settings.customEnvironmentPrefix) ||
         isSet(settings.devServer) || isSet(settings.prodServer) ||
         std::ranges::any_of(settings.customEnvironments, isCustomSet);
}

void NakamaSettingsAsset::ApplyServerConfig() {
  // Settings without any server data keep their old version, since there is nothing to convert.
  if (serverConfigVersion < CurrentServerConfigVersion && HasServerConfig(*this)) {
    ServerConfigMigrationNotes = NakamaServerConfigMigration::Migrate(*this);
    serverConfigVersion = CurrentServerConfigVersion;
  }
  // Must follow the migration, which reads the labels from the old hosts that this call
  // overwrites.
  NakamaServerHosts::Resolve(*this);
}

}  // namespace server
