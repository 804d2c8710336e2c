#pragma once
#include <string>
#include <vector>

#include "sdk/core/LogCategory.h"
#include "sdk/core/SettingsAsset.h"

namespace sdk {

const base::EnumNames& NamesOf(LogVerbosity);

// Of what engine and game log, once it is captured.
struct LogFilteringSettings {
  bool filterOstraLogsWithVerbosity = false;  // drops what is below the verbosity of the diagnostics
  bool enable3rdPartyLogsFiltering = false;   // without effect
  bool enablePrefixLogFiltering = false;
  std::vector<std::string> logFilteringPrefixes;  // drops what begins with one of them, whatever the case
  static const base::Record& Fields();
};

// Settings of the SDK's core. Addresses that are empty are not used.
struct CoreSettings {
  std::string bundleId = "com.morvik.tower";
  std::string versionCode;  // see PlatformUtils when it is empty
  std::string installMode;  // "Store", "Adhoc", "Enterprise" or "DeveloperBuild"; see PlatformUtils when it is empty
  // Watches the network from the start, with the phone's own monitor or, when that is not wanted, by probing a page.
  // Otherwise the device is asked once somebody wants to know.
  bool enableConnectivityService = false;
  bool useNetworkMonitorOnAndroid = true;
  int pollingIntervalMs = 5000;
  int requestTimeoutSeconds = 3;
  std::string connectivityProbeUrl = "http://captive.apple.com/hotspot-detect.html";
  std::string connectivityProbeExpectedResponse =
      "<HTML><HEAD><TITLE>Success</TITLE></HEAD><BODY>Success</BODY></HTML>";
  bool autoStartNetworkMonitor = true;
  int mainThreadFrameBudgetMs = 4;
  bool enablePersistenceShadowCopy = false;  // keeps second copies of the protected files
  bool logAddTimestamp = false;
  bool captureOstraLogs = false;  // what engine and game log obeys the diagnostics, too, and reaches remote adapters
  LogFilteringSettings logFilteringSettings;
  LogVerbosity logVerbosityDevelopment = LogVerbosity::Info;  // of builds for the developers
  LogVerbosity logVerbosityRelease = LogVerbosity::Info;      // of the game in the stores
  std::vector<std::string> timeHeaderUrls;                    // pages whose "date" header tells the time
  std::string timeServerUrl;  // "https://HOST:7350/v2/server_time", which answers {"epoch_seconds": 1}
  static const base::Record& Fields();
};

}  // namespace sdk
