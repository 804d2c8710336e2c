#pragma once
#include <string>
#include <vector>

#include "sdk/core/LogCategory.h"
#include "sdk/core/SettingsAsset.h"

namespace sdk {

const base::EnumNames& NamesOf(LogVerbosity);

// Filters for the log of engine and game. Used only if CoreSettings::captureOstraLogs is set.
struct LogFilteringSettings {
  bool filterOstraLogsWithVerbosity = false;  // drops lines below the verbosity in CoreSettings
  bool enable3rdPartyLogsFiltering = false;   // has no effect
  bool enablePrefixLogFiltering = false;
  // Drops lines that begin with one of these, in any letter case. Of the errors, drops only those that were logged with
  // an exception.
  std::vector<std::string> logFilteringPrefixes;
  static const base::Record& Fields();
};

// Settings of the SDK's core. Empty addresses are not used.
struct CoreSettings {
  std::string bundleId = "com.morvik.tower";
  std::string versionCode;  // "0" if empty
  std::string installMode;  // "Store", "Adhoc", "Enterprise" or "DeveloperBuild"; if empty, PlatformUtils chooses it
  // If this and autoStartNetworkMonitor are true, watches the network from the start. Otherwise the device counts as
  // online until a caller starts the monitoring.
  bool enableConnectivityService = false;
  bool useNetworkMonitorOnAndroid = true;  // false: probes a page instead
  int pollingIntervalMs = 5000;
  int requestTimeoutSeconds = 3;
  std::string connectivityProbeUrl = "http://captive.apple.com/hotspot-detect.html";
  std::string connectivityProbeExpectedResponse =
      "<HTML><HEAD><TITLE>Success</TITLE></HEAD><BODY>Success</BODY></HTML>";
  bool autoStartNetworkMonitor = true;
  int mainThreadFrameBudgetMs = 4;
  bool enablePersistenceShadowCopy = false;  // keeps second copies of the protected files
  bool logAddTimestamp = false;
  // Also filters the log of engine and game (`logFilteringSettings`), and sends its errors to crash services: to each
  // ILogAdapter for LogChannelType::Remote.
  bool captureOstraLogs = false;
  LogFilteringSettings logFilteringSettings;
  LogVerbosity logVerbosityDevelopment = LogVerbosity::Info;  // in development builds
  LogVerbosity logVerbosityRelease = LogVerbosity::Info;      // in store builds
  std::vector<std::string> timeHeaderUrls;                    // pages whose "date" header tells the time
  std::string timeServerUrl;  // "https://HOST:7350/v2/server_time", which answers {"epoch_seconds": 1}
  static const base::Record& Fields();
};

}  // namespace sdk
