#pragma once
#include <string>
#include <vector>

#include "server/core/settings/NakamaEnvironment.h"

namespace server {

enum class PresenceMode { Heartbeat = 0, Stream = 1 };
const base::EnumNames& NamesOf(PresenceMode);
enum class StickyIdPreviousDeviceIdMode { Auto = 0, LegacyIdOnly = 1, Always = 2 };
const base::EnumNames& NamesOf(StickyIdPreviousDeviceIdMode);

struct NakamaCustomEnvironmentDefinition {
  std::string name = {}, host = {}, serverKey = {};
  std::int64_t cloudProjectNumber = 0;
  std::string key = {};
  bool useFullUrl = false;
  static const base::Record& Fields();

  bool IsEmpty() const { return host.empty() || serverKey.empty(); }
  NakamaEnvironmentDefinition ToDefinition() const { return {host, serverKey, cloudProjectNumber, useFullUrl}; }
};

// The settings of the server client, which NakamaSettings loads from the assets. The client keeps the settings that it
// started with. Times are in milliseconds unless named otherwise.
struct NakamaSettingsAsset {
  static constexpr int CurrentServerConfigVersion = 1, DefaultInitTimeoutMs = 60000;

  NakamaEnvironment environment = NakamaEnvironment::Development;  // ignored if a complete custom environment is active
  std::string serverName;
  std::string customEnvironmentPrefix;
  int serverConfigVersion = 0;
  NakamaEnvironmentDefinition devServer, prodServer;
  std::vector<NakamaCustomEnvironmentDefinition> customEnvironments;
  std::string activeCustomEnvironmentName;
  bool useStickyId = true;  // never change it after a release
  bool enableProfiler = false;
  // Logs each call. Successful calls are visible with "logVerbosityDevelopment": "Info" in the core's settings.
  bool enableTraceLogs = false;
  // Signs in at each start. Off in this game, which starts the sign-in itself.
  bool autoAuth = false;
  std::string updateCheckResolverClass, accountConflictResolverClass, legacyDeviceMigratorClass;
  StickyIdPreviousDeviceIdMode stickyIdPreviousDeviceIdMode = StickyIdPreviousDeviceIdMode::Auto;
  bool updateCheckOncePerVersion = true;
  int updateCheckCacheTtlMinutes = 60;
  int maxAuthRetries = 5;
  int authRetryBaseDelayMs = 2000;
  int authRetryMaxDelayMs = 30000;
  int initTimeoutMs = 60000;
  int mergeDecisionTimeoutMs = 0;  // below 1: no limit
  bool platformAccountCheckEnabled = true;
  int platformAccountCheckTimeoutMs = 3000;
  std::string platformAccountChangeResolverClass;
  int platformAccountDecisionTimeoutMs = 0;  // below 1: no limit
  int playerProfileCacheCapacity = 50;
  int playerProfileCacheTtlSeconds = 300;
  bool persistOwnPlayerProfile = true;
  bool enableFcm = false;
  bool enableAutoPresence = false;
  PresenceMode presenceMode = PresenceMode::Heartbeat;
  bool sendOfflineWhenBackgrounded = false;
  static const base::Record& Fields();

  // Set by ApplyServerConfig if the settings are from an earlier build: one line for each URL that
  // NakamaServerConfigMigration had to keep, with the reason.
  std::vector<std::string> ServerConfigMigrationNotes = {};

  int ResolveInitTimeoutMs() const { return initTimeoutMs >= 1 ? initTimeoutMs : DefaultInitTimeoutMs; }

  // The server to connect to: the active custom environment if it is complete, otherwise one of the two fixed ones.
  NakamaEnvironmentDefinition EnvironmentDefinition() const;
  std::int64_t CloudProjectNumber() const { return EnvironmentDefinition().cloudProjectNumber; }

  // Choose another server. Call them before the client has started with these settings.
  void OverrideEnvironmentSilently(NakamaEnvironment value) { environment = value; }
  void OverrideActiveCustomEnvironmentSilently(const std::string& name) { activeCustomEnvironmentName = name; }

  // Call once after reading. Sets the full address of each server as its `host` (NakamaServerHosts). Before that,
  // converts settings of earlier builds.
  void ApplyServerConfig();

  // ---- for callers outside this game ----
  // Choose another server, too, and log the choice.
  void SetEnvironment(NakamaEnvironment value);              // also leaves the custom environment
  void SetActiveCustomEnvironment(const std::string& name);  // empty: use a fixed environment
};

}  // namespace server
